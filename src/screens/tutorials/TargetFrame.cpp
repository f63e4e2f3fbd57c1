/*
 * Works out where a target is in screen pixels and lays other elements on or around that place.
 * FindPlace tells interface from world and gives the middle and size that Surround and MoveTo then
 * use. Pixels are the common measure between canvases, and sizes go back to canvas units only when
 * they are set.
 */
#include "screens/tutorials/TargetFrame.h"

#include <algorithm>

#include "engine/interface/Canvas.h"
#include "engine/picture/Camera.h"
#include "ui/images/ADualStateView.h"

namespace vantor {

using namespace engine;

bool IsInInterface(const SceneObject& target) {
  const auto canvas = target.GetInParents<Canvas>();
  return target.RectTransform() && canvas && canvas->Mode() != CanvasMode::World;
}

bool IsOpenTab(const SceneObject& target) {
  const auto tab = target.Get<ADualStateView>();
  return tab && tab->IsTurnedOn();
}

TargetPlace FindPlace(const SceneObject& target) {
  if (!IsInInterface(target)) {
    // Without a main camera the middle is zero. The size stays zero for objects of the world,
    // which callers use to tell them apart.
    const auto camera = Camera::Main();
    return {camera ? camera->WorldToScreenPoint(target.Transform().Position()).XY() : Vector2(), {}};
  }
  Vector3 corners[4];
  target.RectTransform()->WorldCorners(corners);
  const auto canvas = target.GetInParents<Canvas>();
  // Corners 0 and 2 lie opposite each other, so they are enough for the middle and the size.
  const Vector2 from = canvas->ToScreen(corners[0]), to = canvas->ToScreen(corners[2]);
  return {(from + to) / 2, to - from};
}

void MoveTo(RectTransform& element, Vector2 pixel) { element.SetPosition({pixel.x, pixel.y, element.Position().z}); }

void Surround(RectTransform& frame, const TargetPlace& place, float margin) {
  const auto canvas = frame.Owner().GetInParents<Canvas>();
  // A target of 100 by 40 pixels, a margin of 12 and a scale of 2 give a reach of 74 by 44 pixels,
  // and so a frame of 74 by 44 units.
  const Vector2 reach = place.size / 2 + Vector2{margin, margin} * canvas->Scale();
  const auto onScreen = [size = canvas->PixelSize()](Vector2 pixel) {
    return Vector2{std::clamp(pixel.x, 0.0f, size.x), std::clamp(pixel.y, 0.0f, size.y)};
  };
  // The corners are clamped one by one, so a frame at the edge of the screen gets narrower and its
  // middle shifts, rather than sliding off the target.
  const Vector2 from = onScreen(place.middle - reach), to = onScreen(place.middle + reach);
  frame.SetSize((to - from) / canvas->Scale());
  MoveTo(frame, (from + to) / 2);
}

}  // namespace vantor
