/*
 * Checks that characters written as UTF-8 read back unchanged, and that wrong bytes each become
 * one U+FFFD without swallowing the sound bytes around them.
 */
#include "engine/base/Utf8.h"

#include <gtest/gtest.h>

namespace engine {
namespace {

std::u32string Characters(std::string_view text) {
  std::u32string result;
  // NextCharacter moves `at` itself; the loop ends because a call takes at least one byte.
  for (size_t at = 0; at < text.size();) result += NextCharacter(text, at);
  return result;
}

TEST(Utf8Test, ReadsBackWhatItWrites) {
  const std::u32string characters = U"aß字🚂";
  std::string text;
  for (const char32_t c : characters) AppendCharacter(text, c);
  EXPECT_EQ(text, "aß字🚂");
  EXPECT_EQ(Characters(text), characters);
  // The assignment empties the text first, so only the three bytes of U+FFFD are left.
  AppendCharacter(text = "", 0xD800);
  EXPECT_EQ(text, "\xEF\xBF\xBD");
}

TEST(Utf8Test, WrongBytesCostNoOthers) {
  const std::pair<std::string_view, std::u32string_view> cases[] = {
      {"\xC3(", U"\uFFFD("},                    // an end is missing
      {"a\xE5\xAD", U"a\uFFFD\uFFFD"},          // cut off
      {"\xC0\xAF", U"\uFFFD\uFFFD"},            // longer than need be
      {"\xED\xA0\x80", U"\uFFFD\uFFFD\uFFFD"},  // a surrogate
      {"\xFFz", U"\uFFFDz"},
  };
  for (const auto& [text, characters] : cases) EXPECT_EQ(Characters(text), characters);
}

}  // namespace
}  // namespace engine
