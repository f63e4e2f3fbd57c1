/*
 * Reads and writes UTF-8 one code point at a time, with 0xFFFD in place of what can't be decoded
 * or encoded.
 */
#include "engine/base/Utf8.h"

#include <bit>

namespace engine {

// `at` must lie inside the text. A malformed sequence moves it by a single byte, so the next call
// starts at the byte after the bad one.
char32_t NextCharacter(std::string_view text, size_t& at) noexcept {
  const auto first = static_cast<unsigned char>(text[at++]);
  if (first < 0x80) return first;
  const int count = std::countl_one(first);
  static constexpr char32_t kLeast[] = {0, 0, 0x80, 0x800, 0x10000};
  if (count < 2 || count > 4 || text.size() - at < static_cast<size_t>(count - 1)) return 0xFFFD;
  char32_t code = first & (0x7F >> count);
  for (int i = 0; i < count - 1; ++i) {
    const auto next = static_cast<unsigned char>(text[at + static_cast<size_t>(i)]);
    if ((next & 0xC0) != 0x80) return 0xFFFD;
    code = code << 6 | (next & 0x3F);
  }
  // Overlong forms fail here: C0 80 decodes to 0, below the 0x80 that two bytes must reach.
  if (code < kLeast[count] || code > 0x10FFFF || (code >= 0xD800 && code < 0xE000)) return 0xFFFD;
  at += static_cast<size_t>(count - 1);
  return code;
}

void AppendCharacter(std::string& to, char32_t code) {
  if (code > 0x10FFFF || (code >= 0xD800 && code < 0xE000)) code = 0xFFFD;
  const auto last = [code](int shift) { return static_cast<char>(0x80 | (code >> shift & 0x3F)); };
  if (code < 0x80) {
    to += static_cast<char>(code);
  } else if (code < 0x800) {
    to += {static_cast<char>(0xC0 | code >> 6), last(0)};
  } else if (code < 0x10000) {
    to += {static_cast<char>(0xE0 | code >> 12), last(6), last(0)};
  } else {
    to += {static_cast<char>(0xF0 | code >> 18), last(12), last(6), last(0)};
  }
}

}  // namespace engine
