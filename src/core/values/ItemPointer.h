#pragma once

#include <ranges>
#include <type_traits>

namespace vantor {

template <class T>
concept PointerLike = requires(const T& item) {
  item == nullptr;
  *item;
};

// How an item of a list is answered where there may be none: itself when it is a pointer, else its address.
template <class T>
auto ItemPointer(const T& item) {
  if constexpr (PointerLike<T>) {
    return item;
  } else {
    return &item;
  }
}

// For functions that answer so: the items of a temporary list would be gone with it.
template <class List>
concept LastingItems = std::is_lvalue_reference_v<List> || std::ranges::borrowed_range<List> ||
                       PointerLike<std::ranges::range_value_t<List>>;

}  // namespace vantor
