#pragma once

#include "engine/interface/Layout.h"

namespace engine {
class ScrollView;
}

namespace vantor {

// The box around an element in the coordinates of another object; an empty one without an element.
engine::Bounds TransformBoundsTo(const engine::Ref<const engine::RectTransform>& source,
                                 const engine::Transform& target);
// What a distance in units is as a part of the way that the content can go; 0 when all of it is seen.
float NormalizeScrollDistance(const engine::ScrollView& scrollRect, engine::Axis axis, float distance);
// The normalized position at which an element of the content is in the middle, or as near as it gets.
float GetPositionToScrollTo(const engine::ScrollView& scrollRect, const engine::RectTransform& target,
                            engine::Axis axis = engine::Axis::Vertical);
void ScrollToCenter(engine::ScrollView& scrollRect, const engine::RectTransform& target);
void ScrollToCenterHorizontal(engine::ScrollView& scrollRect, const engine::RectTransform& target);

}  // namespace vantor
