#include "engine/base/Format.h"

#include <algorithm>
#include <bit>
#include <charconv>
#include <cmath>
#include <cstring>

#include "engine/base/Error.h"
#include "engine/base/NumberText.h"

namespace engine {

namespace {

constexpr int kMostDigits = 99;    // of a format such as F2
constexpr int kMostWidth = 10000;  // a template from outside must not fill the memory

// A decimal number 0.d1d2d3... * 10^scale. Zero has no digits.
class Decimal {
 public:
  // 1200 becomes the digits 12 with scale 4. Zero is written as one digit, which Trim takes away
  // again.
  Decimal(bool negative, uint64_t value) : negative(negative) {
    _count = static_cast<int>(std::to_chars(_digits, _digits + sizeof _digits, value).ptr - _digits);
    scale = _count;
    Trim();
  }
  // Rounded to a number of places behind the point, or of digits in all. Both roundings look at the exact value.
  static Decimal WithPlaces(double value, int places) { return {value, places, std::chars_format::fixed}; }
  static Decimal WithDigits(double value, int digits) { return {value, digits - 1, std::chars_format::scientific}; }

  int Count() const { return _count; }
  // Positions outside the stored digits read as 0 on both sides, so the layout code gets its
  // padding without checks of its own.
  char At(int index) const { return index >= 0 && index < _count ? _digits[index] : '0'; }
  // Keeps the first count digits and rounds halves away from zero. For 9.96 and two digits, the 6
  // rounds up, both nines go, and a lone 1 with scale 2 gives 10. A count of 0 can still round up,
  // so 0.7 becomes 1; a negative count leaves zero.
  void Round(int count) {
    if (count >= _count) return;
    const bool up = count >= 0 && _digits[count] >= '5';
    _count = std::max(count, 0);
    if (up) {
      while (_count > 0 && _digits[_count - 1] == '9') --_count;
      if (_count == 0) {
        _digits[_count++] = '1';
        ++scale;
      } else {
        ++_digits[_count - 1];
      }
    }
    Trim();
  }

  bool negative;
  int scale = 0;

 private:
  Decimal(double value, int precision, std::chars_format format) : negative(value < 0) {
    value = std::abs(value);
    if (value == 0) return;
    // to_chars rounds halves to even. A half has few binary places, and then the value is taken with all its digits.
    int exponent = 0;
    const auto mantissa = static_cast<uint64_t>(std::ldexp(std::frexp(value, &exponent), 53));
    // The number of binary places is also the number of decimal places that write the value
    // exactly. For 2.5 the exponent is 2 and the mantissa 5 * 2^50, so 53 - 2 - 50 = 1 place.
    const int binaryPlaces = std::max(0, 53 - exponent - std::countr_zero(mantissa));
    const bool exact = binaryPlaces <= kMostDigits + 1;
    char text[512];
    const auto end = exact ? std::to_chars(text, text + sizeof text, value, std::chars_format::fixed, binaryPlaces).ptr
                           : std::to_chars(text, text + sizeof text, value, format, precision).ptr;
    const char* point = nullptr;
    const char* at = text;
    // Collects the digits without leading zeros. Each zero between the point and the first other
    // digit lowers the scale: 0.05 gives the digit 5 with scale -1.
    for (; at != end && *at != 'e'; ++at) {
      if (*at == '.') {
        point = at;
      } else if (_count > 0 || *at != '0') {
        _digits[_count++] = *at;
      } else if (point != nullptr) {
        --scale;
      }
    }
    // From 1 up, the scale is the number of digits before the point, 3 for 123.45. In scientific
    // text it is 1, and the exponent is added below; from_chars accepts no plus sign, so that is
    // stepped over.
    if (const char* first = text; *first != '0') scale = static_cast<int>((point != nullptr ? point : at) - first);
    if (at != end) {
      int shift = 0;
      std::from_chars(at + (at[1] == '+' ? 2 : 1), end, shift);
      scale += shift;
    }
    // Here halves go up: 0.125 at two places becomes 0.13, where to_chars alone would give 0.12.
    if (exact) Round(format == std::chars_format::fixed ? scale + precision : precision + 1);
    Trim();
  }
  void Trim() {
    while (_count > 0 && _digits[_count - 1] == '0') --_count;
    if (_count == 0) scale = 0;
  }

  int _count = 0;
  char _digits[512];
};

[[noreturn]] void FailFormat(std::string_view format) {
  throw FormatError("Format specifier was invalid: " + std::string(format));
}

// Digits with a fixed number of places, thousands parted or not.
void AppendFixed(std::string& to, const Decimal& number, int places, bool groups) {
  // At least one digit stands before the point, so 0.5 keeps its leading zero. In 1234567 the
  // commas follow the digits for which whole - i is 7 and 4.
  const int whole = std::max(number.scale, 1);
  for (int i = 0; i < whole; ++i) {
    to += number.At(number.scale - whole + i);
    if (groups && whole - i > 1 && (whole - i) % 3 == 1) to += ',';
  }
  if (places > 0) to += '.';
  for (int i = 0; i < places; ++i) to += number.At(number.scale + i);
}

void AppendExponent(std::string& to, const Decimal& number, int places, char mark, size_t exponentDigits) {
  to += number.At(0);
  if (places > 0) to += '.';
  for (int i = 1; i <= places; ++i) to += number.At(i);
  // The scale puts the point before the first digit, the exponent behind it: 1234.5 has scale 4
  // and exponent 3.
  const int exponent = number.Count() > 0 ? number.scale - 1 : 0;
  const std::string digits = std::to_string(std::abs(exponent));
  to += mark;
  to += exponent < 0 ? '-' : '+';
  // The min keeps the unsigned difference from wrapping when the exponent has more digits than
  // asked for, such as 100 with two.
  to.append(exponentDigits - std::min(exponentDigits, digits.size()), '0').append(digits);
}

// --- pictures, such as #,##0.## ---

// Calls part(c, text) for each element of a picture: c is its character, or 0 for literal text.
template <class F>
void ForEachPart(std::string_view picture, F&& part) {
  // An unclosed quote takes the rest of the picture, and a backslash at the end gives empty text.
  // A zero character is ruled out before strchr, which would find it at the end of its list.
  for (size_t i = 0; i < picture.size(); ++i) {
    const char c = picture[i];
    if (c == '\'' || c == '"') {
      const size_t end = std::min(picture.find(c, i + 1), picture.size());
      part('\0', picture.substr(i + 1, end - i - 1));
      i = end;
    } else if (c == '\\') {
      part('\0', picture.substr(++i, 1));
    } else if (c != '\0' && std::strchr("0#.,%;", c) != nullptr) {
      part(c, picture.substr(i, 1));
    } else {
      part('\0', picture.substr(i, 1));
    }
  }
}

// The pictures for positive, negative and zero; a missing one is empty.
std::array<std::string_view, 3> Sections(std::string_view format) {
  std::array<std::string_view, 3> sections;
  size_t index = 0;
  const char* begin = format.data();
  ForEachPart(format, [&](char c, std::string_view text) {
    // A quoted semicolon arrives as literal text and parts nothing. Whatever follows a third
    // semicolon is dropped.
    if (c != ';' || index == 3) return;
    sections[index++] = {begin, text.data()};
    begin = text.data() + 1;
  });
  if (index < 3) sections[index] = {begin, format.data() + format.size()};
  return sections;
}

// What a picture asks for, with digit positions counted from the left across the point. #,##0.##
// has digits 6, point 4, firstZero 3 and lastZero 4, which is one past its last 0.
struct Picture {
  explicit Picture(std::string_view text) : text(text) {
    int commas = 0, commasAt = -1;
    ForEachPart(text, [&](char c, std::string_view) {
      if (c == '0' || c == '#') {
        if (c == '0') {
          if (firstZero < 0) firstZero = digits;
          lastZero = digits + 1;
        }
        ++digits;
      } else if (c == '.' && point < 0) {
        point = digits;
      } else if (c == ',' && digits > 0 && point < 0) {
        // A comma at a new position shows that the earlier ones stood between digits, so those
        // part groups and the count starts again. In #,##0,, the first comma parts groups and the
        // last two divide by a million.
        if (commasAt != digits) {
          groups = commasAt >= 0;
          commas = 0;
        }
        commasAt = digits;
        ++commas;
      } else if (c == '%') {
        shift += 2;
      }
    });
    if (point < 0) point = digits;
    // Commas right before the point divide by thousands; between digits they part groups.
    if (commasAt == point) {
      shift -= commas * 3;
    } else if (commasAt >= 0) {
      groups = true;
    }
  }

  std::string_view text;
  int digits = 0, point = -1, firstZero = -1, lastZero = 0;
  int shift = 0;  // powers of ten by which the number is multiplied
  bool groups = false;
};

std::string FormatPicture(Decimal number, std::string_view format) {
  const auto sections = Sections(format);
  // A missing section falls back to the first one. Only there is a minus sign added; a section for
  // negative numbers has to bring its own.
  size_t section = number.Count() == 0 ? 2 : number.negative ? 1 : 0;
  if (sections[section].empty()) section = 0;
  Picture picture(sections[section]);
  if (number.Count() > 0) {
    number.scale += picture.shift;
    // Rounds to the places that the picture has behind the point, after percent and thousands are
    // applied. A number that becomes zero by this moves to the zero section if there is one, so
    // 0.001 in 0.00;-0.00;none gives "none".
    number.Round(number.scale + picture.digits - picture.point);
    if (number.Count() == 0 && !sections[2].empty()) picture = Picture(sections[2]);
  }

  std::string result;
  // The sign goes ahead of literal text too, and a number that was rounded to zero has none.
  if (number.negative && section == 0 && number.Count() > 0) result += '-';
  // Places are counted from the point: 1 is the last one before it, 0 the first one behind it.
  const int least = picture.firstZero >= 0 ? picture.point - picture.firstZero : 0;
  int place = std::max(number.scale, picture.point);
  const auto addDigit = [&] {
    // Place and scale count from the same point, so the difference is the index of the digit.
    // Before the point, leading zeros show only up to the first 0 of the picture; behind it,
    // trailing zeros show only up to the last 0. Thus 0.5 is ".50" in #.00 and "0.5" in 0.##.
    const int index = number.scale - place;
    const bool shown =
        place > 0 ? index >= 0 || place <= least : index < number.Count() || place > picture.point - picture.lastZero;
    if (shown) {
      result += number.At(index);
      if (picture.groups && place > 1 && place % 3 == 1) result += ',';
    }
    --place;
  };
  bool pointDone = false;
  ForEachPart(picture.text, [&](char c, std::string_view text) {
    // For 1234 in 0-00, place starts at 4 and point is 3, so the first 0 writes both 1 and 2,
    // which gives "12-34".
    if (c == '0' || c == '#' || (c == '.' && !pointDone)) {
      // The first position also takes the digits for which the picture has none.
      while (place > picture.point) addDigit();
    }
    if (c == '0' || c == '#') {
      addDigit();
    } else if (c == '.' && !pointDone) {
      pointDone = true;
      // The point is left out when no digit follows: 5 in 0.## is "5".
      if (picture.lastZero > picture.point || number.Count() > number.scale) result += '.';
    } else if (c == '\0' || c == '%') {
      result += text;
    }
  });
  return result;
}

}  // namespace

class Formatter {
 public:
  static std::string Text(const FormatValue& value, std::string_view format) {
    using Kind = FormatValue::Kind;
    if (value._kind == Kind::Text) return std::string(value._text);
    const bool isWhole = value._kind == Kind::Signed || value._kind == Kind::Unsigned;
    if (!isWhole && !std::isfinite(value._double)) return NumberText(value._double);

    // Clearing this bit makes a small letter a capital one, and no other character lands between A
    // and Z by it.
    const char letter = format.empty() ? 'G' : static_cast<char>(format[0] & ~0x20);
    int digits = -1;
    if (format.size() > 1) {
      const auto end = format.data() + format.size();
      const auto result = std::from_chars(format.data() + 1, end, digits);
      // A letter followed by anything but a plain count, such as F-2 or Fx, is read as a picture.
      // A count too large for an int still ends at the end of the format, so it fails below
      // instead.
      if (letter < 'A' || letter > 'Z' || result.ptr != end || format[1] == '-') return Pictured(value, format);
      if (result.ec != std::errc() || digits > kMostDigits) FailFormat(format);
    } else if (letter < 'A' || letter > 'Z') {
      return Pictured(value, format);
    }

    std::string result;
    switch (letter) {
      case 'D':
      case 'X':
        if (!isWhole) FailFormat(format);
        return letter == 'D' ? Whole(value, digits) : Hexadecimal(value, digits, format[0] == 'x');
      case 'R':
        if (isWhole) FailFormat(format);
        digits = -1;
        [[fallthrough]];
      case 'G': {
        if (digits <= 0) return Plain(value);
        const Decimal number = Exact(value, digits, false);
        if (number.negative) result += '-';
        // Very large and very small numbers get an exponent. With G3, 1234 has scale 4 and becomes
        // "1.23E+03", while 0.0001 has scale -3 and stays as it is.
        if (number.scale > digits || number.scale < -3) {
          AppendExponent(result, number, std::max(number.Count() - 1, 0), format[0] == 'g' ? 'e' : 'E', 2);
        } else {
          AppendFixed(result, number, std::max(number.Count() - number.scale, 0), false);
        }
        return result;
      }
      case 'E': {
        if (digits < 0) digits = 6;
        const Decimal number = Exact(value, digits + 1, false);
        if (number.negative) result += '-';
        AppendExponent(result, number, digits, format[0], 3);
        return result;
      }
      case 'F':
      case 'N':
      case 'P': {
        if (digits < 0) digits = 2;
        // A percentage is rounded before its point moves, hence two more places: 0.1234 with P1 is
        // rounded to 0.123 and then shown as "12.3 %". Zero keeps scale 0, as it has no digits to
        // move.
        Decimal number = Exact(value, letter == 'P' ? digits + 2 : digits, true);
        if (letter == 'P' && number.Count() > 0) number.scale += 2;
        if (number.negative && number.Count() > 0) result += '-';
        AppendFixed(result, number, digits, letter != 'F');
        if (letter == 'P') result += " %";
        return result;
      }
      default:
        FailFormat(format);
    }
  }

 private:
  static bool IsNegative(const FormatValue& value) {
    return value._kind == FormatValue::Kind::Signed && static_cast<int64_t>(value._bits) < 0;
  }
  // Negating as unsigned also works for the smallest 64-bit number, whose positive counterpart
  // int64_t can't hold.
  static uint64_t Magnitude(const FormatValue& value) { return IsNegative(value) ? 0 - value._bits : value._bits; }

  static std::string Plain(const FormatValue& value) {
    switch (value._kind) {
      case FormatValue::Kind::Signed:
        return NumberText(static_cast<int64_t>(value._bits));
      case FormatValue::Kind::Unsigned:
        return NumberText(value._bits);
      case FormatValue::Kind::Float:
        return NumberText(static_cast<float>(value._double));
      default:
        return NumberText(value._double);
    }
  }
  // The count covers the digits alone, so -5 with D3 is "-005".
  static std::string Whole(const FormatValue& value, int digits) {
    std::string text = std::to_string(Magnitude(value));
    const size_t least = static_cast<size_t>(std::max(digits, 1));
    if (text.size() < least) text.insert(0, least - text.size(), '0');
    return IsNegative(value) ? "-" + text : text;
  }
  static std::string Hexadecimal(const FormatValue& value, int digits, bool small) {
    // Keeps only the bytes of the value's own type, so that a 4-byte -1 gives eight F and not
    // sixteen. Eight bytes need a case of their own, because a shift by 64 is undefined.
    const uint64_t bits = value._size < 8 ? value._bits & ((uint64_t{1} << value._size * 8) - 1) : value._bits;
    char buffer[16];
    std::string text(buffer, std::to_chars(buffer, buffer + sizeof buffer, bits, 16).ptr);
    if (!small) std::transform(text.begin(), text.end(), text.begin(), [](char c) { return c >= 'a' ? c - 32 : c; });
    const size_t least = static_cast<size_t>(std::max(digits, 1));
    if (text.size() < least) text.insert(0, least - text.size(), '0');
    return text;
  }
  static Decimal Exact(const FormatValue& value, int digits, bool behindThePoint) {
    if (value._kind == FormatValue::Kind::Double || value._kind == FormatValue::Kind::Float) {
      return behindThePoint ? Decimal::WithPlaces(value._double, digits) : Decimal::WithDigits(value._double, digits);
    }
    Decimal number(IsNegative(value), Magnitude(value));
    number.Round(behindThePoint ? number.scale + digits : digits);
    return number;
  }
  // Pictures see as many digits as the type surely has, so that 2.675 rounds to 2.68 although it is a little less.
  static std::string Pictured(const FormatValue& value, std::string_view format) {
    // 20 digits hold any 64-bit whole number, so those are not rounded here.
    const int digits = value._kind == FormatValue::Kind::Double ? 15 : value._kind == FormatValue::Kind::Float ? 7 : 20;
    return FormatPicture(Exact(value, digits, false), format);
  }
};

std::string FormatNumber(const FormatValue& value, std::string_view format) { return Formatter::Text(value, format); }

namespace {

// Reads the places of a template; answers false where it is wrong.
class Template {
 public:
  Template(std::string_view text, std::span<const FormatValue> values) : _text(text), _values(values) {}

  bool Fill(std::string& result) {
    while (_at < _text.size()) {
      const size_t brace = std::min(_text.find_first_of("{}", _at), _text.size());
      result += _text.substr(_at, brace - _at);
      _at = brace;
      if (_at == _text.size()) break;
      // A doubled brace stands for one. A single closing brace goes on to Place, which refuses it.
      if (_text.substr(_at + 1, 1) == _text.substr(_at, 1)) {
        result += _text[_at];
        _at += 2;
      } else if (!Place(result)) {
        return false;
      }
    }
    return true;
  }

 private:
  char Peek() const { return _at < _text.size() ? _text[_at] : '\0'; }
  void SkipBlanks() {
    while (Peek() == ' ') ++_at;
  }
  bool Number(int& value) {
    const auto result = std::from_chars(_text.data() + _at, _text.data() + _text.size(), value);
    _at = static_cast<size_t>(result.ptr - _text.data());
    return result.ec == std::errc();
  }
  bool Place(std::string& result) {
    if (_text[_at++] != '{') return false;
    int index = 0, width = 0;
    // from_chars also reads a minus sign, so a negative index has to be refused here.
    if (!Number(index) || index < 0 || static_cast<size_t>(index) >= _values.size()) return false;
    SkipBlanks();
    if (Peek() == ',') {
      ++_at;
      SkipBlanks();
      if (!Number(width) || std::abs(width) > kMostWidth) return false;
      SkipBlanks();
    }
    std::string_view format;
    if (Peek() == ':') {
      const size_t begin = ++_at;
      _at = std::min(_text.find_first_of("{}", begin), _text.size());
      format = _text.substr(begin, _at - begin);
    }
    if (Peek() != '}') return false;
    ++_at;

    const std::string value = FormatNumber(_values[static_cast<size_t>(index)], format);
    // Counts characters, not bytes: in UTF-8, each byte after the first of a character has the
    // form 10xxxxxx and is passed over. A positive width puts the blanks in front, a negative one
    // behind, and a longer value is never cut.
    const auto letters = std::count_if(value.begin(), value.end(), [](char c) { return (c & 0xC0) != 0x80; });
    const auto blanks = static_cast<size_t>(std::max<ptrdiff_t>(std::abs(width) - letters, 0));
    if (width > 0) result.append(blanks, ' ');
    result += value;
    if (width < 0) result.append(blanks, ' ');
    return true;
  }

  std::string_view _text;
  std::span<const FormatValue> _values;
  size_t _at = 0;
};

}  // namespace

// Answers either the wholly filled template or the text as it came, never a half-filled one.
// Errors other than FormatError pass through to the caller.
std::string FormatWith(std::string_view text, std::span<const FormatValue> values) {
  try {
    std::string result;
    if (Template(text, values).Fill(result)) return result;
  } catch (const FormatError&) {
  }
  return std::string(text);
}

}  // namespace engine
