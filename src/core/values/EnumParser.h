#pragma once

#include "engine/base/Error.h"
#include "engine/types/Enum.h"

namespace vantor {

// Text to a value by name, whatever its letter case, by number, or by a comma list of both.
template <engine::DescribedEnum T>
struct EnumParser {
  static std::optional<T> TryParse(std::string_view value) { return engine::ParseEnum<T>(value, true); }
  // Throws ArgumentError when there is no default.
  static T Parse(std::string_view value, std::optional<T> defaultValue = std::nullopt) {
    if (const auto parsed = TryParse(value)) return *parsed;
    if (defaultValue) return *defaultValue;
    const std::string& name = engine::EnumOf<T>().Name();
    throw engine::ArgumentError("'" + std::string(value) + "' is not a valid value for enum " +
                                name.substr(name.rfind('.') + 1));
  }
};

}  // namespace vantor
