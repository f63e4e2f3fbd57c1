/*
 * Joins texts, recognises decimal digits and compares letters, byte by byte and without asking the
 * locale.
 */
#include "core/values/StringExtensions.h"

#include <algorithm>

namespace vantor {

constexpr std::string_view kDigits = "0123456789";

std::string Joined(const std::vector<std::string>& texts, std::string_view separator) {
  std::string joined;
  for (const std::string& text : texts) {
    // Compares addresses, not contents, so an empty or repeated text still gets its separator:
    // "a", "", "a" with "," gives "a,,a".
    if (&text != &texts.front()) joined += separator;
    joined += text;
  }
  return joined;
}

bool IsWholeNumber(std::string_view text) {
  // Takes off one sign at most, so "-5" passes while "-", "" and "+-5" don't.
  if (text.starts_with('-') || text.starts_with('+')) text.remove_prefix(1);
  return !text.empty() && text.find_first_not_of(kDigits) == std::string_view::npos;
}

// TryParse clamps a non-finite result only when this holds, so a word without digits doesn't
// become the largest number.
bool HasDigits(std::string_view text) { return text.find_first_of(kDigits) != std::string_view::npos; }

std::string LowerCased(std::string text) {
  for (char& letter : text) letter = LowerCased(letter);
  return text;
}

bool EqualsIgnoringCase(std::string_view a, std::string_view b) {
  return std::ranges::equal(a, b, [](char x, char y) { return LowerCased(x) == LowerCased(y); });
}

}  // namespace vantor
