#pragma once

#include <cstdint>
#include <span>
#include <string>
#include <string_view>

#include "engine/base/Clock.h"

// Countdowns as texts, and names for the days, weeks, months and years of a calendar. Dates are those of any clock,
// local time or UTC.
namespace vantor {

// What stands behind the numbers of a countdown.
struct TimeTokens {
  std::string_view days = "d", hours = "h", minutes = "m", seconds = "s";
};

inline constexpr char32_t ZERO_WIDTH_SPACE_CHAR = 0x200B;

// 1:05:09, and 02:05 below an hour.
std::string FormatTimeShort(int timeSeconds, std::string_view separationToken = ":");
// The two greatest units: 1d 1h, 1h 5m, 0m 59s.
std::string FormatTime(int64_t timeSeconds, const TimeTokens& tokens = {});

// The same without asking for memory, for labels that count down: into an array of at least the length that the
// function beside tells, where each number keeps its places. What isn't there is a space without width; a 0 ends the
// text when room is left. They throw ArgumentError for a shorter array, and from 1000 hours or 1000 days on.
void FormatTimeShortNonAlloc(int timeSeconds, std::span<char32_t> characters, std::string_view separationToken = ":",
                             bool zeroLeftPadding = false);
size_t GetFormatTimeShortCharArrayLength(std::string_view separationToken = ":");
void FormatTimeNonAlloc(int timeSeconds, std::span<char32_t> characters, const TimeTokens& tokens = {},
                        bool zeroLeftPadding = false);
size_t GetFormatTimeCharArrayLength(const TimeTokens& tokens = {});
// Puts two digits and a token at the index, which moves behind them.
void FillCharactersArrayWithTime(std::span<char32_t> characters, size_t& index, int value, std::string_view token,
                                 bool zeroLeftPadding);

std::string FormatDateEurope(engine::LocalTime date);  // 31/12/2025
// Ids, which stored keys are made of. Weeks begin on Monday; those before a year's first Monday are the last year's.
std::string FormatDateId(engine::LocalTime date);   // 2025-12-31
std::string FormatWeekId(engine::LocalTime date);   // 2025-52
std::string FormatMonthId(engine::LocalTime date);  // 2025-12
std::string FormatYearId(engine::LocalTime date);   // 2025

engine::LocalTime GetFirstMondayOfYear(int year);
int GetWeekNumber(engine::LocalTime date, engine::LocalTime firstMonday);
engine::LocalTime GetFirstDayOfWeek(engine::LocalTime date);
engine::LocalTime GetFirstDayOfWeek(std::string_view weekId);  // throws FormatError for what isn't one
engine::LocalTime GetFirstDayOfMonth(engine::LocalTime date);
engine::LocalTime GetFirstDayOfYear(engine::LocalTime date);
}  // namespace vantor
