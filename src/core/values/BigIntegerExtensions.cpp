/*
 * Shortens and parses whole numbers of any length by working on their decimal digits as text, so
 * nothing can overflow. Both directions cut the digits at some point and leave the rounding to
 * Increment, which may add a digit that the caller has to allow for.
 */
#include "core/values/BigIntegerExtensions.h"

#include <algorithm>

#include "core/values/StringExtensions.h"

namespace vantor {

namespace {

// `group` counts the thousands: 1 is K, 4 is T, 5 is aa, 6 is ab and 31 is ba. From 56 on it stays
// at bz.
std::string Suffix(size_t group) {
  constexpr std::string_view kFirst = "KMBT";
  if (group == 0) return {};
  if (group <= kFirst.size()) return {kFirst[group - 1]};
  const size_t letters = std::min<size_t>(group - kFirst.size() - 1, 2 * 26 - 1);
  return {static_cast<char>('a' + letters / 26), static_cast<char>('a' + letters % 26)};
}

// Adds one to decimal digits. They are one more when it carries all the way.
void Increment(std::string& digits) {
  size_t at = digits.size();
  while (at > 0 && digits[at - 1] == '9') digits[--at] = '0';
  // At 0 there were only nines, now zeros, and a 1 goes in front: 999 becomes 1000.
  if (at > 0) {
    ++digits[at - 1];
  } else {
    digits.insert(digits.begin(), '1');
  }
}

}  // namespace

std::string ShortString(std::string_view number, int significantDigits) {
  // Negative numbers and those of up to three digits come back unchanged.
  if (number.starts_with('-') || number.size() <= 3) return std::string(number);
  size_t group = (number.size() - 1) / 3;
  size_t whole = number.size() - 3 * group;  // digits before the point
  // The digits before the point are kept even when fewer are asked for. 1234567 has group 2 and
  // whole 1, keeps "123" and ends as 1.23M.
  const size_t kept = std::min(number.size(), std::max<size_t>(whole, static_cast<size_t>(significantDigits)));
  std::string digits(number.substr(0, kept));
  const std::string_view rest = number.substr(kept);
  // As long as the rest, so comparing the texts compares the numbers. On a tie the last kept digit
  // decides: 1225 gives 1.22K and 1235 gives 1.24K.
  const std::string half = "5" + std::string(std::max<size_t>(rest.size(), 1) - 1, '0');
  if (!rest.empty() && (rest > half || (rest == half && (digits.back() - '0') % 2 == 1))) {
    Increment(digits);
    // Grows by one only if all the kept digits were nines: 9999 becomes 10K, and 999950 goes on to
    // the next group as 1M.
    whole += digits.size() - kept;
    if (whole == 4) {  // 999.9 became 1000
      ++group;
      whole = 1;
    }
  }
  std::string fraction = digits.substr(whole);
  // With zeros alone, npos + 1 is 0 and the whole fraction goes, along with the point.
  fraction.erase(fraction.find_last_not_of('0') + 1);
  return digits.substr(0, whole) + (fraction.empty() ? "" : ".") + fraction + Suffix(group);
}

std::string ParseBigInt(std::string_view text) {
  const size_t point = std::min(text.find_first_of(".,"), text.size());
  std::string_view number = Trimmed(text.substr(0, point));
  if (!IsWholeNumber(number)) {
    throw engine::FormatError("Failed to parse BigInt : " + std::string(text.substr(0, point)));
  }
  const bool negative = number.starts_with('-');
  // Drops the sign and leading zeros, but keeps the last digit so that "000" is still "0".
  std::string digits(number.substr(std::min(number.find_first_not_of("+-0"), number.size() - 1)));
  // The first digit after the point decides, whatever the sign: "2.5" gives 3 and "-2.5" gives -3.
  if (point + 1 < text.size() && text[point + 1] >= '5' && text[point + 1] <= '9') Increment(digits);
  return (negative && digits != "0" ? "-" : "") + digits;
}

std::vector<std::string> ParseBigInt(const std::vector<std::string>& texts) {
  std::vector<std::string> numbers;
  for (const std::string& text : texts) numbers.push_back(ParseBigInt(text));
  return numbers;
}

}  // namespace vantor
