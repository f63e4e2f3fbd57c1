#pragma once

#include <concepts>
#include <string>
#include <string_view>
#include <vector>

// Whole numbers beyond every built-in type, as decimal text.
namespace vantor {

// 1234567 as "1.23M": thousands are K, M, B, T, aa, ab and so on up to bz. Halves are rounded to the even digit.
std::string ShortString(std::string_view number, int significantDigits = 3);
std::string ShortString(std::integral auto number, int significantDigits = 3) {
  return ShortString(std::to_string(number), significantDigits);
}

// The nearest whole number of a text with a fraction after "." or ",". Throws FormatError.
std::string ParseBigInt(std::string_view text);
std::vector<std::string> ParseBigInt(const std::vector<std::string>& texts);

}  // namespace vantor
