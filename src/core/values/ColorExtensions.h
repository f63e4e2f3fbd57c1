#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "engine/base/Math.h"

namespace vantor {

// The same in every run and on every device: over the UTF-16 units of the text, each time 31 more.
int32_t GetHashCode(std::string_view text);
// A colour for a name, never between blue and violet.
engine::Color GetUniqueColor(std::string_view text, float saturation, float brightness);

// "RRGGBB" or "RRGGBBAA", as rich text has it. Channels beyond 0 and 1 are taken as the nearer of them.
std::string ToHexadecimal(engine::Color color, bool withAlpha);

}  // namespace vantor
