#pragma once

#include <chrono>
#include <compare>

#include "engine/types/Enum.h"

namespace engine {
class TypeBuilder;
}

namespace vantor {

// Milliseconds of each unit.
ENGINE_ENUM_AS(TIME_UNIT, int64_t, Milliseconds = 1, Seconds = 1000, Minutes = 60000, Hours = 3600000, Days = 86400000,
               Months = 2592000000);

using TimeSpan = std::chrono::duration<double, std::milli>;

// A number of units, such as 3 Days.
class Duration {
 public:
  static void Describe(engine::TypeBuilder& type);
  static const Duration Day;

  Duration() = default;
  constexpr Duration(int value, TIME_UNIT unit) : value(value), unitAsLong(static_cast<int64_t>(unit)) {}
  // The unit by its name in any letter case. An unknown one is told to the log, and days are taken.
  Duration(int value, std::string_view unit);

  int Value() const { return value; }
  TIME_UNIT Unit() const { return static_cast<TIME_UNIT>(unitAsLong); }
  double TotalMilliseconds() const { return static_cast<double>(value) * static_cast<double>(unitAsLong); }
  TimeSpan ToTimeSpan() const { return TimeSpan(TotalMilliseconds()); }
  operator TimeSpan() const { return ToTimeSpan(); }
  bool IsValid() const { return value > 0; }
  std::string ToString() const;

  friend auto operator<=>(const Duration& a, const Duration& b) { return a.ToTimeSpan() <=> b.ToTimeSpan(); }
  friend bool operator==(const Duration& a, const Duration& b) { return a.ToTimeSpan() == b.ToTimeSpan(); }

 private:
  int value = 0;
  int64_t unitAsLong = 0;
};

}  // namespace vantor
