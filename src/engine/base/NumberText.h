#pragma once

#include <charconv>
#include <concepts>
#include <optional>
#include <string>
#include <string_view>

// Numbers as texts, stored data and JSON have them, whatever the machine's language.
namespace engine {

// The shortest text that reads back as the same value: 3, 0.5, 1E-05, 1E+20, NaN, -Infinity, -0. Exponents begin at
// 1E+15 for a double and at 1E+07 for a float, unless the digits themselves reach that far.
std::string NumberText(double value);
std::string NumberText(float value);
template <std::integral T>
std::string NumberText(T value) {
  return std::to_string(value);
}

// What NumberText writes, and every other plain decimal notation. The whole text has to be the number: blanks and
// separators of groups are none. A value beyond the type's range reads as infinity or zero.
std::optional<double> ParseDouble(std::string_view text) noexcept;
std::optional<float> ParseFloat(std::string_view text) noexcept;
// Decimal digits with an optional sign; none when the value doesn't fit.
template <std::integral T = int>
std::optional<T> ParseInteger(std::string_view text) noexcept {
  if (text.size() > 1 && text[0] == '+' && text[1] != '-') text.remove_prefix(1);
  T value{};
  const char* end = text.data() + text.size();
  const auto result = std::from_chars(text.data(), end, value);
  if (result.ec != std::errc() || result.ptr != end) return std::nullopt;
  return value;
}

}  // namespace engine
