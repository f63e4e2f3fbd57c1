/*
 * Finds the normalized scroll position that brings an element to the middle of a scroll view.
 * Target and content are both measured in the viewport's coordinates, and the distance to the
 * middle is divided by the way that the content can go.
 */
#include "core/objects/ScrollRectExtensions.h"

#include "core/objects/RectTransformExtensions.h"
#include "engine/interface/ScrollView.h"

using namespace engine;

namespace vantor {

engine::Bounds TransformBoundsTo(const engine::Ref<const RectTransform>& source, const engine::Transform& target) {
  if (!source) return {};
  const engine::Matrix4 toTarget = target.WorldToLocal();
  const auto corners = GetCorners(*source);
  // Starts at a corner, since a box begun at the origin would always include the origin.
  engine::Bounds bounds{toTarget.Point(corners[0]), {}};
  for (const engine::Vector3 corner : corners) bounds.Encapsulate(toTarget.Point(corner));
  return bounds;
}

float NormalizeScrollDistance(const ScrollView& scrollRect, Axis axis, float distance) {
  const RectTransform& view = scrollRect.Viewport();
  const engine::Vector2 content = TransformBoundsTo(scrollRect.Content(), view).Size().XY();
  const float way = Along(content, axis) - Along(view.Size(), axis);
  // A content of 2000 in a view of 400 has a way of 1600, so a distance of 400 is 0.25.
  return way > 0 ? distance / way : 0;
}

float GetPositionToScrollTo(const ScrollView& scrollRect, const RectTransform& target, Axis axis) {
  const RectTransform& view = scrollRect.Viewport();
  const engine::Vector2 place = TransformBoundsTo(engine::Ref<const RectTransform>(&target), view).center.XY();
  const float offset = Along(view.Rect().Center() - place, axis);
  const float position = Along(scrollRect.NormalizedPosition(), axis);
  // An element below the middle has a positive offset and needs a lower position. Near the ends
  // the clamp wins over centring.
  return engine::Clamp01(position - NormalizeScrollDistance(scrollRect, axis, offset));
}

void ScrollToCenter(ScrollView& scrollRect, const RectTransform& target) {
  scrollRect.SetVerticalNormalizedPosition(GetPositionToScrollTo(scrollRect, target));
}
void ScrollToCenterHorizontal(ScrollView& scrollRect, const RectTransform& target) {
  scrollRect.SetHorizontalNormalizedPosition(GetPositionToScrollTo(scrollRect, target, Axis::Horizontal));
}

}  // namespace vantor
