#pragma once

#include <cstddef>
#include <string>
#include <string_view>

namespace engine {

// The character that begins at `at`, which moves behind it. Bytes that aren't UTF-8 read as U+FFFD, one at a time.
char32_t NextCharacter(std::string_view text, size_t& at) noexcept;
// What isn't a character (a surrogate, a number beyond U+10FFFF) is written as U+FFFD.
void AppendCharacter(std::string& to, char32_t character);

}  // namespace engine
