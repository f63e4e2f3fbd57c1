#pragma once

#include <functional>
#include <utility>

#include "core/values/ItemPointer.h"
#include "engine/base/Random.h"

namespace vantor {

// The chance is from 0 to 1, or in percent. Nothing is drawn when there is none.
inline bool IsChanceSuccessful(float chance) { return chance > 0 && engine::SharedRandom().Value() <= chance; }
inline bool IsPercentageChanceSuccessful(float chance) { return IsChanceSuccessful(chance / 100); }

template <class List, class GetWeight>
float GetSummaryWeight(const List& items, GetWeight getWeight) {
  float sum = 0;
  for (const auto& item : items) sum += std::invoke(getWeight, item);
  return sum;
}

// An item by the share of its weight, and its index; none and -1 for an empty list. Without any weight it is the first,
// and the last where the weights don't reach the given sum.
template <LastingItems List, class GetWeight>
auto PickByWeight(List&& items, GetWeight getWeight, float summaryWeight) {
  std::pair<decltype(ItemPointer(*std::begin(items))), int> picked{{}, -1};
  if (std::empty(items)) return picked;
  const float target = summaryWeight > 0 ? engine::SharedRandom().Value() * summaryWeight : 0;
  float sum = 0;
  for (const auto& item : items) {
    picked = {ItemPointer(item), picked.second + 1};
    if (summaryWeight <= 0) break;
    sum += std::invoke(getWeight, item);
    if (target <= sum) break;
  }
  return picked;
}
template <LastingItems List, class GetWeight>
auto PickByWeight(List&& items, GetWeight getWeight) {
  return PickByWeight(items, getWeight, GetSummaryWeight(items, getWeight));
}

}  // namespace vantor
