#pragma once

#include <cmath>
#include <limits>
#include <vector>

#include "engine/base/Error.h"
#include "engine/base/NumberText.h"
#include "engine/base/Utf8.h"

namespace vantor {

std::string Joined(const std::vector<std::string>& texts, std::string_view separator);

// --- letter case, which only Latin letters have here, whatever the machine's language ---

constexpr char LowerCased(char letter) {
  return letter >= 'A' && letter <= 'Z' ? static_cast<char>(letter - 'A' + 'a') : letter;
}
std::string LowerCased(std::string text);
bool EqualsIgnoringCase(std::string_view a, std::string_view b);

// --- numbers from texts that people typed; blanks around them don't count ---

using engine::Trimmed;
bool IsWholeNumber(std::string_view text);  // a sign or none, and any number of digits
bool HasDigits(std::string_view text);

template <class T>
std::optional<T> ParseExactly(std::string_view text) {
  if constexpr (std::is_same_v<T, float>) return engine::ParseFloat(Trimmed(text));
  if constexpr (std::is_same_v<T, double>) return engine::ParseDouble(Trimmed(text));
  if constexpr (std::is_integral_v<T>) return engine::ParseInteger<T>(Trimmed(text));
}

// A number beyond the type's range gives the end of the range on its side. None for what is no number.
template <class T>
std::optional<T> TryParse(std::string_view text) {
  const std::optional<T> value = ParseExactly<T>(text);
  if constexpr (std::is_integral_v<T>) {
    if (value || !IsWholeNumber(Trimmed(text))) return value;
  } else {
    if (!value || std::isfinite(*value) || !HasDigits(text)) return value;
  }
  return Trimmed(text).starts_with('-') ? std::numeric_limits<T>::lowest() : std::numeric_limits<T>::max();
}

// Throws FormatError for what isn't a value of the type.
template <class T>
T Parse(std::string_view text) {
  if (const auto value = ParseExactly<T>(text)) return *value;
  throw engine::FormatError("'" + std::string(text) + "' is not a valid value.");
}

}  // namespace vantor
