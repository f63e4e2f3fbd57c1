/*
 * Checks that a drawing kept through thousands of random changes shows the same as one made on the
 * spot. Each step changes one object of a growing and shrinking tree; after most steps both
 * drawings are updated and the triangles of their batches compared. SeenIn reduces a batch to what
 * can be seen, since the two may differ in the rest.
 */
#include "engine/interface/CanvasDrawing.h"

#include <gtest/gtest.h>

#include "engine/base/Random.h"
#include "engine/interface/CanvasGroup.h"
#include "engine/interface/Image.h"
#include "engine/interface/Label.h"
#include "engine/interface/Mask.h"
#include "engine/interface/MeshEffects.h"
#include "engine/interface/RoundedImage.h"
#include "engine/interface/Testing.h"
#include "engine/picture/Material.h"
#include "engine/picture/Texture.h"

namespace engine {
namespace {

// A triangle that can be seen, and how it's drawn.
struct Seen {
  Vector3 places[3];
  uint32_t colors[3];
  std::optional<Rect> clip;
  friend bool operator==(const Seen&, const Seen&) = default;
};

// Follows the pieces through the indices, which lie there back to back, so index runs on from one
// piece to the next. Pictures and materials aren't compared.
std::vector<Seen> SeenIn(const InterfaceBatch& batch) {
  std::vector<Seen> seen;
  size_t index = 0;
  for (const InterfaceBatch::Piece& piece : batch.pieces) {
    for (const size_t end = index + piece.indexCount; index < end; index += 3) {
      Seen triangle{{}, {}, piece.clip};
      uint32_t alpha = 0;
      for (size_t i = 0; i < 3; ++i) {
        const InterfaceVertex& vertex = batch.vertices[batch.indices[index + i]];
        triangle.places[i] = vertex.position;
        triangle.colors[i] = vertex.color;
        alpha |= vertex.color >> 24;
      }
      // The kept drawing leaves a faded graphic in its batch with an alpha of 0, while a fresh one
      // doesn't add it at all. Triangles with three transparent corners must therefore not count.
      if (alpha != 0) seen.push_back(triangle);
    }
  }
  return seen;
}

// Whatever happens to a tree, a drawing that only takes over what changed must show the same as one that begins anew.
TEST(CanvasDrawing, TakesOverEveryChange) {
  TestScreen screen;
  // A fixed seed, so a step that fails can be reached again.
  Random random(7);
  std::vector<Ref<SceneObject>> objects{Ref<SceneObject>(&screen.canvas->Owner())};
  const auto pick = [&] { return objects[static_cast<size_t>(random.Range(0, static_cast<int>(objects.size())))]; };
  // Whole numbers, which meet limits often: number(2) / 2 is 0, 0.5 or 1, so graphics and groups
  // become quite transparent again and again.
  const auto number = [&](float most) { return std::round(random.Range(0.0f, most)); };
  CanvasDrawing drawing(*screen.canvas);
  for (int step = 0; step < 3000; ++step) {
    // Destroying an object takes those below it along, so more than one reference may have become
    // empty.
    std::erase_if(objects, [](const Ref<SceneObject>& object) { return !object; });
    const Ref<SceneObject> object = pick();
    const bool isCanvas = object == &screen.canvas->Owner();
    const Ref<Graphic> graphic = object->Get<Graphic>();
    const Ref<CanvasGroup> group = object->Get<CanvasGroup>();
    // The upper end is left out, as pick needs it too, so this gives 0 to 16. A change that
    // doesn't suit the object does nothing in that step.
    const int what = random.Range(0, 17);
    if (what < 4 && objects.size() < 40) {
      RectTransform& rect =
          screen.AddRect("x", {number(500), number(500), number(300), number(300)}, &object->Transform());
      objects.emplace_back(&rect.Owner());
      // With 3 the object stays without a graphic and only carries others.
      if (what == 0) rect.Owner().Add<Image>();
      if (what == 1) rect.Owner().Add<Label>().SetText(std::to_string(step));
      if (what == 2) rect.Owner().Add<RoundedImage>().SetRadius(10);
    } else if (what == 4) {
      object->RectTransform()->SetAnchoredPosition({number(500), number(500)});
    } else if (what == 5 && !isCanvas) {
      object->Transform().SetLocalEulerAngles({0, 0, number(90)});
    } else if (what == 6 && !isCanvas) {
      object->RectTransform()->SetSizeDelta({number(300), number(300)});
    } else if (what == 7 && !isCanvas) {
      object->SetActive(!object->IsActiveSelf());
    } else if (what == 8 && graphic) {
      graphic->SetColor({number(1), number(1), number(1), number(2) / 2});
    } else if (what == 9 && graphic) {
      graphic->SetEnabled(!graphic->IsEnabled());
    } else if (what == 10) {
      if (!group) object->Add<CanvasGroup>();
      if (group) group->SetAlpha(number(2) / 2);
    } else if (what == 11 && group) {
      group->SetIgnoresParents(!group->IgnoresParents());
    } else if (what == 12 && !isCanvas) {
      if (const auto mask = object->Get<RectMask>()) {
        DestroyNow(Ref<Component>(mask));
      } else {
        object->Add<RectMask>();
      }
    } else if (what == 13 && !isCanvas) {
      object->Transform().SetSiblingIndex(random.Range(0, 4));
    } else if (what == 14 && !isCanvas) {
      const Ref<SceneObject> parent = pick();
      // An object can't go below one of its own descendants.
      if (!parent->Transform().IsChildOf(object->Transform())) object->Transform().SetParent(&parent->Transform());
    } else if (what == 15 && !isCanvas && objects.size() > 25) {
      // Only in a larger tree, so that enough is left to change.
      DestroyNow(object);
    } else if (const auto label = object->Get<Label>(); what == 16 && label) {
      label->SetText(std::to_string(random.Range(0, 100000)));
    }
    if (random.Range(0, 3) == 0) continue;  // sometimes several changes come together
    // Change 4 can also move the canvas itself; here it gets a fixed place again.
    screen.canvas->RectTransform()->SetPosition({540, 960});
    CanvasDrawing fresh(*screen.canvas);
    ASSERT_EQ(SeenIn(drawing.Update()), SeenIn(fresh.Update())) << "step " << step << ", change " << what;
    // A pass without an Update, as pointers cause it; the following Updates must not suffer from
    // it.
    drawing.FindAt({number(500), number(500)}, [](Graphic&) {});
  }
}

}  // namespace
}  // namespace engine
