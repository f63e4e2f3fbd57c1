/*
 * Computes dates from an anchor, which is a date with the real time at which it was set, plus the
 * real time that has passed since. The local and the UTC clock have an anchor each. Countdowns and
 * day texts build on Now and UtcNow, which add the cheat offsets on top.
 */
#include "framework/time/ADateService.h"

#include <fmt/format.h>

#include <algorithm>

#include "engine/base/App.h"
#include "framework/time/TimeServiceHelper.h"

namespace vantor {

using engine::LocalTime;
using engine::Ticks;
using engine::UtcTime;
using std::chrono::days;
using std::chrono::floor;

namespace {

const engine::Clock& DeviceClock() { return engine::App::Current().Clock(); }
double RealTime() { return DeviceClock().RealTime(); }
Ticks ToTicks(double seconds) { return std::chrono::round<Ticks>(std::chrono::duration<double>(seconds)); }

// By how much the clocks of the time zone were changed between two moments of this run.
Ticks SummerTimeSince(double before, double seconds) {
  // The moment at which real time was 0, by the device's clock. If the zone's offset was 1 h at
  // the first moment and 2 h at the second, the result is 1 h.
  const UtcTime start = DeviceClock().UtcNow() - ToTicks(RealTime());
  return DeviceClock().UtcOffset(start + ToTicks(seconds)) - DeviceClock().UtcOffset(start + ToTicks(before));
}

int SecondsBetween(LocalTime from, LocalTime to) {
  // Rounds down: at 23:59:58.5 the day has 1 second left.
  return static_cast<int>(floor<std::chrono::seconds>(to - from).count());
}
int SecondsLeftInDay(LocalTime now) { return SecondsBetween(now, floor<days>(now) + days(1)); }
int SecondsLeftInWeek(LocalTime now) { return SecondsBetween(now, GetFirstDayOfWeek(now) + days(7)); }
LocalTime WithoutZone(UtcTime date) { return LocalTime(date.time_since_epoch()); }

std::string DayText(LocalTime date) {
  std::string text = FormatDateId(date);
  std::ranges::replace(text, '-', '_');
  return text;
}

}  // namespace

void ADateService::SetLocalClock(LocalTime now) {
  _lastSeconds = RealTime();
  _lastDate = now;
}

void ADateService::SetUtcClock(UtcTime now) {
  _lastSecondsUtc = RealTime();
  SetLastDateUtc(now);
}

LocalTime ADateService::Now() { return GetDateAtSecondsSinceStartup(RealTime(), true) + CheatFromUTCTimeOffset; }

UtcTime ADateService::UtcNow() {
  // Each read moves the anchor to the present and hands it to SetLastDateUtc, which a subclass may
  // override. The cheat offset is left out here, or it would add up with every call.
  SetUtcClock(GetUtcDateAtSecondsSinceStartup(RealTime(), false));
  return LastDateUtc() + CheatTimeOffset;
}

LocalTime ADateService::GetDateAtSecondsSinceStartup(double seconds, bool withCheatOffset) const {
  return _lastDate + ToTicks(seconds - _lastSeconds) + SummerTimeSince(_lastSeconds, seconds) +
         (withCheatOffset ? CheatTimeOffset : Ticks());
}

UtcTime ADateService::GetUtcDateAtSecondsSinceStartup(double seconds, bool withCheatOffset) {
  return LastDateUtc() + ToTicks(seconds - _lastSecondsUtc) + (withCheatOffset ? CheatTimeOffset : Ticks());
}

UtcTime ADateService::GetUtcDateAt(LocalTime date) {
  const LocalTime now = Now();
  const UtcTime deviceNow = DeviceClock().UtcNow();
  const Ticks offset = DeviceClock().UtcOffset(deviceNow);
  // How far the UTC clock is from what the local date implies: 12:00 at an offset of 2 h implies
  // 10:00, so a UTC clock at 10:05 is 5 minutes apart. Rounding drops the moment that passes
  // between the two reads.
  const auto apart = std::chrono::round<std::chrono::seconds>(UtcNow() - UtcTime(now.time_since_epoch() - offset));

  const UtcTime then = deviceNow + (date - now);
  Ticks offsetThen = DeviceClock().UtcOffset(then);
  // Summer time leaves out an hour, whose dates come as if it hadn't begun.
  if (DeviceClock().UtcOffset(then + offset - offsetThen) != offsetThen) offsetThen = offset;
  return UtcTime(date.time_since_epoch() - offsetThen + apart);
}

int ADateService::GetSecondsLeftToday() { return SecondsLeftInDay(Now()); }
int ADateService::GetSecondsLeftTodayUtc() { return SecondsLeftInDay(WithoutZone(UtcNow())); }
int ADateService::GetSecondsLeftUntilMonday() { return SecondsLeftInWeek(Now()); }
int ADateService::GetSecondsLeftUntilMondayUtc() { return SecondsLeftInWeek(WithoutZone(UtcNow())); }

int64_t ADateService::GetSecondsSince(int64_t lastTimestamp) {
  // Counts by the local clock, so the timestamp must come from TimestampSeconds, not from its UTC
  // counterpart.
  return std::max<int64_t>(TimestampSeconds() - lastTimestamp, 0);
}

std::string ADateService::GetTodayStringFormat() { return DayText(Now()); }
std::string ADateService::GetTodayUtcStringFormat() { return DayText(WithoutZone(UtcNow())); }

std::string DateTextForAnalytics(LocalTime date) {
  const auto sinceMidnight = date - floor<days>(date);
  // Cuts instead of rounding: 1.23456 s becomes 01.2345.
  const std::chrono::hh_mm_ss time(floor<std::chrono::duration<int64_t, std::ratio<1, 10'000>>>(sinceMidnight));
  return fmt::format("{}T{:02}:{:02}:{:02}.{:04}", FormatDateId(date), time.hours().count(), time.minutes().count(),
                     time.seconds().count(), time.subseconds().count());
}

}  // namespace vantor
