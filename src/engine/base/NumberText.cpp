/*
 * Turns floating-point values into text and back, whatever the locale. Writing goes through
 * Shortest, which takes the digits and exponent from to_chars and lays them out itself, with or
 * without an exponent. Reading goes through Parsed, which handles the words and the sign and
 * leaves the rest to from_chars; if that reports a value out of range, IsLarge decides between
 * infinity and zero.
 */
#include "engine/base/NumberText.h"

#include <algorithm>
#include <cmath>
#include <limits>

namespace engine {

namespace {

template <class T>
std::string Shortest(T value, int plainDigits) {
  // Both words have to be dealt with before to_chars, whose "nan" and "inf" hold no exponent to
  // split off.
  if (std::isnan(value)) return "NaN";
  if (std::isinf(value)) return value < 0 ? "-Infinity" : "Infinity";
  // to_chars finds the digits: "-1.234e+05".
  char buffer[32];
  const char* end = std::to_chars(buffer, buffer + sizeof buffer, value, std::chars_format::scientific).ptr;
  const char* at = buffer;
  std::string text;
  if (*at == '-') text += *at++;
  const char* exponentMark = std::find(at, end, 'e');
  std::string digits(1, *at);
  // A single digit comes without a point, as in "1e+15"; otherwise the 2 skips the first digit and
  // the point.
  if (exponentMark - at > 2) digits.append(at + 2, exponentMark);
  int exponent = 0;
  // from_chars takes a minus but no plus, so the plus is stepped over.
  std::from_chars(exponentMark + (exponentMark[1] == '+' ? 2 : 1), end, exponent);

  const int count = static_cast<int>(digits.size());
  // For a double, 1e15 has one digit and 15 >= max(15, 1), so it gets an exponent;
  // 1234567890123456 has 16 digits and 15 < 16, so it stays plain.
  if (exponent < -4 || exponent >= std::max(plainDigits, count)) {
    text += digits[0];
    if (count > 1) text.append(".").append(digits, 1);
    text += exponent < 0 ? "E-" : "E+";
    if (std::abs(exponent) < 10) text += '0';
    return text + std::to_string(std::abs(exponent));
  }
  if (exponent < 0) return text.append("0.").append(static_cast<size_t>(-exponent - 1), '0') + digits;
  // Zeros fill up to the point: 1.2e3 has digits "12" and exponent 3, so two zeros make "1200".
  if (exponent + 1 >= count) return text.append(digits).append(static_cast<size_t>(exponent + 1 - count), '0');
  return text.append(digits, 0, exponent + 1).append(".").append(digits, exponent + 1);
}

// Of a number that is too large or too small for its type: whether it is too large.
bool IsLarge(std::string_view text) noexcept {
  const size_t mark = std::min(text.find_first_of("eE"), text.size());
  const std::string_view digits = text.substr(0, mark);
  const size_t first = digits.find_first_of("123456789");
  if (first == std::string_view::npos) return false;
  const auto point = static_cast<int64_t>(std::min(digits.find('.'), digits.size()));
  int64_t exponent = 0;
  if (mark < text.size()) {
    std::string_view rest = text.substr(mark + 1);
    const bool negative = rest.starts_with('-');
    if (negative || rest.starts_with('+')) rest.remove_prefix(1);
    const auto result = std::from_chars(rest.data(), rest.data() + rest.size(), exponent);
    // An exponent that doesn't fit 64 bits settles it by its sign alone.
    if (result.ec == std::errc::result_out_of_range) return !negative;
    if (negative) exponent = -exponent;
  }
  // Roughly the power of ten of the first nonzero digit: "0.001e-400" gives 1 - 4 - 400 = -403, so
  // it is small.
  return point - static_cast<int64_t>(first) + exponent > 0;
}

template <class T>
std::optional<T> Parsed(std::string_view text) noexcept {
  if (text == "NaN") return std::numeric_limits<T>::quiet_NaN();
  const bool negative = text.starts_with('-');
  if (negative || text.starts_with('+')) text.remove_prefix(1);
  const auto signedValue = [negative](T value) { return negative ? -value : value; };
  if (text == "Infinity") return signedValue(std::numeric_limits<T>::infinity());
  // from_chars knows words and a sign of its own.
  if (text.empty() || !(text[0] == '.' || (text[0] >= '0' && text[0] <= '9'))) return std::nullopt;
  T value{};
  const char* end = text.data() + text.size();
  const auto result = std::from_chars(text.data(), end, value);
  // Rejects leftovers, such as the "x" of "1.5x" or the "e" of "1e".
  if (result.ptr != end) return std::nullopt;
  if (result.ec == std::errc()) return signedValue(value);
  if (result.ec != std::errc::result_out_of_range) return std::nullopt;
  return signedValue(IsLarge(text) ? std::numeric_limits<T>::infinity() : T{0});
}

}  // namespace

std::string NumberText(double value) { return Shortest(value, 15); }
std::string NumberText(float value) { return Shortest(value, 7); }
std::optional<double> ParseDouble(std::string_view text) noexcept { return Parsed<double>(text); }
std::optional<float> ParseFloat(std::string_view text) noexcept { return Parsed<float>(text); }

}  // namespace engine
