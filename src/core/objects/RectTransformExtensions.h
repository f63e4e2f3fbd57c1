#pragma once

#include <array>

#include "engine/scene/Transform.h"

namespace engine {
class Camera;
}

namespace vantor {

// Places of interface elements in the world.
// Bottom left, top left, top right, bottom right.
std::array<engine::Vector3, 4> GetCorners(const engine::RectTransform& rectTransform);
inline float MinX(const engine::RectTransform& rectTransform) { return GetCorners(rectTransform)[0].x; }
inline float MaxX(const engine::RectTransform& rectTransform) { return GetCorners(rectTransform)[2].x; }
inline float MinY(const engine::RectTransform& rectTransform) { return GetCorners(rectTransform)[0].y; }
inline float MaxY(const engine::RectTransform& rectTransform) { return GetCorners(rectTransform)[2].y; }
inline engine::Vector3 GetCenter(const engine::RectTransform& rectTransform) {
  return rectTransform.TransformPoint(rectTransform.Rect().Center());
}

// How many corners of an element on an overlay canvas lie on the camera's picture. None of an absent element do.
int CountCornersVisibleFrom(const engine::Ref<engine::RectTransform>& rectTransform, const engine::Camera& camera);
inline bool IsFullyVisibleFrom(const engine::Ref<engine::RectTransform>& rectTransform, const engine::Camera& camera) {
  return CountCornersVisibleFrom(rectTransform, camera) == 4;
}
inline bool IsVisibleFrom(const engine::Ref<engine::RectTransform>& rectTransform, const engine::Camera& camera) {
  return CountCornersVisibleFrom(rectTransform, camera) > 0;
}
// With the main camera; without one nothing is visible.
bool IsFullyVisible(const engine::Ref<engine::RectTransform>& rectTransform);
bool IsVisible(const engine::Ref<engine::RectTransform>& rectTransform);

// The distance of one edge from its anchor, inwards.
inline void SetLeft(engine::RectTransform& rect, float left) { rect.SetOffsetMin({left, rect.OffsetMin().y}); }
inline void SetRight(engine::RectTransform& rect, float right) { rect.SetOffsetMax({-right, rect.OffsetMax().y}); }
inline void SetTop(engine::RectTransform& rect, float top) { rect.SetOffsetMax({rect.OffsetMax().x, -top}); }
inline void SetBottom(engine::RectTransform& rect, float bottom) { rect.SetOffsetMin({rect.OffsetMin().x, bottom}); }

}  // namespace vantor
