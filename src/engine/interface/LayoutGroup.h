#pragma once

#include "engine/interface/Layout.h"
#include "engine/types/Enum.h"

namespace engine {

ENGINE_ENUM(Alignment, UpperLeft, UpperCenter, UpperRight, MiddleLeft, MiddleCenter, MiddleRight, LowerLeft,
            LowerCenter, LowerRight);
// From (0, 0) for lower left to (1, 1) for upper right.
Vector2 PivotOf(Alignment alignment);

struct Padding {
  static void Describe(TypeBuilder& type);
  float left = 0, right = 0, top = 0, bottom = 0;

  constexpr float Along(Axis axis) const { return axis == Axis::Horizontal ? left + right : top + bottom; }
  friend constexpr bool operator==(const Padding&, const Padding&) = default;
};

// Arranges the children of its object: those that are active, take part in layouts and aren't about to go. It also
// tells how much room they want, so groups nest.
class LayoutGroup : public LayoutPart, public ILayoutElement, public ILayoutController {
 public:
  static void Describe(TypeBuilder& type);

  const engine::Padding& Padding() const noexcept { return _padding; }
  void SetPadding(engine::Padding padding) { Set(_padding, padding); }
  void SetAlignment(engine::Alignment alignment) { Set(_alignment, alignment); }

  LayoutSize GetLayoutSize(Axis axis) const override { return _sizes[static_cast<int>(axis)]; }
  bool ArrangesChildren() const override { return true; }

  void OnChildrenChanged() override { Mark(); }
  void OnRectChanged() override { Mark(); }
  void OnParentChanged() override { Mark(); }

 protected:
  // Placing one can end others.
  std::vector<Ptr<engine::RectTransform>> Arranged() const;
  // Puts a child into the group. The distance is counted from the left or upper edge.
  static void Place(engine::RectTransform& child, Axis axis, float distance);
  static void Place(engine::RectTransform& child, Axis axis, float distance, float size);
  // Where something of that size begins when it is aligned in the group, without the padding.
  float AlignedStart(Axis axis, float size) const;
  float AlignmentAlong(Axis axis) const;  // 0 for left and top, 1 for right and bottom

  void SetWanted(Axis axis, LayoutSize size) { _sizes[static_cast<int>(axis)] = size; }

 private:
  engine::Padding _padding;
  engine::Alignment _alignment = engine::Alignment::UpperLeft;
  LayoutSize _sizes[2];
};

// Children in a row or a column.
class LinearLayout : public LayoutGroup {
 public:
  static void Describe(TypeBuilder& type);

  void SetSpacing(float spacing) { Set(_spacing, spacing); }
  // From the last child to the first.
  void SetReversed(bool reversed) { Set(_reversed, reversed); }
  // Whether the group gives the children their sizes along an axis, from what they want and the room there is; else it
  // only moves them.
  bool ControlsSize(Axis axis) const noexcept { return axis == Axis::Horizontal ? _controlWidth : _controlHeight; }
  void SetControlsSize(bool width, bool height);
  // Whether each child gets a share of the room that is left, also one that isn't flexible.
  bool Expands(Axis axis) const noexcept { return axis == Axis::Horizontal ? _expandWidth : _expandHeight; }
  void SetExpands(bool width, bool height);

  void CalculateLayout(Axis axis) override;
  void Arrange(Axis axis) override;

 protected:
  explicit LinearLayout(Axis direction) : _direction(direction) {}

 private:
  LayoutSize SizeOf(const engine::RectTransform& child, Axis axis) const;
  void ArrangeAcross(Axis axis);

  Axis _direction;
  float _spacing = 0;
  bool _reversed = false;
  bool _controlWidth = false, _controlHeight = false, _expandWidth = false, _expandHeight = false;
};

class HorizontalLayout : public LinearLayout {
 public:
  static void Describe(TypeBuilder& type);
  HorizontalLayout() : LinearLayout(Axis::Horizontal) {}
};

class VerticalLayout : public LinearLayout {
 public:
  static void Describe(TypeBuilder& type);
  VerticalLayout() : LinearLayout(Axis::Vertical) {}
};

// Children in cells of one size, row by row.
class GridLayout : public LayoutGroup {
 public:
  static void Describe(TypeBuilder& type);

  void SetCellSize(Vector2 size) { Set(_cellSize, size); }
  void SetSpacing(Vector2 spacing) { Set(_spacing, spacing); }
  // 0 takes as many as there is room for.
  void SetColumns(int columns) { Set(_columns, columns); }
  // Whether a last row that isn't full is aligned by itself, rather than begin where the others do.
  void SetAlignsLastRow(bool aligns) { Set(_alignsLastRow, aligns); }

  void CalculateLayout(Axis axis) override;
  void Arrange(Axis axis) override;

 private:
  int ColumnsIn(float width) const;

  Vector2 _cellSize{100, 100}, _spacing;
  int _columns = 0;
  bool _alignsLastRow = false;
};

}  // namespace engine
