#pragma once

#include "engine/interface/Layout.h"

namespace engine {
class ScrollView;
}

namespace Zelkor::Extensions::ScrollRectExtensions {

using engine::Axis, engine::RectTransform, engine::ScrollView;

// The box around an element in the coordinates of another object; an empty one without an element.
engine::Bounds TransformBoundsTo(const engine::Ref<const RectTransform>& source, const engine::Transform& target);
// What a distance in units is as a part of the way that the content can go; 0 when all of it is seen.
float NormalizeScrollDistance(const ScrollView& scrollRect, Axis axis, float distance);
// The normalized position at which an element of the content is in the middle, or as near as it gets.
float GetPositionToScrollTo(const ScrollView& scrollRect, const RectTransform& target, Axis axis = Axis::Vertical);
void ScrollToCenter(ScrollView& scrollRect, const RectTransform& target);
void ScrollToCenterHorizontal(ScrollView& scrollRect, const RectTransform& target);

}  // namespace Zelkor::Extensions::ScrollRectExtensions
