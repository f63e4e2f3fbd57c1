#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "core/values/ContainersHelper.h"
#include "engine/types/Enum.h"

namespace vantor {

// The row of a list that has the id; none when there is none. Where rows share an id, the last one counts.
template <class Row>
const Row* GetById(const std::vector<Row>& rows, std::string_view id, std::string Row::* key = &Row::id) {
  for (auto row = rows.rbegin(); row != rows.rend(); ++row) {
    if ((*row).*key == id) return &*row;
  }
  return nullptr;
}

// What a list that has an entry for each level says of one, counted from 1. The last entry also counts for all levels
// above, and an empty list says nothing.
template <class T>
T AtLevel(const std::vector<T>& list, int level) {
  return GetSafe(list, level - 1);
}

// The value that a row names in any letter case, or by its number.
template <class E>
std::optional<E> ParseRowEnum(std::string_view text) {
  const std::optional<E> value = engine::ParseEnum<E>(text, true);
  return value && engine::EnumOf<E>().Find(static_cast<int64_t>(*value)) != nullptr ? value : std::nullopt;
}

}  // namespace vantor
