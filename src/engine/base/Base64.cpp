/*
 * Converts between bytes and base64 by way of a bit buffer: new bits enter at the low end, and
 * `count` tells how many still wait to be written. Older bits stay above them and are masked or
 * cast away.
 */
#include "engine/base/Base64.h"

#include <cstdint>

namespace engine {

namespace {
constexpr std::string_view kLetters = "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789+/";
}

std::string ToBase64(std::string_view bytes) {
  std::string text;
  text.reserve((bytes.size() + 2) / 3 * 4);
  uint32_t bits = 0;
  int count = 0;
  for (const char byte : bytes) {
    bits = bits << 8 | static_cast<unsigned char>(byte);
    for (count += 8; count >= 6; count -= 6) text += kLetters[bits >> (count - 6) & 63];
  }
  // "f" is 01100110: 011001 gives Z, and the remaining 10 is filled up to 100000, which gives g.
  // Padding makes it "Zg==".
  if (count > 0) text += kLetters[bits << (6 - count) & 63];
  text.resize((text.size() + 3) / 4 * 4, '=');
  return text;
}

std::optional<std::string> FromBase64(std::string_view text) {
  std::string bytes;
  bytes.reserve(text.size() / 4 * 3);
  uint32_t bits = 0;
  int count = 0;
  size_t letters = 0, padding = 0;
  for (const char c : text) {
    if (c == ' ' || c == '\t' || c == '\r' || c == '\n') continue;
    if (c == '=') {
      ++padding;
      continue;
    }
    const size_t value = kLetters.find(c);
    // Nothing but blanks and more padding may follow a "=".
    if (value == std::string_view::npos || padding > 0) return std::nullopt;
    ++letters;
    bits = bits << 6 | static_cast<uint32_t>(value);
    count += 6;
    if (count < 8) continue;
    count -= 8;
    bytes += static_cast<char>(bits >> count);
  }
  if (padding > 2 || (letters + padding) % 4 != 0) return std::nullopt;
  return bytes;
}

}  // namespace engine
