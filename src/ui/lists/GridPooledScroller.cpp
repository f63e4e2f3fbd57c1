/*
 * Lays entries out in equal cells. GetContentSize finds the largest entry and the number of cells
 * across, and RecomputeItemPosition reads both, so it must come after it. Sizes pass through
 * SwapToVertical, which lets the same sums serve horizontal lists with the axes exchanged.
 */
#include "ui/lists/GridPooledScroller.h"

#include <cmath>

#include "engine/types/Describe.h"

namespace vantor {

using namespace engine;

void GridPooledScroller::Describe(TypeBuilder& type) {
  type.Class<GridPooledScroller>("Game.UI.PooledScroller.GridPooledScroller")
      .Base<APooledScroller>()
      .Field("_autoColumnsOrRowsCount", &GridPooledScroller::_autoColumnsOrRowsCount)
      .Field("_fixedColumnsOrRowsCount", &GridPooledScroller::_fixedColumnsOrRowsCount);
}

Vector2 GridPooledScroller::GetContentSize(Vector2 viewportSize) {
  _cachedMaxItemSize = {};
  for (const auto& item : ScrollerItems()) {
    _cachedMaxItemSize = {std::max(_cachedMaxItemSize.x, item->size.x), std::max(_cachedMaxItemSize.y, item->size.y)};
  }
  const Vector2 cell = SwapToVertical(_cachedMaxItemSize) + Vector2{_spacing, _spacing};
  const float room = SwapToVertical(viewportSize).x - _padding.Along(IsVertical() ? Axis::Horizontal : Axis::Vertical);
  const bool isFree = _autoColumnsOrRowsCount && cell.x > 0;
  // The last cell needs no gap after it, so one spacing is added to the room. With entries 100
  // wide, spacing 20 and 380 of room, (20 + 380) / 120 gives 3. At least 1 is kept, as the count
  // is a divisor here and in RecomputeItemPosition.
  _cellsAcross = std::max(1, isFree ? static_cast<int>((_spacing + room) / cell.x) : _fixedColumnsOrRowsCount);
  const float lines = std::ceil(static_cast<float>(ScrollerItems().size()) / static_cast<float>(_cellsAcross));
  const Vector2 cells{static_cast<float>(_cellsAcross), lines};
  return SwapToVertical(cell * cells - Vector2{_spacing, _spacing});
}

void GridPooledScroller::RecomputeItemPosition(ScrollerItem& item, Placed&) {
  // Reversing counts from the end: of 5 entries, index 0 gets place 4.
  const int place = _reverseArrangement ? static_cast<int>(ScrollerItems().size()) - 1 - item.index : item.index;
  const Vector2 cell =
      SwapToVertical({static_cast<float>(place % _cellsAcross), static_cast<float>(place / _cellsAcross)});
  const Vector2 distance = (_cachedMaxItemSize + Vector2{_spacing, _spacing}) * cell;
  item.position = {_padding.left + distance.x, -_padding.top - distance.y};
  item.size = _cachedMaxItemSize;
}

}  // namespace vantor
