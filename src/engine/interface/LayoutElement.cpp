/*
 * Registers the fields of two layout components for reading and resizes a fitter's own rectangle.
 * Reading fills the fields without going through the setters, so Mark is registered to follow it.
 */
#include "engine/interface/LayoutElement.h"

#include "engine/types/Describe.h"

namespace engine {

void LayoutElement::Describe(TypeBuilder& type) {
  type.Class<LayoutElement>()
      .Base<Component>()
      .Field("ignoreLayout", &LayoutElement::_ignoreLayout)
      .Field("width", &LayoutElement::_width)
      .Field("height", &LayoutElement::_height)
      .Field("priority", &LayoutElement::_priority)
      .AfterRead(&LayoutElement::Mark);
}

void ContentFitter::Describe(TypeBuilder& type) {
  type.Class<ContentFitter>()
      .Base<Component>()
      .Field("horizontal", &ContentFitter::_horizontal)
      .Field("vertical", &ContentFitter::_vertical)
      .AfterRead(&ContentFitter::Mark)
      .Single();
}

void ContentFitter::SetFit(Fit horizontal, Fit vertical) {
  if (horizontal == _horizontal && vertical == _vertical) return;
  _horizontal = horizontal;
  _vertical = vertical;
  Mark();
}

// Runs while sizes are calculated, after this object's elements have calculated the same axis, so
// LayoutSizeOf sees current numbers and the parent afterwards reads the fitted size. With a
// minimum of 20 and a preferred size of 50, Minimum sets 20 and Preferred 50.
void ContentFitter::Arrange(Axis axis) {
  const Fit fit = axis == Axis::Horizontal ? _horizontal : _vertical;
  if (fit == Fit::Free) return;
  engine::RectTransform& rect = *RectTransform();
  const LayoutSize wanted = LayoutSizeOf(rect, axis);
  const float size = fit == Fit::Minimum ? wanted.minimum : wanted.preferred;
  axis == Axis::Horizontal ? rect.SetWidth(size) : rect.SetHeight(size);
}

}  // namespace engine
