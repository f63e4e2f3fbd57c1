#pragma once

#include <algorithm>
#include <cstddef>
#include <string>
#include <string_view>

namespace engine {

// The character that begins at `at`, which moves behind it. Bytes that aren't UTF-8 read as U+FFFD, one at a time.
char32_t NextCharacter(std::string_view text, size_t& at) noexcept;
// What isn't a character (a surrogate, a number beyond U+10FFFF) is written as U+FFFD.
void AppendCharacter(std::string& to, char32_t character);

// Without the blanks and line ends around it.
constexpr std::string_view Trimmed(std::string_view text) {
  constexpr std::string_view kBlanks = " \t\r\n\v\f";
  text.remove_prefix(std::min(text.find_first_not_of(kBlanks), text.size()));
  return text.substr(0, text.find_last_not_of(kBlanks) + 1);
}

}  // namespace engine
