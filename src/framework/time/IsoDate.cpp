/*
 * Reads dates by taking characters off the front of one string_view: Parse goes through date, time
 * and zone in this order and accepts the text only if nothing is left. What it returns is the date
 * as written, with the zone beside it if one was named. The two public functions then move it to
 * the wanted clock or to UTC.
 */
#include "framework/time/IsoDate.h"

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

// So many digits at most, and at least so many.
bool Read(std::string_view& text, int most, int& value, int least = 1) {
  // The limit on digits, at most four here, also keeps the value from overflowing.
  int digits = 0;
  for (value = 0; digits < most && !text.empty() && text.front() >= '0' && text.front() <= '9'; ++digits) {
    value = value * 10 + (text.front() - '0');
    text.remove_prefix(1);
  }
  return digits >= least;
}

bool ReadTime(std::string_view& text, Ticks& time) {
  int hour = 0, minute = 0, second = 0;
  if (!Read(text, 2, hour) || !Skip(text, ":") || !Read(text, 2, minute)) return false;
  // Seconds may be missing, but a colon demands them.
  if (Skip(text, ":") && !Read(text, 2, second)) return false;
  time = std::chrono::hours(hour) + std::chrono::minutes(minute) + std::chrono::seconds(second);
  if (Skip(text, ".")) {
    int digit = 0;
    // Each digit counts a tenth of the one before: .25 is two tenths and five hundredths, 250 ms.
    // Once the unit has come down to 0, further digits are taken but add nothing.
    for (int64_t unit = Ticks::period::den / 10; Read(text, 1, digit); unit /= 10) time += Ticks(digit * unit);
  }
  return hour < 24 && minute < 60 && second < 60;
}

// 01:00, 0100 or 01
bool ReadZone(std::string_view& text, Ticks& zone) {
  int hours = 0, minutes = 0;
  if (!Read(text, 2, hours, 2)) return false;
  // A colon or any text left demands two digits of minutes: +02 and +0200 pass, +02: and +020
  // don't.
  if ((Skip(text, ":") || !text.empty()) && !Read(text, 2, minutes, 2)) return false;
  zone = std::chrono::hours(hours) + std::chrono::minutes(minutes);
  return hours < 24 && minutes < 60;
}

struct IsoDate {
  LocalTime written;
  std::optional<Ticks> zone;  // ahead of UTC
};

std::optional<IsoDate> Parse(std::string_view text) {
  int year = 0, month = 0, day = 0;
  if (!Read(text, 4, year, 4) || !Skip(text, "-") || !Read(text, 2, month) || !Skip(text, "-") || !Read(text, 2, day)) {
    return std::nullopt;
  }
  const std::chrono::year_month_day date(std::chrono::year(year), std::chrono::month(static_cast<unsigned>(month)),
                                         std::chrono::day(static_cast<unsigned>(day)));
  Ticks time{};
  // ok() turns down days that the month doesn't have, such as 30 February.
  if (!date.ok() || (Skip(text, "T ") && !ReadTime(text, time))) return std::nullopt;
  const LocalTime written = std::chrono::local_days(date) + time;
  if (text.empty()) return IsoDate{written, std::nullopt};

  Skip(text, " ");
  Ticks zone{};
  // Has to be looked at before Skip takes the sign away.
  const bool isWest = text.starts_with('-');
  if (!Skip(text, "Z") && (!Skip(text, "+-") || !ReadZone(text, zone))) return std::nullopt;
  return text.empty() ? std::optional(IsoDate{written, isWest ? -zone : zone}) : std::nullopt;
}

Ticks DeviceZoneAt(LocalTime date) {
  return engine::App::Current().Clock().UtcOffset(engine::UtcTime(date.time_since_epoch()));
}

}  // namespace

std::optional<LocalTime> ParseIsoDate(std::string_view text, bool isUtc) {
  const auto date = Parse(text);
  if (!date) return std::nullopt;
  if (!date->zone) return date->written;
  // The zone is ahead of UTC, so it comes off: 13:00-0530 is 13:00 + 5:30 = 18:30 UTC.
  const LocalTime utc = date->written - *date->zone;
  return isUtc ? utc : utc + DeviceZoneAt(utc);
}

std::optional<engine::UtcTime> ParseIsoMoment(std::string_view text) {
  const auto date = Parse(text);
  if (!date) return std::nullopt;
  // Without a zone the device's offset comes off instead: three hours ahead, midnight is 21:00 UTC
  // of the day before.
  return engine::UtcTime((date->written - date->zone.value_or(DeviceZoneAt(date->written))).time_since_epoch());
}

}  // namespace vantor
