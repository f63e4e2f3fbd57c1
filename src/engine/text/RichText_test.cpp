/*
 * Checks how tags are read: which spans they open and close, what is left as text, and how values
 * are converted. Described turns spans into short strings, so that a case is one line to compare.
 */
#include "engine/text/RichText.h"

#include <gtest/gtest.h>

namespace engine {
namespace {

// Each character's span as letters: b, i, u, s for a size, c for a colour, l for a link; and the characters in front.
std::string Described(std::string_view text) {
  RichText rich;
  rich.Read(text, true);
  std::string result;
  for (size_t i = 0; i < rich.characters.size(); ++i) {
    const RichText::Span& span = rich.spans[rich.spanOf[i]];
    // Pictures show as '*'; the cast to char is enough since the cases are plain ASCII.
    result += span.sprite >= 0 ? '*' : static_cast<char>(rich.characters[i]);
    for (const auto& [on, letter] : {std::pair(span.bold, 'b'),
                                     {span.italic, 'i'},
                                     {span.underline, 'u'},
                                     {span.size > 0 || span.sizeFactor != 1, 's'},
                                     {span.hasColor, 'c'},
                                     {span.link >= 0, 'l'}}) {
      if (on) result += letter;
    }
    result += ' ';
  }
  return result;
}

TEST(RichTextTest, TagsHoldUntilTheyAreClosed) {
  // The first case closes <b> before the inner <i>, so w keeps only i. In the last one </b> closes
  // nothing, yet leaves no text behind.
  const std::pair<const char*, const char*> cases[] = {
      {"x<b>y<i>z</b>w</i>v", "x yb zbi wi v "},
      {"<b><b>x</b>y</b>z", "xb yb z "},
      {"<color=red>x<color=#00FF0080>y</color>z", "xc yc zc "},
      {"<size=20>x</size><size=150%>y</size>z", "xs ys z "},
      {"<link=\"a b>c\">x</link>y", "xl y "},
      {"<u><sprite=coin>x<sprite name=\"coin\" tint=\"1\"/></u></b>", "*u xu *u "},
  };
  for (const auto& [text, spans] : cases) EXPECT_EQ(Described(text), spans) << text;
}

TEST(RichTextTest, WhatIsNoTagIsText) {
  // Each of these has to come back letter for letter. Names are matched in small letters only, so
  // <B> is text as well.
  for (const char* text :
       {"a < b > c", "<", "<>", "<b", "<blink>x", "</ b>", "<color>", "<color=reddish>", "<color=#12345>", "<size=big>",
        "<size=-5>", "<size=NaN>", "<link>", "<sprite>", "</sprite>", "<b=\"", "<B>"}) {
    EXPECT_EQ(PlainText(text), text);
  }
  RichText rich;
  rich.Read("<b>x</b>", false);
  EXPECT_EQ(rich.characters, U"<b>x</b>");
}

TEST(RichTextTest, ReadsValues) {
  // Knows one picture, so that the tag for gem has to stay text.
  struct Coins : TextSprites {
    float AspectOf(std::string_view name) const override { return name == "coin" ? 2 : 0; }
  } coins;
  RichText rich;
  rich.Read("<color=#FF800040><link=\"page/1\"><sprite=\"coin\" tint=\"1\"><sprite=gem>", true, &coins);
  EXPECT_EQ(rich.characters, std::u32string(1, RichText::kSpriteCharacter) + U"<sprite=gem>");
  const RichText::Span& span = rich.spans[0];
  // 80 and 40 are hexadecimal, so 128 and 64 of 255.
  EXPECT_EQ(span.color, (Color{1, 128 / 255.0f, 0, 64 / 255.0f}));
  EXPECT_EQ(rich.links[0], "page/1");
  EXPECT_EQ(rich.sprites[0].name, "coin");
  EXPECT_EQ(rich.sprites[0].aspect, 2);
  EXPECT_TRUE(span.tinted);
}

}  // namespace
}  // namespace engine
