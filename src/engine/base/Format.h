#pragma once

#include <array>
#include <concepts>
#include <cstdint>
#include <span>
#include <string>
#include <string_view>

// Template texts: Format("{0:N0} of {1}", 1234, "coins") gives "1,234 of coins".
//
// A place is {index}, {index,width} or {index,width:format}; a negative width aligns to the left; {{ and }} stand for
// braces. Formats of numbers: N F P E G (with digits, such as F2), D and X for whole ones, and pictures made of 0 # . ,
// % with literal text, up to three of them (positive;negative;zero) parted by semicolons, such as "#,##0.##". Values
// are rounded to the nearest, halves away from zero. Results don't depend on the machine's language.
namespace engine {

// One value for a template. It refers to a text and doesn't copy it.
class FormatValue {
 public:
  template <std::integral T>
    requires(!std::same_as<T, bool> && !std::same_as<T, char>)
  FormatValue(T value) noexcept
      : _kind(std::signed_integral<T> ? Kind::Signed : Kind::Unsigned),
        _size(sizeof(T)),
        _bits(static_cast<uint64_t>(value)) {}
  FormatValue(std::same_as<bool> auto value) noexcept : _text(value ? "True" : "False") {}
  FormatValue(double value) noexcept : _kind(Kind::Double), _double(value) {}
  FormatValue(float value) noexcept : _kind(Kind::Float), _double(value) {}
  FormatValue(std::string_view text) noexcept : _text(text) {}
  FormatValue(const std::string& text) noexcept : _text(text) {}
  FormatValue(const char* text) noexcept : _text(text != nullptr ? text : "") {}

 private:
  friend class Formatter;
  enum class Kind : uint8_t { Text, Signed, Unsigned, Double, Float };
  Kind _kind = Kind::Text;
  uint8_t _size = 0;  // bytes of a whole number
  uint64_t _bits = 0;
  double _double = 0;
  std::string_view _text;
};

// A wrong template (a lone brace, an unknown format, an index without a value) is given back as it stands.
std::string FormatWith(std::string_view text, std::span<const FormatValue> values);

template <class... Values>
std::string Format(std::string_view text, const Values&... values) {
  return FormatWith(text, std::array<FormatValue, sizeof...(Values)>{FormatValue(values)...});
}

// One value in one format: FormatNumber(0.256, "P0") gives "26 %". Throws FormatError.
std::string FormatNumber(const FormatValue& value, std::string_view format);

}  // namespace engine
