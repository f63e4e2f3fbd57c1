/*
 * Answers questions about enumerations from their engine description. GetValues builds one sorted
 * list for each enumeration, and the picks by index or by chance read from it.
 */
#pragma once

#include <algorithm>
#include <optional>
#include <string_view>
#include <vector>

#include "core/values/ListExtension.h"
#include "engine/types/Enum.h"

namespace vantor {

// Every declared value, in ascending order of the numbers taken as unsigned.
template <engine::DescribedEnum T>
const std::vector<T>& GetValues() {
  // Built at the first call and kept, so the reference stays valid.
  static const std::vector<T> values = [] {
    std::vector<T> list;
    for (const auto& entry : engine::EnumOf<T>().Entries()) list.push_back(static_cast<T>(entry.value));
    // Stable, so names that share a number stay in declared order.
    std::ranges::stable_sort(list, {}, [](T value) { return static_cast<uint64_t>(value); });
    return list;
  }();
  return values;
}
template <engine::DescribedEnum T>
T LoopElement(int index) {
  return LoopElement(GetValues<T>(), index);
}
template <engine::DescribedEnum T>
T RandomElement() {
  return RandomElement(GetValues<T>());
}
// Needs every bit of the flag: 5 has 4 but not 6. A flag of 0 is always there.
constexpr bool HasFlag(int value, int flag) { return (value & flag) == flag; }

// By exact name alone.
template <engine::DescribedEnum T>
struct StringToEnumCache {
  std::optional<T> TryGet(std::string_view text) const {
    const auto* entry = engine::EnumOf<T>().Find(text);
    return entry != nullptr ? std::optional(static_cast<T>(entry->value)) : std::nullopt;
  }
};

}  // namespace vantor
