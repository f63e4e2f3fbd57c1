#pragma once

#include <array>

#include "engine/scene/Transform.h"

namespace engine {
class Camera;
}

namespace Zelkor::Extensions {

// Places of interface elements in the world.
namespace RectTransformExtensions {

using engine::RectTransform;

// Bottom left, top left, top right, bottom right.
std::array<engine::Vector3, 4> GetCorners(const RectTransform& rectTransform);
inline float MinX(const RectTransform& rectTransform) { return GetCorners(rectTransform)[0].x; }
inline float MaxX(const RectTransform& rectTransform) { return GetCorners(rectTransform)[2].x; }
inline float MinY(const RectTransform& rectTransform) { return GetCorners(rectTransform)[0].y; }
inline float MaxY(const RectTransform& rectTransform) { return GetCorners(rectTransform)[2].y; }
inline engine::Vector3 GetCenter(const RectTransform& rectTransform) {
  return rectTransform.TransformPoint(rectTransform.Rect().Center());
}

}  // namespace RectTransformExtensions

namespace ShellRectTransformExtensions {

using engine::Camera, engine::RectTransform, engine::Ref;

// How many corners of an element on an overlay canvas lie on the camera's picture. None of an absent element do.
int CountCornersVisibleFrom(const Ref<RectTransform>& rectTransform, const Camera& camera);
inline bool IsFullyVisibleFrom(const Ref<RectTransform>& rectTransform, const Camera& camera) {
  return CountCornersVisibleFrom(rectTransform, camera) == 4;
}
inline bool IsVisibleFrom(const Ref<RectTransform>& rectTransform, const Camera& camera) {
  return CountCornersVisibleFrom(rectTransform, camera) > 0;
}
// With the main camera; without one nothing is visible.
bool IsFullyVisible(const Ref<RectTransform>& rectTransform);
bool IsVisible(const Ref<RectTransform>& rectTransform);

// The distance of one edge from its anchor, inwards.
inline void SetLeft(RectTransform& rect, float left) { rect.SetOffsetMin({left, rect.OffsetMin().y}); }
inline void SetRight(RectTransform& rect, float right) { rect.SetOffsetMax({-right, rect.OffsetMax().y}); }
inline void SetTop(RectTransform& rect, float top) { rect.SetOffsetMax({rect.OffsetMax().x, -top}); }
inline void SetBottom(RectTransform& rect, float bottom) { rect.SetOffsetMin({rect.OffsetMin().x, bottom}); }

}  // namespace ShellRectTransformExtensions

}  // namespace Zelkor::Extensions
