#pragma once

#include "engine/types/ValueTypes.h"

namespace vantor {

template <class T>
struct ListItem {
  using type = T;
};
template <class T>
struct ListItem<std::vector<T>> : ListItem<T> {};

// Whether data can have a field of this type.
template <class T>
constexpr bool IsEngineSerialized() {
  return requires { sizeof(engine::ValueTypeFor<typename ListItem<T>::type>); };
}

}  // namespace vantor
