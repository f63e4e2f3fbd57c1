/*
 * Puts entries one after another along the scroll direction. GetContentSize sums their lengths and
 * the gaps, and RecomputeItemPosition starts each where the one in previous ended, so the calls
 * must follow the order of the entries.
 */
#include "ui/lists/LinearPooledScroller.h"

#include "engine/types/Describe.h"

namespace vantor {

using namespace engine;

void LinearPooledScroller::Describe(TypeBuilder& type) {
  type.Class<LinearPooledScroller>("Game.UI.PooledScroller.LinearPooledScroller").Base<APooledScroller>();
}

Vector2 LinearPooledScroller::GetContentSize(Vector2) {
  Vector2 size{0, _spacing * (static_cast<float>(ScrollerItems().size()) - 1)};
  for (const auto& item : ScrollerItems()) {
    const Vector2 own = SwapToVertical(item->size);
    size = {std::max(size.x, own.x), size.y + own.y};
  }
  return SwapToVertical(size);
}

void LinearPooledScroller::RecomputeItemPosition(ScrollerItem& item, Placed& previous) {
  // Here y grows downwards, and only item.position has it negated. After an entry at 5 that is 50
  // high, a spacing of 10 gives 65, stored as -65.
  const float along = SwapToVertical(previous.position + previous.size).y + (previous.isFirst ? 0 : _spacing);
  const float across = SwapToVertical({_padding.left, _padding.top}).x;
  previous.position = SwapToVertical({across, along});
  previous.size = item.size;
  item.position = {previous.position.x, -previous.position.y};
}

}  // namespace vantor
