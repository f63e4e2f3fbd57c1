/*
 * Finds the corners of interface elements and counts those on a camera's picture. The visibility
 * checks rest on that count, and the versions without a camera look up the main one first.
 */
#include "core/objects/RectTransformExtensions.h"

#include <algorithm>

#include "engine/picture/Camera.h"

using namespace engine;

namespace vantor {

std::array<engine::Vector3, 4> GetCorners(const RectTransform& rectTransform) {
  engine::Vector3 corners[4];
  rectTransform.WorldCorners(corners);
  return std::to_array(corners);
}

int CountCornersVisibleFrom(const Ref<RectTransform>& rectTransform, const Camera& camera) {
  if (!rectTransform) return 0;
  // The corners are compared with pixels without being projected, which holds for an overlay
  // canvas, where world units are pixels: on a picture 1920 wide, a corner at x = 2000 is outside.
  const engine::Rect picture{0, 0, static_cast<float>(camera.PixelWidth()), static_cast<float>(camera.PixelHeight())};
  return static_cast<int>(std::ranges::count_if(GetCorners(*rectTransform),
                                                [&](engine::Vector3 corner) { return picture.Contains(corner.XY()); }));
}

bool IsFullyVisible(const Ref<RectTransform>& rectTransform) {
  const auto camera = Camera::Main();
  return camera && IsFullyVisibleFrom(rectTransform, *camera);
}
bool IsVisible(const Ref<RectTransform>& rectTransform) {
  const auto camera = Camera::Main();
  return camera && IsVisibleFrom(rectTransform, *camera);
}

}  // namespace vantor
