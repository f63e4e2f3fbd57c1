#pragma once

#include "core/values/ListExtension.h"

// Arrays are lists with some habits of their own: an empty one answers the default of its items.
namespace vantor {

template <class List, class T = std::ranges::range_value_t<List>>
T First(const List& array) {
  return std::empty(array) ? T() : *std::begin(array);
}
template <class List, class T = std::ranges::range_value_t<List>>
T Last(const List& array) {
  return std::empty(array) ? T() : *std::prev(std::end(array));
}
template <class List, class T = std::ranges::range_value_t<List>>
T RandomOrDefault(const List& array) {
  return std::empty(array) ? T() : RandomElement(array);
}
// -1 when there is none.
template <class List, class T>
int IndexOf(const List& array, const T& item) {
  const auto found = std::find(std::begin(array), std::end(array), item);
  return found != std::end(array) ? static_cast<int>(found - std::begin(array)) : -1;
}
template <class List, class Other>
auto AddRange(const List& array, const Other& otherArray) {
  std::vector<std::ranges::range_value_t<List>> result(std::begin(array), std::end(array));
  result.insert(result.end(), std::begin(otherArray), std::end(otherArray));
  return result;
}

// A copy with one item more.
template <class List, class T>
auto Add(const List& sourceList, T newItem) {
  std::vector<std::ranges::range_value_t<List>> result(std::begin(sourceList), std::end(sourceList));
  result.push_back(std::move(newItem));
  return result;
}
// 0 for an empty list.
template <class List>
int GetRandomIndex(const List& list) {
  return engine::SharedRandom().Range(0, static_cast<int>(std::size(list)));
}

}  // namespace vantor
