#pragma once

namespace Zelkor {

// How an item of a list is answered where there may be none: itself when it is a pointer, else its address.
template <class T>
auto ItemPointer(const T& item) {
  if constexpr (requires {
                  item == nullptr;
                  *item;
                }) {
    return item;
  } else {
    return &item;
  }
}

}  // namespace Zelkor
