/*
 * Reads an ISO 8601 date, with optional time and zone, into a time on the requested clock, UTC or
 * local. The small readers each take what they recognize off the front of the text, so their order
 * is the grammar, and whatever is left at the end makes the text invalid.
 */
#include "inventory/requirements/IsoDate.h"

#include "engine/base/App.h"

namespace vantor {

using engine::LocalTime;
using engine::Ticks;

namespace {

bool Skip(std::string_view& text, std::string_view characters) {
  const bool found = !text.empty() && characters.find(text.front()) != std::string_view::npos;
  if (found) text.remove_prefix(1);
  return found;
}

// Exactly so many digits.
bool Read(std::string_view& text, size_t digits, int& value) {
  value = 0;
  for (; digits > 0; --digits, text.remove_prefix(1)) {
    if (text.empty() || text.front() < '0' || text.front() > '9') return false;
    value = value * 10 + (text.front() - '0');
  }
  return true;
}

// Also reads the zone's offset. Seconds and their fraction may be missing.
bool ReadTime(std::string_view& text, Ticks& time) {
  int hour = 0, minute = 0, second = 0;
  if (!Read(text, 2, hour) || !Skip(text, ":") || !Read(text, 2, minute)) return false;
  if (Skip(text, ":") && !Read(text, 2, second)) return false;
  time = std::chrono::hours(hour) + std::chrono::minutes(minute) + std::chrono::seconds(second);
  if (Skip(text, ".")) {
    int digit = 0;
    // Each digit is worth a tenth of the one before: ".25" adds 2 tenths and 5 hundredths of a
    // second. Digits finer than a tick add nothing, as the unit has reached 0.
    for (int64_t unit = Ticks::period::den / 10; Read(text, 1, digit); unit /= 10) time += Ticks(digit * unit);
  }
  return hour < 24 && minute < 60 && second < 60;
}

}  // namespace

std::optional<LocalTime> ParseIsoDate(std::string_view text, bool isUtc) {
  int year = 0, month = 0, day = 0;
  if (!Read(text, 4, year) || !Skip(text, "-") || !Read(text, 2, month) || !Skip(text, "-") || !Read(text, 2, day)) {
    return std::nullopt;
  }
  const std::chrono::year_month_day date(std::chrono::year(year), std::chrono::month(static_cast<unsigned>(month)),
                                         std::chrono::day(static_cast<unsigned>(day)));
  Ticks time{};
  // Refuses days that don't exist, such as 30 February. A date alone means midnight.
  if (!date.ok() || (Skip(text, "T ") && !ReadTime(text, time))) return std::nullopt;
  const LocalTime read = std::chrono::local_days(date) + time;
  // Without a zone the text is taken to be on the requested clock already.
  if (text.empty()) return read;

  Ticks zone{};
  // Has to be looked at before Skip takes the sign away.
  const bool isWest = text.front() == '-';
  if (!Skip(text, "Z") && (!Skip(text, "+-") || !ReadTime(text, zone))) return std::nullopt;
  if (!text.empty()) return std::nullopt;
  // East of Greenwich clocks are ahead: 23:59:59+01:00 is 22:59:59 UTC, and 12:00-05:00 is 17:00.
  const LocalTime utc = read - (isWest ? -zone : zone);
  return isUtc ? utc : utc + engine::App::Current().Clock().UtcOffset(engine::UtcTime(utc.time_since_epoch()));
}

}  // namespace vantor
