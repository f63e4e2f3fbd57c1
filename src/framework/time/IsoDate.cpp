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

// Exactly so many digits.
bool Read(std::string_view& text, size_t digits, int& value) {
  value = 0;
  for (; digits > 0; --digits, text.remove_prefix(1)) {
    if (text.empty() || text.front() < '0' || text.front() > '9') return false;
    value = value * 10 + (text.front() - '0');
  }
  return true;
}

bool ReadTime(std::string_view& text, Ticks& time) {
  int hour = 0, minute = 0, second = 0;
  if (!Read(text, 2, hour) || !Skip(text, ":") || !Read(text, 2, minute)) return false;
  if (Skip(text, ":") && !Read(text, 2, second)) return false;
  time = std::chrono::hours(hour) + std::chrono::minutes(minute) + std::chrono::seconds(second);
  if (Skip(text, ".")) {
    int digit = 0;
    for (int64_t unit = Ticks::period::den / 10; Read(text, 1, digit); unit /= 10) time += Ticks(digit * unit);
  }
  return hour < 24 && minute < 60 && second < 60;
}

struct IsoDate {
  LocalTime written;
  std::optional<Ticks> zone;  // ahead of UTC
};

std::optional<IsoDate> Parse(std::string_view text) {
  int year = 0, month = 0, day = 0;
  if (!Read(text, 4, year) || !Skip(text, "-") || !Read(text, 2, month) || !Skip(text, "-") || !Read(text, 2, day)) {
    return std::nullopt;
  }
  const std::chrono::year_month_day date(std::chrono::year(year), std::chrono::month(static_cast<unsigned>(month)),
                                         std::chrono::day(static_cast<unsigned>(day)));
  Ticks time{};
  if (!date.ok() || (Skip(text, "T ") && !ReadTime(text, time))) return std::nullopt;
  const LocalTime written = std::chrono::local_days(date) + time;
  if (text.empty()) return IsoDate{written, std::nullopt};

  Ticks zone{};
  const bool isWest = text.front() == '-';
  if (!Skip(text, "Z") && (!Skip(text, "+-") || !ReadTime(text, zone))) return std::nullopt;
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
  const LocalTime utc = date->written - *date->zone;
  return isUtc ? utc : utc + DeviceZoneAt(utc);
}

std::optional<engine::UtcTime> ParseIsoMoment(std::string_view text) {
  const auto date = Parse(text);
  if (!date) return std::nullopt;
  return engine::UtcTime((date->written - date->zone.value_or(DeviceZoneAt(date->written))).time_since_epoch());
}

}  // namespace vantor
