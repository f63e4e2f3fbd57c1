/*
 * Measures and places children in rows, columns and grids. For each axis the layout queue first
 * calls CalculateLayout, children before parents, which stores the wanted size with SetWanted;
 * then it calls Arrange, parents before children, which moves the children through Place. The
 * horizontal axis is finished before the vertical one starts, so heights can rest on final widths.
 * Both steps pick their children with Arranged, so one rule decides who is measured and who is
 * placed.
 */
#include "engine/interface/LayoutGroup.h"

#include <algorithm>
#include <cmath>

#include "engine/interface/Facet.h"
#include "engine/scene/SceneObject.h"
#include "engine/types/Describe.h"

namespace engine {

Vector2 PivotOf(Alignment alignment) {
  const int place = static_cast<int>(alignment);
  // Relies on the order of the enumerators, three to a row from the top. MiddleRight is 5: 5 % 3 =
  // 2 gives x = 1, and 5 / 3 = 1 gives y = 0.5.
  return {static_cast<float>(place % 3) / 2, 1 - static_cast<float>(place / 3) / 2};
}

void Padding::Describe(TypeBuilder& type) {
  type.Class<Padding>()
      .Field("left", &Padding::left)
      .Field("right", &Padding::right)
      .Field("top", &Padding::top)
      .Field("bottom", &Padding::bottom);
}

// --- LayoutGroup ---

void LayoutGroup::Describe(TypeBuilder& type) {
  type.Class<LayoutGroup>()
      .Base<Component>()
      .Field("padding", &LayoutGroup::_padding)
      .Field("alignment", &LayoutGroup::_alignment)
      .AfterRead(&LayoutGroup::Mark);
}

std::vector<Ptr<RectTransform>> LayoutGroup::Arranged() const {
  std::vector<Ptr<engine::RectTransform>> arranged;
  for (engine::Transform* child : Transform().Children()) {
    // The exact type is compared, which is what makes the static_cast below valid; children with a
    // plain transform are passed over.
    const bool isRect = &child->Type() == &TypeInfoOf<engine::RectTransform>();
    SceneObject& object = child->Owner();
    if (!isRect || !object.IsActive() || object.IsDying()) continue;
    const auto& components = object.Components();
    const bool ignored = std::any_of(components.begin(), components.end(), [](Component* component) {
      // A disabled component has no say, so switching off an element that ignores layouts brings
      // its object back into the group.
      const auto* element = component->IsActiveAndEnabled() ? FacetOf<ILayoutElement>(*component) : nullptr;
      return element != nullptr && element->IgnoresLayout();
    });
    if (!ignored) arranged.emplace_back(static_cast<engine::RectTransform*>(child));
  }
  return arranged;
}

void LayoutGroup::Place(engine::RectTransform& child, Axis axis, float distance) {
  Place(child, axis, distance, Along(child.Size(), axis));
}

void LayoutGroup::Place(engine::RectTransform& child, Axis axis, float distance, float size) {
  const Vector2 pivot = child.Pivot();
  Vector2 min = child.AnchorMin(), max = child.AnchorMax(), position = child.AnchoredPosition();
  Vector2 delta = child.SizeDelta();
  if (axis == Axis::Horizontal) {
    // Both anchors go to the left edge, so the size delta is the width itself and the position is
    // that of the pivot: distance 35, width 40 and pivot 0.5 give 55.
    min.x = max.x = 0;
    delta.x = size;
    position.x = distance + size * pivot.x;
  } else {
    min.y = max.y = 1;
    delta.y = size;
    // Y grows upwards while the distance is counted down from the upper edge, hence the signs:
    // distance 7, height 30 and pivot 0.5 give -22.
    position.y = -distance - size * (1 - pivot.y);
  }
  child.SetAnchors(min, max);
  child.SetSizeDelta(delta);
  child.SetAnchoredPosition(position);
}

float LayoutGroup::AlignmentAlong(Axis axis) const {
  const Vector2 pivot = PivotOf(_alignment);
  // PivotOf counts from the bottom, distances from the top, so the vertical value is turned round.
  return axis == Axis::Horizontal ? pivot.x : 1 - pivot.y;
}

float LayoutGroup::AlignedStart(Axis axis, float size) const {
  const float room = Along(RectTransform()->Size(), axis) - _padding.Along(axis);
  // With a width of 200, 5 of padding on the left and content 70 wide, right alignment starts at 5
  // + (195 - 70) = 130. Content larger than the room gives a negative rest, so it sticks out on
  // the side away from its alignment.
  return (axis == Axis::Horizontal ? _padding.left : _padding.top) + (room - size) * AlignmentAlong(axis);
}

// --- LinearLayout ---

void LinearLayout::Describe(TypeBuilder& type) {
  type.Class<LinearLayout>()
      .Base<LayoutGroup>()
      .Field("spacing", &LinearLayout::_spacing)
      .Field("reversed", &LinearLayout::_reversed)
      .Field("controlWidth", &LinearLayout::_controlWidth)
      .Field("controlHeight", &LinearLayout::_controlHeight)
      .Field("expandWidth", &LinearLayout::_expandWidth)
      .Field("expandHeight", &LinearLayout::_expandHeight);
}
void HorizontalLayout::Describe(TypeBuilder& type) { type.Class<HorizontalLayout>().Base<LinearLayout>().Single(); }
void VerticalLayout::Describe(TypeBuilder& type) { type.Class<VerticalLayout>().Base<LinearLayout>().Single(); }

void LinearLayout::SetControlsSize(bool width, bool height) {
  Set(_controlWidth, width);
  Set(_controlHeight, height);
}

void LinearLayout::SetExpands(bool width, bool height) {
  Set(_expandWidth, width);
  Set(_expandHeight, height);
}

LayoutSize LinearLayout::SizeOf(const engine::RectTransform& child, Axis axis) const {
  LayoutSize size;
  if (ControlsSize(axis)) {
    size = LayoutSizeOf(child, axis);
  } else {
    // A child that is only moved counts with the size it has now, as minimum and preferred alike,
    // so too little room never shrinks its cell.
    size.minimum = size.preferred = Along(child.Size(), axis);
    size.flexible = 0;
  }
  // Raises the share to at least 1; a child that asks for 3 keeps its 3.
  if (Expands(axis)) size.flexible = std::max(size.flexible, 1.0f);
  return size;
}

// Along the direction the children's wishes add up; across it the largest one counts. The
// children's own numbers for this axis are already there, because the queue calculates them first.
void LinearLayout::CalculateLayout(Axis axis) {
  const float padding = Padding().Along(axis);
  LayoutSize total{0, 0, 0};
  const auto children = Arranged();
  for (const auto& child : children) {
    const LayoutSize size = SizeOf(*child, axis);
    if (axis == _direction) {
      total.minimum += size.minimum;
      total.preferred += size.preferred;
      total.flexible += size.flexible;
    } else {
      total.minimum = std::max(total.minimum, size.minimum);
      total.preferred = std::max(total.preferred, size.preferred);
      total.flexible = std::max(total.flexible, size.flexible);
    }
  }
  // The size is unsigned, so without the check for an empty group the subtraction would wrap round
  // to a huge number of gaps.
  const float gaps = axis == _direction && !children.empty() ? _spacing * static_cast<float>(children.size() - 1) : 0;
  total.minimum += padding + gaps;
  total.preferred = std::max(total.preferred + padding + gaps, total.minimum);
  SetWanted(axis, total);
}

// Across the direction the children don't compete: each is measured against the whole room and
// aligned by itself.
void LinearLayout::ArrangeAcross(Axis axis) {
  const float room = Along(RectTransform()->Size(), axis) - Padding().Along(axis);
  for (const auto& child : Arranged()) {
    if (!child.IsAlive()) continue;
    if (!ControlsSize(axis)) {
      Place(*child, axis, AlignedStart(axis, Along(child->Size(), axis)));
      continue;
    }
    const LayoutSize wanted = SizeOf(*child, axis);
    // The upper bound is never below the minimum, as std::clamp requires. A flexible child with a
    // minimum of 80 in a room of 60 gets 80 and sticks out.
    const float size =
        std::clamp(room, wanted.minimum, std::max(wanted.minimum, wanted.flexible > 0 ? room : wanted.preferred));
    Place(*child, axis, AlignedStart(axis, size), size);
  }
}

// Spare room is shared by flexibility: 200 for preferred sizes 50 and 30 with shares 3 and 1
// leaves 120, so 30 a share and cells of 140 and 60. When it is too narrow, all cells move by the
// same fraction from preferred towards minimum: 200 between totals of 150 and 250 gives 0.5.
void LinearLayout::Arrange(Axis axis) {
  if (axis != _direction) return ArrangeAcross(axis);
  // The stored total already includes padding and gaps, so what is left is pure spare room. It
  // must come from a CalculateLayout of the same axis.
  const LayoutSize wanted = GetLayoutSize(axis);
  const float size = Along(RectTransform()->Size(), axis), left = size - wanted.preferred;
  const float share = left > 0 && wanted.flexible > 0 ? left / wanted.flexible : 0;
  const bool narrow = left < 0 && wanted.preferred > wanted.minimum;
  const float given = narrow ? Clamp01((size - wanted.minimum) / (wanted.preferred - wanted.minimum)) : 1;

  float at = axis == Axis::Horizontal ? Padding().left : Padding().top;
  // The row as a whole is aligned only when no child takes up the spare room.
  if (left > 0 && share == 0) at += left * AlignmentAlong(axis);
  auto children = Arranged();
  // Only the order of the visit changes; positions still run from the left or upper edge.
  if (_reversed) std::reverse(children.begin(), children.end());
  for (const auto& child : children) {
    if (!child.IsAlive()) continue;
    const LayoutSize own = SizeOf(*child, axis);
    const float cell = Lerp(own.minimum, own.preferred, given) + own.flexible * share;
    if (ControlsSize(axis)) {
      Place(*child, axis, at, cell);
    } else {
      // The cell can be larger than the child when the group expands, so the child is aligned
      // within it.
      Place(*child, axis, at + (cell - Along(child->Size(), axis)) * AlignmentAlong(axis));
    }
    at += cell + _spacing;
  }
}

// --- GridLayout ---

void GridLayout::Describe(TypeBuilder& type) {
  type.Class<GridLayout>()
      .Base<LayoutGroup>()
      .Field("cellSize", &GridLayout::_cellSize)
      .Field("spacing", &GridLayout::_spacing)
      .Field("columns", &GridLayout::_columns)
      .Field("alignsLastRow", &GridLayout::_alignsLastRow)
      .Single();
}

int GridLayout::ColumnsIn(float width) const {
  if (_columns > 0) return _columns;
  // One spacing is added because n cells have only n - 1 gaps: width 200, cells of 60 and spacing
  // 10 give 210 / 70 = 3 columns. The small addend keeps an exact fit from losing a column to
  // rounding.
  const float room = width - Padding().Along(Axis::Horizontal) + _spacing.x + 0.001f;
  // The bounds keep at least one column, avoid dividing by zero and hold the value within what an
  // int can take.
  return static_cast<int>(std::min(1e6f, std::max(1.0f, room / std::max(_cellSize.x + _spacing.x, 0.001f))));
}

void GridLayout::CalculateLayout(Axis axis) {
  const int count = static_cast<int>(Arranged().size());
  const float padding = Padding().Along(axis);
  const auto length = [&](int cells) {
    return padding +
           (cells > 0 ? static_cast<float>(cells) * Along(_cellSize + _spacing, axis) - Along(_spacing, axis) : 0);
  };
  if (axis == Axis::Horizontal) {
    // Without a number of columns any width will do, and a square is liked best.
    const int liked = _columns > 0 ? std::min(_columns, count) : static_cast<int>(std::ceil(std::sqrt(count)));
    // Without fixed columns the minimum is a single column, or only the padding when there are no
    // children; 5 children prefer 3 columns, the square root rounded up.
    return SetWanted(axis, {length(_columns > 0 ? liked : std::min(count, 1)), length(liked), 0});
  }
  // The width is final by now, so the rows can be counted, rounding up: 4 children in 3 columns
  // make 2 rows.
  const int columns = ColumnsIn(RectTransform()->Size().x);
  const float height = length((count + columns - 1) / columns);
  SetWanted(axis, {height, height, 0});
}

void GridLayout::Arrange(Axis axis) {
  const auto children = Arranged();
  const int count = static_cast<int>(children.size()), columns = ColumnsIn(RectTransform()->Size().x);
  const bool isAcross = axis == Axis::Horizontal;
  const float step = Along(_cellSize + _spacing, axis);
  const auto start = [&](int cells) {
    // Each step includes a spacing, and the one after the last cell doesn't count.
    return AlignedStart(axis, static_cast<float>(cells) * step - Along(_spacing, axis));
  };
  // With 4 children in 3 columns this is 3. With 6 it is 6, an index no child reaches, so a full
  // last row is placed like the others.
  const int lastRow = count / columns * columns;  // where one begins that isn't full
  const float others = start(isAcross ? std::min(columns, count) : (count + columns - 1) / columns);
  // Rows are shifted only sideways; vertically one start holds for the whole grid.
  const float last = isAcross && _alignsLastRow ? start(count - lastRow) : others;
  for (int i = 0; i < count; ++i) {
    if (!children[static_cast<size_t>(i)].IsAlive()) continue;
    const int cell = isAcross ? i % columns : i / columns;
    Place(*children[static_cast<size_t>(i)], axis, (i < lastRow ? others : last) + static_cast<float>(cell) * step,
          Along(_cellSize, axis));
  }
}

}  // namespace engine
