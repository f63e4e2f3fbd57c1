/*
 * Writes countdowns, as strings or into an array of the caller, and makes ids and first days from
 * calendar dates. The array writers check the length first; after that the helpers write at a
 * shared index and move it on, without checks of their own. The day's id is built on the month's
 * and that on the year's, while weeks have a year of their own, which starts at its first Monday.
 */
#include "framework/time/TimeServiceHelper.h"

#include <fmt/format.h>

#include <algorithm>

#include "core/values/StringExtensions.h"
#include "engine/base/Utf8.h"

namespace vantor {

using engine::ArgumentError;
using engine::LocalTime;
using std::chrono::days;
using std::chrono::local_days;
using std::chrono::year_month_day;

namespace {

constexpr int kMinute = 60, kHour = 60 * kMinute, kDay = 24 * kHour;

// The two greatest units of a time.
struct Parts {
  int64_t first, second;
  std::string_view firstToken, secondToken;
};
// What is smaller than the second unit is cut off: 90,000 seconds are 1 day and 1 hour, 3,900 are
// 1 hour and 5 minutes. Below an hour the minutes stay even at 0.
Parts Split(int64_t time, const TimeTokens& tokens) {
  if (time >= kDay) return {time / kDay, time % kDay / kHour, tokens.days, tokens.hours};
  if (time >= kHour) return {time / kHour, time % kHour / kMinute, tokens.hours, tokens.minutes};
  return {time / kMinute, time % kMinute, tokens.minutes, tokens.seconds};
}

// Counts characters and not bytes, since a UTF-8 token can have more bytes than it takes places in
// the array.
size_t LengthOf(std::string_view token) {
  size_t length = 0;
  for (size_t at = 0; at < token.size(); ++length) engine::NextCharacter(token, at);
  return length;
}

void Put(std::span<char32_t> characters, size_t& index, std::string_view token) {
  for (size_t at = 0; at < token.size();) characters[index++] = engine::NextCharacter(token, at);
}

// A digit that isn't shown still takes its place, so the number keeps its width in the array. Of a
// larger value only the last digit is written.
char32_t Digit(int value, bool isShown = true) {
  return isShown ? static_cast<char32_t>('0' + value % 10) : ZERO_WIDTH_SPACE_CHAR;
}

// A full array gets no 0, so readers have to stop at its end as well.
void End(std::span<char32_t> characters, size_t index) {
  if (index < characters.size()) characters[index] = 0;
}

year_month_day DateOf(LocalTime time) { return year_month_day(std::chrono::floor<days>(time)); }
int YearOf(LocalTime date) { return static_cast<int>(DateOf(date).year()); }
// The comparison takes off 1 when the date lies before the year's first Monday: 1 January 2026
// comes before Monday the 5th, so its week belongs to 2025.
int WeekYearOf(LocalTime date) { return YearOf(date) - (date < GetFirstMondayOfYear(YearOf(date))); }

}  // namespace

// --- countdowns: one that has run out stays at 0 ---

std::string FormatTimeShort(int timeSeconds, std::string_view separationToken) {
  const int time = std::max(timeSeconds, 0);
  // 3,909 seconds leave 309 after the hour, which are 05 and 09; with the hour in front, 1:05:09.
  const std::string rest = fmt::format("{:02}{}{:02}", time % kHour / kMinute, separationToken, time % kMinute);
  return time < kHour ? rest : fmt::format("{}{}{}", time / kHour, separationToken, rest);
}

std::string FormatTime(int64_t timeSeconds, const TimeTokens& tokens) {
  const Parts parts = Split(std::max<int64_t>(timeSeconds, 0), tokens);
  return fmt::format("{}{} {}{}", parts.first, parts.firstToken, parts.second, parts.secondToken);
}

// Three places for the hours, two each for minutes and seconds, and the token twice.
size_t GetFormatTimeShortCharArrayLength(std::string_view separationToken) { return 2 * LengthOf(separationToken) + 7; }

void FormatTimeShortNonAlloc(int timeSeconds, std::span<char32_t> characters, std::string_view separationToken,
                             bool zeroLeftPadding) {
  if (characters.size() < GetFormatTimeShortCharArrayLength(separationToken)) {
    throw ArgumentError(
        "Failed to FormatTimeShortNonAlloc as the character array length is under GetFormatTimeShortCharArrayLength");
  }
  const int time = std::max(timeSeconds, 0), hours = time / kHour;
  // The hours have three places, and Digit would silently drop a fourth digit.
  if (hours >= 1000) {
    throw ArgumentError("Failed to FormatTimeShortNonAlloc, it does not support more than 999 hours");
  }
  size_t index = 0;
  if (hours > 0) {
    // Padding fills the tens but not the hundreds: 7 hours become a blank, 0 and 7.
    characters[index++] = Digit(hours / 100, hours >= 100);
    characters[index++] = Digit(hours / 10, hours >= 10 || zeroLeftPadding);
    characters[index++] = Digit(hours);
    Put(characters, index, separationToken);
  } else {
    // Three blanks stand for the hours and one for the token, however long it is.
    const size_t blanks = separationToken.empty() ? 3 : 4;
    while (index < blanks) characters[index++] = ZERO_WIDTH_SPACE_CHAR;
  }
  FillCharactersArrayWithTime(characters, index, time % kHour / kMinute, separationToken, zeroLeftPadding);
  FillCharactersArrayWithTime(characters, index, time % kMinute, {}, zeroLeftPadding);
  End(characters, index);
}

size_t GetFormatTimeCharArrayLength(const TimeTokens& tokens) {
  // Room for any two units: three places for the greater number, a blank between, and two for the
  // smaller one. All four tokens are counted because the time isn't known here.
  return LengthOf(tokens.days) + LengthOf(tokens.hours) + LengthOf(tokens.minutes) + LengthOf(tokens.seconds) + 6;
}

void FormatTimeNonAlloc(int timeSeconds, std::span<char32_t> characters, const TimeTokens& tokens,
                        bool zeroLeftPadding) {
  if (characters.data() == nullptr) {
    throw ArgumentError("Failed to FormatTimeNonAlloc as the character array is null");
  }
  const int time = std::max(timeSeconds, 0);
  if (time >= 1000 * kDay) {
    throw ArgumentError("Failed to FormatTimeNonAlloc, it does not support more than 999 days");
  }
  const Parts parts = Split(time, tokens);
  // Now the units are known, so just their two tokens have to fit. It doesn't matter that they are
  // passed as days and hours, as only the sum counts; the other two are given as empty because
  // their defaults would add to it.
  if (characters.size() < GetFormatTimeCharArrayLength({parts.firstToken, parts.secondToken, {}, {}})) {
    throw ArgumentError(
        "Failed to FormatTimeNonAlloc as the character array length is under GetFormatTimeCharArrayLength");
  }
  size_t index = 0;
  const int first = static_cast<int>(parts.first);
  if (time >= kDay) {
    // The helper below writes two digits, so the hundreds go first. Its padding is on to keep the
    // middle 0 of 105.
    characters[index++] = Digit(first / 100);
    FillCharactersArrayWithTime(characters, index, first % 100, parts.firstToken, true);
  } else {
    FillCharactersArrayWithTime(characters, index, first, parts.firstToken, zeroLeftPadding);
  }
  Put(characters, index, " ");
  FillCharactersArrayWithTime(characters, index, static_cast<int>(parts.second), parts.secondToken, zeroLeftPadding);
  End(characters, index);
}

void FillCharactersArrayWithTime(std::span<char32_t> characters, size_t& index, int value, std::string_view token,
                                 bool zeroLeftPadding) {
  // The value has to be below 100, as Digit would lose the hundreds. 5 becomes a blank and 5, or
  // 05 with padding.
  characters[index++] = Digit(value / 10, value >= 10 || zeroLeftPadding);
  characters[index++] = Digit(value);
  Put(characters, index, token);
}

// --- dates ---

std::string FormatDateEurope(LocalTime date) {
  const year_month_day day = DateOf(date);
  return fmt::format("{:02}/{:02}/{:04}", static_cast<unsigned>(day.day()), static_cast<unsigned>(day.month()),
                     static_cast<int>(day.year()));
}

std::string FormatDateId(LocalTime date) {
  return fmt::format("{}-{:02}", FormatMonthId(date), static_cast<unsigned>(DateOf(date).day()));
}
std::string FormatWeekId(LocalTime date) {
  // The year and the Monday to count from must belong together: 1 January 2026 is 360 days after 6
  // January 2025, which makes 2025-52.
  const int year = WeekYearOf(date);
  return fmt::format("{}-{:02}", year, GetWeekNumber(date, GetFirstMondayOfYear(year)));
}
std::string FormatMonthId(LocalTime date) {
  return fmt::format("{}-{:02}", FormatYearId(date), static_cast<unsigned>(DateOf(date).month()));
}
std::string FormatYearId(LocalTime date) { return fmt::format("{:04}", YearOf(date)); }

LocalTime GetFirstMondayOfYear(int year) {
  return local_days(std::chrono::year(year) / std::chrono::January / std::chrono::Monday[1]);
}

int GetWeekNumber(LocalTime date, LocalTime firstMonday) {
  // The date must not lie before that Monday: the division rounds towards 0, so the days just
  // before it would count as week 1 too.
  return static_cast<int>(std::chrono::floor<days>(date - firstMonday) / days(7)) + 1;
}

LocalTime GetFirstDayOfWeek(LocalTime date) {
  const local_days day = std::chrono::floor<days>(date);
  // The difference of two weekdays is 0 to 6, so a Sunday goes back six days and a Monday none.
  return day - (std::chrono::weekday(day) - std::chrono::Monday);
}

LocalTime GetFirstDayOfWeek(std::string_view weekId) {
  // Without a dash find returns npos; the limits here and below keep substr from throwing, and
  // Parse gets an empty text for the week.
  const size_t dash = std::min(weekId.find('-'), weekId.size());
  const int year = Parse<int>(weekId.substr(0, dash));
  const int week = Parse<int>(weekId.substr(std::min(dash + 1, weekId.size())));
  // The way back from FormatWeekId: 2025-52 is 6 January 2025 and 51 weeks, 29 December.
  return GetFirstMondayOfYear(year) + days(7) * (week - 1);
}

LocalTime GetFirstDayOfMonth(LocalTime date) {
  const year_month_day day = DateOf(date);
  return local_days(day.year() / day.month() / 1);
}
LocalTime GetFirstDayOfYear(LocalTime date) { return local_days(DateOf(date).year() / std::chrono::January / 1); }

}  // namespace vantor
