/*
 * Turns a quantity and a unit given as text into a length of time, and finds where a repeating
 * cycle starts. Read maps the text to a DateUnit, with hours, minutes and seconds becoming
 * milliseconds. Way and UnitsBetween then count months and years on the calendar and the other
 * units by fixed lengths. A unit that can't be parsed is logged after the fields were read, and
 * counts as none from then on.
 */
#include "framework/time/CalendarDuration.h"

#include "core/log/ZelLog.h"
#include "core/values/StringExtensions.h"
#include "engine/types/Describe.h"

namespace vantor {

using engine::LocalTime;
using std::chrono::days;
using std::chrono::milliseconds;
using std::chrono::months;
using std::chrono::year_month_day;

namespace {

constexpr const char* kEmitter = "OnlineDateService";

constexpr struct {
  std::string_view name;
  int milliseconds;
} kShortUnits[] = {{"hours", 3'600'000}, {"minutes", 60'000}, {"seconds", 1'000}};

year_month_day DateOf(LocalTime time) { return year_month_day(std::chrono::floor<days>(time)); }

// A day that the month doesn't have becomes its last one.
LocalTime AddMonths(LocalTime start, int64_t count) {
  const LocalTime midnight = std::chrono::floor<days>(start);
  // Adding months keeps the day number: January 31 and one month give February 31, which isn't
  // ok() and becomes the 28th or 29th.
  year_month_day date = DateOf(start) + months(count);
  if (!date.ok()) date = date.year() / date.month() / std::chrono::last;
  return std::chrono::local_days(date) + (start - midnight);
}

milliseconds LengthOf(DateUnit unit) {
  switch (unit) {
    case DateUnit::MILLISECONDS:
      return milliseconds(1);
    case DateUnit::DAYS:
      return days(1);
    case DateUnit::WEEKS:
      return days(7);
    default:
      throw engine::ArgumentOutOfRangeError("unit");
  }
}

// The way from a date to the one so many units later.
engine::Ticks Way(LocalTime start, int64_t count, DateUnit unit) {
  constexpr auto kMost = std::chrono::years(10'000);
  const bool isCalendar = unit == DateUnit::MONTHS || unit == DateUnit::YEARS;
  const int64_t number = unit == DateUnit::YEARS ? count * 12 : count;
  // Only the chosen branch is evaluated, which matters as LengthOf throws for months and years.
  // The limit for these is 120,000 months, in either direction.
  const int64_t most = isCalendar ? kMost / months(1) : kMost / LengthOf(unit);
  if (std::abs(number) > most) throw engine::ArgumentOutOfRangeError("quantity");
  return isCalendar ? AddMonths(start, number) - start : number * LengthOf(unit);
}

// Plain division cuts toward zero and would put a date just before the start into the cycle after
// it: -1 by 7 gives -1 here, not 0. The divisor must be positive.
int64_t FloorDivide(int64_t number, int64_t by) { return number / by - (number % by < 0); }

// Whole units from one date to the other. The days of the month don't count for months, nor the months for years.
int64_t UnitsBetween(LocalTime start, LocalTime end, DateUnit unit) {
  const year_month_day first = DateOf(start), last = DateOf(end);
  if (unit == DateUnit::YEARS) return (last.year() - first.year()).count();
  if (unit == DateUnit::MONTHS) return (last.year() / last.month() - first.year() / first.month()).count();
  return FloorDivide(std::chrono::floor<milliseconds>(end - start).count(), LengthOf(unit).count());
}

}  // namespace

void CalendarDuration::Describe(engine::TypeBuilder& type) {
  type.Class<CalendarDuration>("Zelkor.Date.Utilities.Duration")
      .Field("unit", &CalendarDuration::unit)
      .Field("quantity", &CalendarDuration::quantity)
      .AfterRead(&CalendarDuration::TellUnknownUnit);
}

CalendarDuration::Amount CalendarDuration::Read() const {
  for (const auto& [name, milliseconds] : kShortUnits) {
    // Widened before multiplying, since 600 hours in milliseconds are already too many for a
    // 32-bit int.
    if (EqualsIgnoringCase(unit, name)) return {DateUnit::MILLISECONDS, int64_t{quantity} * milliseconds};
  }
  if (unit.empty()) return {DateUnit::NONE, quantity};
  const auto parsed = engine::ParseEnum<DateUnit>(unit, true);
  return {parsed.value_or(DateUnit::NONE), quantity, parsed.has_value()};
}

void CalendarDuration::TellUnknownUnit() {
  if (!Read().isKnown) ZelLog::Error(kEmitter, "Couldn't parse " + unit + " to a valid DateUnit");
}

int64_t CalendarDuration::GetDurationInMs(int64_t startTimestamp) const {
  const Amount amount = Read();
  if (amount.unit == DateUnit::NONE) return 0;
  const LocalTime start{milliseconds(startTimestamp)};
  // The start matters for months and years: one month is 31 days from January 1, but 28 from
  // February 1, 1970.
  return std::chrono::floor<milliseconds>(Way(start, amount.quantity, amount.unit)).count();
}

LocalTime CalendarDuration::GetLastCycleStartDate(LocalTime now, std::optional<LocalTime> startDate,
                                                  int offsetCycles) const {
  const Amount cycle = Read();
  // January 1, 1970 was a Thursday, so weeks count from day 4, Monday the 5th.
  const LocalTime start = startDate.value_or(LocalTime(days(cycle.unit == DateUnit::WEEKS ? 4 : 0)));
  if (cycle.unit == DateUnit::NONE) return start;
  // Zero would be divided by below, and FloorDivide doesn't work for a negative divisor.
  if (cycle.quantity < 1) {
    ZelLog::Error(kEmitter, "A cycle can't last " + std::to_string(cycle.quantity) + " " + unit);
    return start;
  }
  // With cycles of 2 weeks and 5 weeks gone, 2 cycles are complete, so the current one began after
  // 4 weeks; an offset of 1 gives the next, after 6.
  const int64_t cycles = FloorDivide(UnitsBetween(start, now, cycle.unit), cycle.quantity) + offsetCycles;
  // Goes from the first start in one step, so monthly cycles from January 31 come to March 31 and
  // aren't stuck on February's last day.
  return start + Way(start, cycles * cycle.quantity, cycle.unit);
}

}  // namespace vantor
