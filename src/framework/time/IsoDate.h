#pragma once

#include <optional>
#include <string_view>

#include "engine/base/Clock.h"

namespace vantor {

// Reads 2025-12-31, 2025-12-31T23:59 and 2025-12-31T23:59:59.123, with a blank in place of the T and without leading
// zeros too. It is a date of the wanted clock, UTC or the device's local time, unless the text names a zone: Z, +01:00,
// +0100, +01.
std::optional<engine::LocalTime> ParseIsoDate(std::string_view text, bool isUtc);
// The moment that it stands for: without a zone a date of the device's local time.
std::optional<engine::UtcTime> ParseIsoMoment(std::string_view text);

}  // namespace vantor
