#include "screens/tutorials/TargetFrame.h"

#include "engine/interface/Canvas.h"
#include "engine/picture/Camera.h"

namespace vantor {

using namespace engine;

bool IsInInterface(const SceneObject& target) {
  const auto canvas = target.GetInParents<Canvas>();
  return target.RectTransform() && canvas && canvas->Mode() != CanvasMode::World;
}

TargetPlace FindPlace(const SceneObject& target) {
  if (!IsInInterface(target)) {
    const auto camera = Camera::Main();
    return {camera ? camera->WorldToScreenPoint(target.Transform().Position()).XY() : Vector2(), {}};
  }
  Vector3 corners[4];
  target.RectTransform()->WorldCorners(corners);
  const auto canvas = target.GetInParents<Canvas>();
  const Vector2 from = canvas->ToScreen(corners[0]), to = canvas->ToScreen(corners[2]);
  return {(from + to) / 2, to - from};
}

void MoveTo(RectTransform& element, Vector2 pixel) { element.SetPosition({pixel.x, pixel.y, element.Position().z}); }

void Surround(RectTransform& frame, const TargetPlace& place, float margin) {
  const auto canvas = frame.Owner().GetInParents<Canvas>();
  frame.SetSize(place.size / canvas->Scale() + Vector2{margin, margin} * 2);
  MoveTo(frame, place.middle);
}

}  // namespace vantor
