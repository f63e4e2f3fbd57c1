#pragma once

#include <optional>
#include <string>
#include <type_traits>

#include "engine/base/Clock.h"
#include "engine/base/NumberText.h"
#include "engine/types/Enum.h"

namespace engine {
class Value;
}

// The one rule for values as text that leaves the program: analytics parameters, prices, stored ids. Numbers as
// NumberText writes them, truth values as True and False, enumerations by name, moments as 12/20/2026 13:45:07 +00:00.
namespace vantor {

std::string ToStringInvariantCulture(engine::UtcTime time);
std::optional<std::string> ToStringInvariantCulture(const engine::Value& value);  // none for an empty one

template <class T>
std::string ToStringInvariantCulture(const T& value) {
  if constexpr (std::is_same_v<T, bool>) {
    return value ? "True" : "False";
  } else if constexpr (std::is_arithmetic_v<T>) {
    return engine::NumberText(value);
  } else if constexpr (engine::DescribedEnum<T>) {
    return engine::EnumText(value);
  } else if constexpr (requires { value.ToString(); }) {
    return value.ToString();
  } else {
    return std::string(value);
  }
}
template <class T>
std::optional<std::string> ToStringInvariantCulture(const std::optional<T>& value) {
  return value ? std::optional(ToStringInvariantCulture(*value)) : std::nullopt;
}

}  // namespace vantor
