/*
 * Writes a countdown into a shared array of characters, then turns it into a shared string behind
 * the prefix. Both public functions return that same string, so the next call of either overwrites
 * what the last one returned.
 */
#include "framework/time/TextMeshProExtensions.h"

#include <vector>

#include "engine/base/App.h"
#include "engine/base/Utf8.h"

namespace vantor {

namespace {

// Its memory serves every call.
struct Buffer {
  std::vector<char32_t> characters;
  std::string text;

  std::span<char32_t> Room(size_t length) {
    // Only grows, so the array can be longer than asked for and still hold the end of an earlier
    // text.
    if (characters.size() < length) characters.resize(length);
    return characters;
  }
  const std::string& TextBehind(std::string_view prefix) {
    text = prefix;
    // Stops at the 0 that ends the text, or at the array's end when the text fills it and there is
    // no 0.
    for (size_t i = 0; i < characters.size() && characters[i] != 0; ++i) engine::AppendCharacter(text, characters[i]);
    return text;
  }
};
Buffer& Shared() { return engine::App::Current().Static<Buffer>(); }

}  // namespace

const std::string& FormattedTimeShort(int timeSeconds, std::string_view timePrefix, std::string_view separationToken,
                                      bool zeroLeftPadding) {
  const size_t length = GetFormatTimeShortCharArrayLength(separationToken);
  FormatTimeShortNonAlloc(timeSeconds, Shared().Room(length), separationToken, zeroLeftPadding);
  return Shared().TextBehind(timePrefix);
}

const std::string& FormattedTime(int timeSeconds, std::string_view timePrefix, const TimeTokens& tokens,
                                 bool zeroLeftPadding) {
  const size_t length = GetFormatTimeCharArrayLength(tokens);
  FormatTimeNonAlloc(timeSeconds, Shared().Room(length), tokens, zeroLeftPadding);
  return Shared().TextBehind(timePrefix);
}

}  // namespace vantor
