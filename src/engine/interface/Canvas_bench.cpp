/*
 * Measures frames of a canvas with a grid of 250 buttons, each with an image and a label, under
 * one kind of change at a time. The tree is built and drawn once before the timing starts, so the
 * loop measures only what follows from the change.
 */
#include <benchmark/benchmark.h>

#include "engine/base/Testing.h"
#include "engine/interface/Button.h"
#include "engine/interface/Canvas.h"
#include "engine/interface/CanvasDrawing.h"
#include "engine/interface/Image.h"
#include "engine/interface/Label.h"
#include "engine/interface/LayoutGroup.h"

// What a frame of a screen with 500 elements costs, but for the driver: hooks, layout, and finding out what has to be
// uploaded.
namespace engine {
namespace {

// The values are the benchmark's argument; DenseRange runs from the first to the last, so a new
// one belongs between them.
enum Change { Nothing, OneLabel, AllMove, OneSwitches };

void Frame(benchmark::State& state) {
  TestApp test;
  const Ref<SceneObject> root = SceneObject::CreateRect("Canvas");
  auto& canvas = root->Add<Canvas>();
  const Ref<SceneObject> list = SceneObject::CreateRect("List", &root->Transform());
  list->RectTransform()->SetSizeDelta({1000, 1800});
  list->Add<GridLayout>().SetColumns(10);
  std::vector<Label*> labels;
  for (int i = 0; i < 250; ++i) {
    const Ref<SceneObject> button = SceneObject::CreateRect("Button", &list->Transform());
    button->Add<Image>();
    button->Add<Button>();
    const Ref<SceneObject> text = SceneObject::CreateRect("Text", &button->Transform());
    labels.push_back(&text->Add<Label>());
    labels.back()->SetText("Row " + std::to_string(i));
  }
  CanvasDrawing drawing(canvas);
  test.Frames();
  drawing.Update();

  int frame = 0;
  for (auto _ : state) {
    ++frame;
    switch (state.range(0)) {
      case OneLabel:
        labels[100]->SetText("Time " + std::to_string(frame));
        break;
      case AllMove:
        // Goes from 0 to 99 and back to 0, so each frame has a new position.
        list->RectTransform()->SetAnchoredPosition({0, static_cast<float>(frame % 100)});
        break;
      case OneSwitches:
        // Switching an object changes the structure, so the drawing walks the whole tree again.
        labels[100]->Owner().SetActive(frame % 2 == 0);
        break;
    }
    test.Frames();
    drawing.Update();
  }
}
BENCHMARK(Frame)->ArgName("change")->DenseRange(Nothing, OneSwitches)->Unit(benchmark::kMicrosecond);

}  // namespace
}  // namespace engine
