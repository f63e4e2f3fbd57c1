/*
 * Checks how long a calendar duration lasts from a given start, and when its cycles begin. In both
 * tests a table of rows goes through one call and is compared with values worked out from the
 * calendar. The TestApp collects the log, so the rows also show that valid input stays silent;
 * input that logs or throws comes after that check.
 */
#include "framework/time/CalendarDuration.h"

#include <gtest/gtest.h>

#include "engine/base/Testing.h"
#include "engine/types/Records.h"
#include "framework/time/TimeServiceHelper.h"

namespace vantor {
namespace {

using engine::LocalTime;
using std::chrono::hours;

LocalTime At(int year, unsigned month, unsigned day, hours time = {}) {
  return std::chrono::local_days(std::chrono::year(year) / month / day) + time;
}

// Goes through JSON and not the constructor, because DateUnit has no hours or minutes and takes no
// unknown words.
CalendarDuration Read(const std::string& unit, int quantity) {
  return engine::FromJson<CalendarDuration>(R"({"unit": ")" + unit + R"(", "quantity": )" + std::to_string(quantity) +
                                            "}");
}

constexpr int64_t kDay = 86'400'000;

TEST(DurationTest, LastsAsLongAsTheCalendarSays) {
  engine::TestApp test;
  struct Case {
    std::string unit;
    int quantity;
    LocalTime start;
    int64_t length;
  };
  // Months and years end on the last day that exists: a month from 31 January is 28 days in 2026
  // and 29 in 2028, a year from 29 February 2028 ends on 28 February 2029. Two months back from 1
  // March are 28 + 31 = 59 days. 100,000 minutes make more milliseconds than 32 bits hold.
  for (const Case& c : {Case{"Hours", 2, At(2026, 1, 1), 7'200'000},
                        {"minutes", 100'000, At(2026, 1, 1), 6'000'000'000},
                        {"MilliSeconds", 5, At(2026, 1, 1), 5},
                        {"weeks", 2, At(2026, 1, 1), 14 * kDay},
                        {"months", 1, At(2026, 1, 31, hours(5)), 28 * kDay},
                        {"months", 1, At(2028, 1, 31), 29 * kDay},
                        {"months", -2, At(2026, 3, 1), -59 * kDay},
                        {"years", 1, At(2028, 2, 29), 365 * kDay},
                        {"", 3, At(2026, 1, 1), 0}}) {
    const int64_t start = std::chrono::floor<std::chrono::milliseconds>(c.start).time_since_epoch().count();
    EXPECT_EQ(Read(c.unit, c.quantity).GetDurationInMs(start), c.length) << c.quantity << c.unit;
  }
  // Has to stand before the unknown unit below, which writes to the log.
  EXPECT_TRUE(test.log.empty());
  EXPECT_EQ(Read("fortnight", 1).GetDurationInMs(0), 0);
  EXPECT_TRUE(test.Logged("[OnlineDateService] Couldn't parse fortnight to a valid DateUnit"));
  EXPECT_THROW(Read("7", 1).GetDurationInMs(0), engine::ArgumentOutOfRangeError);
  EXPECT_THROW(Read("years", 2'000'000'000).GetDurationInMs(0), engine::ArgumentOutOfRangeError);

  // What was read can be written and read again.
  const auto again = engine::FromJson<CalendarDuration>(engine::ToJson(Read("hours", 2)));
  // Hours come back as milliseconds, 2 * 3,600,000, since that is the unit they are read as.
  EXPECT_EQ(again.Unit(), DateUnit::MILLISECONDS);
  EXPECT_EQ(again.Quantity(), 7'200'000);
}

TEST(DurationTest, RepeatsInCycles) {
  engine::TestApp test;
  struct Case {
    CalendarDuration cycle;
    LocalTime now;
    std::optional<LocalTime> start;
    int offset;
    LocalTime begin;
  };
  const CalendarDuration week(1, DateUnit::WEEKS), month(1, DateUnit::MONTHS);
  // Without a start, weeks count from Monday, 5 January 1970, so Sunday the 4th belongs to the
  // week from 29 December 1969. Five months from 3 December 2025 lead to 3 May and 3 October 2026;
  // one cycle later is 3 March 2027.
  const std::vector<Case> cases = {
      {week, At(1970, 1, 7), {}, 0, At(1970, 1, 5)},
      {week, At(1970, 1, 7), {}, 1, At(1970, 1, 12)},
      {week, At(1970, 1, 4, hours(23)), {}, 0, At(1969, 12, 29)},
      {{3, DateUnit::DAYS}, At(2026, 1, 6, hours(5)), At(2026, 1, 1, hours(6)), 0, At(2026, 1, 4, hours(6))},
      {{3, DateUnit::DAYS}, At(2026, 1, 1), At(2026, 1, 1, hours(6)), 0, At(2025, 12, 29, hours(6))},
      {Read("hours", 36), At(2026, 1, 3), At(2026, 1, 1), 0, At(2026, 1, 2, hours(12))},
      {month, At(2026, 2, 1), At(2026, 1, 31), 0, At(2026, 2, 28)},
      {{5, DateUnit::MONTHS}, At(2026, 12, 1), At(2025, 12, 3), 1, At(2027, 3, 3)},
      {{4, DateUnit::YEARS}, At(2026, 12, 1), {}, 0, At(2026, 1, 1)},
      {CalendarDuration(), At(2026, 12, 1), At(2025, 12, 3), 1, At(2025, 12, 3)},
  };
  for (size_t i = 0; i < cases.size(); ++i) {
    const Case& c = cases[i];
    EXPECT_EQ(c.cycle.GetLastCycleStartDate(c.now, c.start, c.offset), c.begin) << "case " << i;
  }
  EXPECT_TRUE(test.log.empty());
  // A length of 0 gives the start back and logs an error, while the duration without a unit above
  // does so silently.
  EXPECT_EQ(Read("days", 0).GetLastCycleStartDate(At(2026, 2, 1), At(2026, 1, 31)), At(2026, 1, 31));
  EXPECT_TRUE(test.Logged("A cycle can't last 0 days", engine::LogKind::Error));
}

}  // namespace
}  // namespace vantor
