/*
 * Two components that influence sizes: one states wishes by hand, which LayoutSizeOf weighs
 * against the object's other elements, and the other writes the result of LayoutSizeOf to its own
 * rectangle. Both mark the layout when a setting changes.
 */
#pragma once

#include "engine/interface/Layout.h"
#include "engine/types/Enum.h"

namespace engine {

// Says by hand how much room its object wants.
class LayoutElement : public LayoutPart, public ILayoutElement {
 public:
  static void Describe(TypeBuilder& type);

  bool IgnoresLayout() const override { return _ignoreLayout; }
  void SetIgnoresLayout(bool ignores) { Set(_ignoreLayout, ignores); }
  const LayoutSize& Width() const noexcept { return _width; }
  const LayoutSize& Height() const noexcept { return _height; }
  void SetWidth(LayoutSize width) { Set(_width, width); }
  void SetHeight(LayoutSize height) { Set(_height, height); }
  int LayoutPriority() const override { return _priority; }
  void SetLayoutPriority(int priority) { Set(_priority, priority); }

  LayoutSize GetLayoutSize(Axis axis) const override { return axis == Axis::Horizontal ? _width : _height; }

 private:
  bool _ignoreLayout = false;
  LayoutSize _width, _height;
  // Above the default of 0, so a size stated here wins over a group on the same object; values
  // left below 0 still come from the group.
  int _priority = 1;
};

ENGINE_ENUM(Fit, Free, Minimum, Preferred);

// Gives its own object the size that its content wants.
class ContentFitter : public LayoutPart, public ILayoutController {
 public:
  static void Describe(TypeBuilder& type);

  void SetFit(Fit horizontal, Fit vertical);

  void Arrange(Axis axis) override;
  // False makes the queue call Arrange in the calculating pass, before a parent measures this
  // object.
  bool ArrangesChildren() const override { return false; }
  void OnRectChanged() override { Mark(); }

 private:
  Fit _horizontal = Fit::Free, _vertical = Fit::Free;
};

}  // namespace engine
