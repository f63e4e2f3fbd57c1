/*
 * Checks the helpers that turn seconds into countdown texts and dates into ids of days, weeks,
 * months and years. Countdowns come in three ways that should agree: as a new string, in a
 * character buffer that the caller owns, and as the text of a label. The buffer tests go through a
 * small helper that makes spaces without width visible, since a layout of fixed width depends on
 * them. The period tests centre on the turn of the year, where the week and the calendar year part
 * ways.
 */
#include "framework/time/TimeServiceHelper.h"

#include <gtest/gtest.h>

#include "engine/base/Allocations.h"
#include "engine/base/Testing.h"
#include "framework/time/TextMeshProExtensions.h"

namespace vantor {
namespace {

using engine::LocalTime;

constexpr int kHour = 3600, kDay = 24 * kHour;

TEST(TimeServiceHelperTest, CountdownsAsTexts) {
  // 3909 is 3600 + 5 * 60 + 9. The hour leads without a zero, the parts after it have two digits.
  EXPECT_EQ(FormatTimeShort(3909), "1:05:09");
  // Below an hour the hours vanish, and the minutes then keep two digits.
  EXPECT_EQ(FormatTimeShort(125, "."), "02.05");
  // A countdown that has run out stays at zero.
  EXPECT_EQ(FormatTimeShort(-5), "00:00");
  // 90061 is one day, one hour, one minute and one second; only the two largest units are shown.
  EXPECT_EQ(FormatTime(90061), "1d 1h");
  EXPECT_EQ(FormatTime(3909), "1h 5m");
  // Only the label of the seconds is replaced, the others keep their defaults. Zero minutes still
  // appear, as there are always two units.
  EXPECT_EQ(FormatTime(59, {.seconds = " sec"}), "0m 59 sec");
  // 8,640,000,000 seconds don't fit into 32 bits, so the product has to be made in 64.
  EXPECT_EQ(FormatTime(int64_t{100'000} * kDay), "100000d 0h");
}

// With a dot for each space without width.
std::string Shown(std::u32string text) {
  std::string shown;
  // Text ends at the first null character, or at the end of the buffer when there is none. The
  // narrowing to char is enough for the ASCII characters that these tests expect.
  for (const char32_t c : text.substr(0, text.find(U'\0'))) shown += c == ZERO_WIDTH_SPACE_CHAR ? '.' : char(c);
  return shown;
}

TEST(TimeServiceHelperTest, CountdownsInPlace) {
  const auto shortTime = [](int time, const char* separator, bool padding) {
    // Filled with question marks, so that a place that was never written shows up in the
    // comparison.
    std::u32string characters(GetFormatTimeShortCharArrayLength(separator), U'?');
    FormatTimeShortNonAlloc(time, characters, separator, padding);
    return Shown(characters);
  };
  EXPECT_EQ(shortTime(3600, ":", true), ".01:00:00");
  // Without padding each leading zero becomes a space without width, so the length stays the same:
  // three places for hours, two each for minutes and seconds.
  EXPECT_EQ(shortTime(3909, ":", false), "..1:.5:.9");
  EXPECT_EQ(shortTime(123 * kHour + 62, " : ", true), "123 : 01 : 02");
  // Hours that aren't shown leave four such spaces: three for digits and one for the separator.
  EXPECT_EQ(shortTime(125, ":", true), "....02:05");
  EXPECT_EQ(shortTime(125, "", true), "...0205");

  const auto longTime = [](int time, bool padding) {
    std::u32string characters(GetFormatTimeCharArrayLength(), U'?');
    FormatTimeNonAlloc(time, characters, {}, padding);
    return Shown(characters);
  };
  EXPECT_EQ(longTime(5 * kDay + 3 * kHour, false), "005d .3h");
  // One character shorter than the days above, because hours take two places and days three. The
  // text then ends before the buffer does.
  EXPECT_EQ(longTime(3909, true), "01h 05m");
  EXPECT_EQ(longTime(59, false), ".0m 59s");

  std::u32string room(20, U'?'), tight(7, U'?');
  // 1000 hours need a fourth digit, and only three places are kept, however much room there is.
  EXPECT_THROW(FormatTimeShortNonAlloc(1000 * kHour, room), engine::ArgumentError);
  EXPECT_THROW(FormatTimeShortNonAlloc(0, tight), engine::ArgumentError);
  EXPECT_THROW(FormatTimeNonAlloc(1000 * kDay, room), engine::ArgumentError);
  EXPECT_THROW(FormatTimeNonAlloc(0, tight), engine::ArgumentError);
  EXPECT_THROW(FormatTimeNonAlloc(0, {}), engine::ArgumentError);
  // Both refusals came before the first character was written.
  EXPECT_EQ(tight, std::u32string(7, U'?'));
}

TEST(TimeServiceHelperTest, CountdownsInLabels) {
  engine::TestApp test;
  struct Label {
    void SetText(std::string_view newText) { text = newText; }
    std::string text;
  } label;
  // Besides the text, this gives the label's string its capacity: 23 bytes here, while the text
  // below needs 19. The count of allocations relies on that.
  SetFormattedTimeAsText(label, 3 * kDay, "Ends in ", {"days", "hours", "", ""}, true);
  EXPECT_EQ(label.text, "Ends in 003days 00hours");
  const auto refresh = [&] { SetFormattedTimeShortAsText(label, 12 * kHour, "Ends in ", ":", true); };
  EXPECT_EQ(engine::CountAllocations(refresh), 0u);
  EXPECT_EQ(label.text, "Ends in \u200B12:00:00");
}

TEST(TimeServiceHelperTest, PeriodsHaveIds) {
  const auto at = [](int year, unsigned month, unsigned day) -> LocalTime {
    return std::chrono::local_days(std::chrono::year(year) / month / day);
  };
  const LocalTime evening = at(2025, 12, 31) + std::chrono::hours(23);
  EXPECT_EQ(FormatDateEurope(evening), "31/12/2025");
  EXPECT_EQ(FormatDateId(evening), "2025-12-31");
  EXPECT_EQ(FormatMonthId(at(2026, 3, 1)), "2026-03");
  EXPECT_EQ(FormatYearId(evening), "2025");
  EXPECT_EQ(GetFirstDayOfMonth(evening), at(2025, 12, 1));
  EXPECT_EQ(GetFirstDayOfYear(evening), at(2025, 1, 1));
  struct Week {
    LocalTime date;
    std::string id;
    LocalTime monday;
  };
  // A week belongs to the year of its Monday, and its number counts the Mondays of that year. 1
  // January 2026 is a Thursday, so it falls into the week of 29 December, the 52nd Monday of 2025.
  // 2024 began on a Monday and so reaches 53.
  for (const Week& week : {Week{evening, "2025-52", at(2025, 12, 29)},
                           {at(2026, 1, 1), "2025-52", at(2025, 12, 29)},
                           {at(2026, 1, 5), "2026-01", at(2026, 1, 5)},
                           {at(2024, 1, 1), "2024-01", at(2024, 1, 1)},
                           {at(2024, 12, 30), "2024-53", at(2024, 12, 30)}}) {
    EXPECT_EQ(FormatWeekId(week.date), week.id);
    EXPECT_EQ(GetFirstDayOfWeek(week.date), week.monday);
    // The way back from the id has to lead to the same Monday.
    EXPECT_EQ(GetFirstDayOfWeek(week.id), week.monday);
  }
  for (const char* id : {"2025", "2025-", "week-1", ""}) EXPECT_THROW(GetFirstDayOfWeek(id), engine::FormatError);
}

}  // namespace
}  // namespace vantor
