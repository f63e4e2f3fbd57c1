#pragma once

#include <string>

#include "engine/base/Clock.h"
#include "engine/base/Event.h"
#include "engine/base/Task.h"

namespace vantor {

// A clock: a date that was true at some moment, and the real time that has passed since. So it never jumps by itself
// but for summer time, and takes a change of the device's clock or time zone only when it is set anew.
class ADateService : public engine::Shared {
 public:
  virtual engine::Task<> UpdateRealTime() = 0;  // sets the clock

  engine::LocalTime Now();
  engine::UtcTime UtcNow();

  // When the local clock shows a date, by the UTC clock. Without a network the two may be days apart.
  engine::UtcTime GetUtcDateAt(engine::LocalTime date);

  // Whole milliseconds, seconds or days since 1970.
  int64_t TimestampMilliseconds() { return GetTimestampMillisecondsForDate(Now()); }
  int64_t TimestampSeconds() { return GetTimestampSecondsForDate(Now()); }
  int64_t DaysFromEpoch() { return Since1970<std::chrono::days>(Now()); }
  int64_t TimestampMillisecondsUtc() { return GetTimestampMillisecondsForDateUtc(UtcNow()); }
  int64_t TimestampSecondsUtc() { return GetTimestampSecondsForDateUtc(UtcNow()); }
  int64_t DaysFromEpochUtc() { return Since1970<std::chrono::days>(UtcNow()); }

  static int64_t GetTimestampMillisecondsForDate(engine::LocalTime date) {
    return Since1970<std::chrono::milliseconds>(date);
  }
  static int64_t GetTimestampSecondsForDate(engine::LocalTime date) { return Since1970<std::chrono::seconds>(date); }
  static int64_t GetTimestampMillisecondsForDateUtc(engine::UtcTime date) {
    return Since1970<std::chrono::milliseconds>(date);
  }
  static int64_t GetTimestampSecondsForDateUtc(engine::UtcTime date) { return Since1970<std::chrono::seconds>(date); }

  static engine::LocalTime GetDateAtTimestampMilliseconds(int64_t timestamp) {
    return engine::LocalTime(std::chrono::milliseconds(timestamp));
  }
  static engine::LocalTime GetDateAtTimestampSeconds(int64_t timestamp) {
    return engine::LocalTime(std::chrono::seconds(timestamp));
  }
  static engine::UtcTime GetDateAtTimestampMillisecondsUtc(int64_t timestamp) {
    return engine::UtcTime(std::chrono::milliseconds(timestamp));
  }
  static engine::UtcTime GetDateAtTimestampSecondsUtc(int64_t timestamp) {
    return engine::UtcTime(std::chrono::seconds(timestamp));
  }

  // The date at a moment of this run, which is given in seconds of real time.
  engine::LocalTime GetDateAtSecondsSinceStartup(double seconds, bool withCheatOffset) const;
  engine::UtcTime GetUtcDateAtSecondsSinceStartup(double seconds, bool withCheatOffset);

  // Whole seconds. Weeks begin on Monday.
  int GetSecondsLeftToday();
  int GetSecondsLeftTodayUtc();
  int GetSecondsLeftUntilMonday();
  int GetSecondsLeftUntilMondayUtc();
  int64_t GetSecondsSince(int64_t lastTimestamp);  // 0 for one that lies ahead

  std::string GetTodayStringFormat();  // 2025_12_31
  std::string GetTodayUtcStringFormat();

  void TriggerOnTimeUpdated() { OnTimeUpdated.Raise(*this); }
  engine::Event<void(ADateService&)> OnTimeUpdated;  // after the clock was set

  // For tests of what comes with time: added to both clocks, and to the local one alone.
  engine::Ticks CheatTimeOffset{}, CheatFromUTCTimeOffset{};

 protected:
  void SetLocalClock(engine::LocalTime now);
  void SetUtcClock(engine::UtcTime now);
  // Where the date of the UTC clock is kept.
  virtual engine::UtcTime LastDateUtc() { return _lastDateUtc; }
  virtual void SetLastDateUtc(engine::UtcTime date) { _lastDateUtc = date; }

 private:
  template <class Unit, class Date>
  static int64_t Since1970(Date date) {
    return std::chrono::floor<Unit>(date.time_since_epoch()).count();
  }

  double _lastSeconds = 0, _lastSecondsUtc = 0;  // real time at these dates
  engine::LocalTime _lastDate;
  engine::UtcTime _lastDateUtc;
};

// As analytics gets dates: 2025-12-31T23:59:59.1234
std::string DateTextForAnalytics(engine::LocalTime date);
inline std::string DateTextForAnalytics(engine::UtcTime date) {
  return DateTextForAnalytics(engine::LocalTime(date.time_since_epoch()));
}

}  // namespace vantor
