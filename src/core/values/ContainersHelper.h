#pragma once

#include <algorithm>
#include <iterator>
#include <ranges>
#include <vector>

// Searches in lists: anything with an index, such as std::vector and std::span. What isn't found is the items' default.
namespace vantor {

template <class List>
using ItemOf = std::ranges::range_value_t<List>;

template <class List, class Other>
bool ContentEquals(const List& list, const Other& otherList) {
  return std::ranges::equal(list, otherList);
}
template <class List, class Predicate>
int CountAll(const List& list, Predicate predicate) {
  return static_cast<int>(std::ranges::count_if(list, std::move(predicate)));
}
template <class List, class Predicate>
ItemOf<List> Find(const List& list, Predicate predicate) {
  const auto found = std::ranges::find_if(list, std::move(predicate));
  return found != std::end(list) ? *found : ItemOf<List>();
}
template <class List, class Predicate>
std::vector<ItemOf<List>> FindAll(const List& list, Predicate predicate) {
  std::vector<ItemOf<List>> found;
  std::ranges::copy_if(list, std::back_inserter(found), std::move(predicate));
  return found;
}
// -1 when there is none.
template <class List, class Predicate>
int FindIndex(const List& list, Predicate predicate) {
  const auto found = std::ranges::find_if(list, std::move(predicate));
  return found != std::end(list) ? static_cast<int>(found - std::begin(list)) : -1;
}
// The first or last item for an index before or behind them.
template <class List>
ItemOf<List> GetSafe(const List& list, int index) {
  if (std::empty(list)) return {};
  return list[static_cast<size_t>(std::clamp<std::ptrdiff_t>(index, 0, std::ssize(list) - 1))];
}

}  // namespace vantor
