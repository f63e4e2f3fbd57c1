/*
 * Writes moments, and values whose type is known only at run time, as text that doesn't follow the
 * machine's language. An empty value gives none, truth values and floating-point numbers go to the
 * template overload, and the rest go to ToText.
 */
#include "core/values/ObjectExtension.h"

#include <fmt/format.h>

#include "engine/types/Type.h"
#include "engine/types/ValueTypes.h"

namespace vantor {

std::string ToStringInvariantCulture(engine::UtcTime time) {
  // Floor, unlike a cast, rounds down before 1970 too, so the rest within the day is never
  // negative.
  const auto day = std::chrono::floor<std::chrono::days>(time);
  const std::chrono::year_month_day date(day);
  const std::chrono::hh_mm_ss clock(std::chrono::floor<std::chrono::seconds>(time - day));
  return fmt::format("{:02}/{:02}/{:04} {:02}:{:02}:{:02} +00:00", static_cast<unsigned>(date.month()),
                     static_cast<unsigned>(date.day()), static_cast<int>(date.year()), clock.hours().count(),
                     clock.minutes().count(), clock.seconds().count());
}

std::optional<std::string> ToStringInvariantCulture(const engine::Value& value) {
  if (value.IsEmpty()) return std::nullopt;
  // The others are the same as in JSON.
  if (const auto* truth = value.As<bool>()) return ToStringInvariantCulture(*truth);
  if (const auto* number = value.As<float>()) return ToStringInvariantCulture(*number);
  if (const auto* number = value.As<double>()) return ToStringInvariantCulture(*number);
  return value.ToText();
}

}  // namespace vantor
