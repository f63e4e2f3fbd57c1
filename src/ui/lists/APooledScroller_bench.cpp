/*
 * Times the frames of a grid of 10,000 cards that share one template, an image with an icon and a
 * label, while its content flies from end to end. Every pass of the loop runs one app frame and
 * one update of the drawing. The slowest pass is reported as worst_ms, and objects is the child
 * count of the content at the end.
 */
#include <benchmark/benchmark.h>

#include "engine/base/WorkedTime.h"
#include "engine/interface/Canvas.h"
#include "engine/interface/CanvasDrawing.h"
#include "engine/interface/Image.h"
#include "engine/interface/Label.h"
#include "ui/lists/GridPooledScroller.h"
#include "ui/lists/Testing.h"

// What the frames of a flick across 10,000 entries cost, but for the driver.
namespace vantor {
namespace {

using namespace engine;

class Cards : public IGenericScrollableElement {
 public:
  explicit Cards(Ref<SceneObject> prefab) : _prefab(std::move(prefab)) {}
  Ref<RectTransform> Prefab() const override { return _prefab->RectTransform(); }
  void OnBecameVisible(ScrollerItem& item) override {
    item.instance->GetInChildren<Label>()->SetText("Card " + std::to_string(item.index));
  }

 private:
  Ref<SceneObject> _prefab;
};

void Flick(benchmark::State& state) {
  TestList test;
  auto& list = test.AddList<GridPooledScroller>(R"({"_spacing": 10})");
  const Ref<SceneObject> card = test.MakeCard({120, 120});
  card->Add<Image>();
  for (const char* name : {"Icon", "Label"}) {
    const Ref<SceneObject> part = SceneObject::CreateAsleep(name, true);
    part->Transform().SetParent(&card->Transform(), false);
    // The two Add calls return different types, and the casts to void let them stand in one
    // conditional.
    name[0] == 'I' ? static_cast<void>(part->Add<Image>()) : static_cast<void>(part->Add<Label>());
  }
  const auto cards = New<Cards>(card);
  for (int i = 0; i < 10000; ++i) list.AddItem(cards);
  list.RecomputeAllItemsPosition();
  list.UpdateAllItemsVisibility();
  CanvasDrawing drawing(*test.canvas);
  // The first cards are shown and drawn here, before the timed loop, so worst_ms doesn't include
  // that.
  test.Frames(2);
  drawing.Update();

  double worst = 0;
  // The sign flips before each use, so the first flick runs at 900000 and the second at -900000.
  float speed = -900000;  // from one end to the other
  for (auto _ : state) {
    // Up to its rest, where all entries are looked at once.
    if (test.view->Velocity() == Vector2()) test.view->SetVelocity({0, speed = -speed});
    const double start = WorkedMilliseconds();
    test.Frames();
    drawing.Update();
    worst = std::max(worst, WorkedMilliseconds() - start);
  }
  state.counters["worst_ms"] = worst;
  state.counters["objects"] = static_cast<double>(test.content->ChildCount());
}
BENCHMARK(Flick)->Iterations(2000)->Unit(benchmark::kMicrosecond);

}  // namespace
}  // namespace vantor
