#pragma once

#include <cstddef>
#include <optional>
#include <unordered_map>

#include "engine/base/App.h"
#include "engine/scene/Component.h"

namespace engine {

// The T that a component also is, or none. Each class is looked at once: a dynamic_cast compares the names of types,
// and whoever asks all components of a tree would spend most of the time on that.
template <class T>
T* FacetOf(Component& component) {
  struct Places {
    std::unordered_map<const TypeInfo*, std::optional<std::ptrdiff_t>> known;  // in objects of a class
  };
  const auto [entry, isNew] = App::Current().Static<Places>().known.try_emplace(&component.Type());
  auto* const bytes = reinterpret_cast<std::byte*>(&component);
  if (isNew) {
    if (T* facet = dynamic_cast<T*>(&component)) entry->second = reinterpret_cast<std::byte*>(facet) - bytes;
  }
  return entry->second ? reinterpret_cast<T*>(bytes + *entry->second) : nullptr;
}

}  // namespace engine
