#pragma once

#include "engine/base/Math.h"
#include "engine/scene/Component.h"

namespace engine {
class CanvasGroup;
}

namespace vantor {

// Hides its object while it lies outside a container, such as the visible part of a list. It still takes its room, and
// touches.
class UICulling : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder& type);

  // Without a container it switches itself off.
  void SetContainer(engine::Ref<engine::RectTransform> rectTransform);

  // Left, top, right and bottom in the world.
  static engine::Vector4 GetBox(const engine::RectTransform& rectTransform);
  // Boxes that only touch don't overlap.
  static bool AreIntersecting(engine::Vector4 box1, engine::Vector4 box2);

  void OnWake() override;
  void OnFrame() override;

 private:
  engine::Ref<engine::RectTransform> container;
  engine::Ref<engine::RectTransform> rectTransform;
  engine::Ref<engine::CanvasGroup> canvasGroup;
};

}  // namespace vantor
