/*
 * Checks line breaking, alignment, ellipsis, best fit, tags, hit testing and the choice of fonts
 * by laying out real text and reading back lines, quads and sprites. The fixture holds one layout
 * and one style for each test: a test changes the style, and the next call of Lines or Width
 * passes it on. Both helpers replace the text of the shared layout, so what is read from it
 * afterwards belongs to the latest call. Many expected sizes are measured with Width instead of
 * being written down, which keeps them independent of the font.
 */
#include "engine/text/TextLayout.h"

#include <gtest/gtest.h>

#include <fstream>

#include "engine/base/Testing.h"
#include "engine/base/Utf8.h"
#include "engine/content/Content.h"
#include "engine/system/Testing.h"

namespace engine {
namespace {

class TextLayoutTest : public testing::Test {
 protected:
  // The lines of a text in a rectangle at (100, 100).
  std::vector<std::string> Lines(std::string_view text, Vector2 size) {
    // A layout tells only the index and count of the characters in a line. The text is therefore
    // read a second time with the same tag setting, so that both count characters alike and the
    // indices point into the right letters.
    layout.Set(text, style);
    layout.Arrange({100, 100, size.x, size.y});
    RichText rich;
    rich.Read(text, style.richText);
    std::vector<std::string> lines;
    for (const TextLine& line : layout.Lines()) {
      std::string& shown = lines.emplace_back();
      for (int i = 0; i < line.characterCount; ++i) {
        AppendCharacter(shown, rich.characters[static_cast<size_t>(line.firstCharacter + i)]);
      }
    }
    return lines;
  }
  // Measures without a width limit, so the text wraps nowhere. Calls in the arguments of Lines are
  // finished before Lines sets its own text, so they don't disturb it.
  float Width(std::string_view text) {
    layout.Set(text, style);
    return layout.PreferredSize().x;
  }

  TestApp test;
  TextLayout layout;
  TextStyle style;
};

using Texts = std::vector<std::string>;

TEST_F(TextLayoutTest, LinesEndWhereTheLanguageAllows) {
  const float wide = 1000;
  // Blanks at the end of a line don't count for its width: the two blanks behind "two" stay on the
  // first line, though only one unit is left there.
  EXPECT_EQ(Lines("one two  three", {Width("one two") + 1, wide}), (Texts{"one two  ", "three"}));
  // A line end belongs to the line that it closes, and one at the very end of the text opens a
  // last line without characters.
  EXPECT_EQ(Lines("one\n\ntwo\n", {wide, wide}), (Texts{"one\n", "\n", "two\n", ""}));
  // A full stop doesn't begin a line, and a word that is too long is broken.
  EXPECT_EQ(Lines("今日は。良い", {Width("今日は") + 1, wide}), (Texts{"今日", "は。良", "い"}));
  EXPECT_EQ(Lines("a wwwww", {Width("www") + 1, wide}), (Texts{"a ", "www", "ww"}));
  // Even without any room a line takes one character; otherwise breaking would not get ahead.
  EXPECT_EQ(Lines("ab", {0, 0}), (Texts{"a", "b"}));
  EXPECT_TRUE(layout.IsOverflowing());
  style.wrapping = false;
  EXPECT_EQ(Lines("one two", {1, 1}), (Texts{"one two"}));
}

TEST_F(TextLayoutTest, PreferredSizeIsEnough) {
  for (const char* text : {"Two words", "<size=150%>Поезд</size> идёт", "日本 <sprite=coin> 5"}) {
    layout.Set(text, style);
    const Vector2 size = layout.PreferredSize();
    layout.Arrange({0, 0, size.x, size.y});
    EXPECT_EQ(layout.Lines().size(), 1u) << text;
    EXPECT_FALSE(layout.IsOverflowing()) << text;
    // The height still suits one line only, so a text that has to wrap in the smaller width no
    // longer fits.
    layout.Arrange({0, 0, size.x * 0.99f, size.y});
    EXPECT_TRUE(layout.IsOverflowing()) << text;
  }
  layout.Set("", style);
  EXPECT_EQ(layout.PreferredSize(), Vector2{});
}

TEST_F(TextLayoutTest, BlanksKeepTheirWidthBeforeEveryLetter) {
  style.font = New<Font>("", (Content::ProjectFolder() / "ui/Fredoka.ttf").string());
  // The width of the blank is what remains when both letters are taken away from the whole. If the
  // blank were moved closer to certain letters, the result would differ from that before "H".
  const auto blankBefore = [&](const std::string& letter) { return Width("H " + letter) - Width("H") - Width(letter); };
  for (const char* letter : {"V", "A", "7"}) EXPECT_NEAR(blankBefore(letter), blankBefore("H"), 1e-3f) << letter;
}

TEST_F(TextLayoutTest, AlignsAndSpacesLines) {
  // Ascent and descent are parts of the font size and both count as positive, so their sum times
  // the size is the height of a line.
  const float height = style.size * (Font::Default()->Ascent() + Font::Default()->Descent());
  style.horizontal = HorizontalAlignment::Right;
  style.vertical = VerticalAlignment::Bottom;
  Lines("wide\ni", {300, 400});
  // The rectangle begins at x = 100 and is 300 wide, so its right edge is at 400.
  EXPECT_FLOAT_EQ(layout.Lines()[0].area.MaxX(), 400);
  EXPECT_FLOAT_EQ(layout.Lines()[1].area.MaxX(), 400);
  // The y axis points up: the last line stands on the lower edge at 100, and the line before it
  // lies one height above.
  EXPECT_FLOAT_EQ(layout.Lines()[1].area.y, 100);
  EXPECT_NEAR(layout.Lines()[0].area.y, 100 + height, 0.01f);
  style.horizontal = HorizontalAlignment::Center;
  style.vertical = VerticalAlignment::Middle;
  style.lineSpacing = 2;
  Lines("wide\ni", {300, 400});
  EXPECT_FLOAT_EQ(layout.Lines()[1].area.Center().x, 250);
  EXPECT_NEAR(layout.Lines()[0].area.y - layout.Lines()[1].area.y, height * 2, 0.01f);
  // The middle of the rectangle is at 100 + 400 / 2 = 300, and it must also be the middle between
  // the top of the first line and the bottom of the last.
  EXPECT_NEAR((layout.Lines()[0].area.MaxY() + layout.Lines()[1].area.y) / 2, 300, 0.01f);
}

TEST_F(TextLayoutTest, EllipsisReplacesWhatHasNoRoom) {
  style.overflow = TextOverflow::Ellipsis;
  const float height = style.size * 1.5f, width = Width("one two...");
  Lines("one two three four", {width, height});
  ASSERT_EQ(layout.Lines().size(), 1u);
  EXPECT_LE(layout.Lines()[0].area.width, width);
  // The blank between the words has no quad, and the three dots together are one.
  EXPECT_EQ(layout.Quads().size(), 7u);  // six letters and the dots
  style.wrapping = false;
  Lines("one two three four", {width, height});
  EXPECT_EQ(layout.Quads().size(), 7u);
  Lines("one", {1, height});
  EXPECT_EQ(layout.Quads().size(), 1u);
  Lines("one", {width, height});
  EXPECT_EQ(layout.Quads().size(), 3u);
  // Both texts must get through a negative size; the count below belongs to the second one, which
  // was set last.
  for (const char* text : {"", "one\n"}) Lines(text, {-50, -50});  // a rectangle smaller than nothing
  EXPECT_EQ(layout.Quads().size(), 1u);
}

TEST_F(TextLayoutTest, BestFitTakesTheLargestSizeThatFits) {
  style.bestFit = true;
  style.minimumSize = 10;
  style.maximumSize = 60;
  Lines("some words to fit", {200, 80});
  const float size = layout.FontSize();
  EXPECT_FALSE(layout.IsOverflowing());
  EXPECT_GT(layout.Lines().size(), 1u);
  style.bestFit = false;
  // Half a unit more must already be too much, so the search may miss the largest fitting size by
  // less than that.
  style.size = size + 0.5f;
  Lines("some words to fit", {200, 80});
  EXPECT_TRUE(layout.IsOverflowing());
  style.bestFit = true;
  Lines("i", {200, 200});
  EXPECT_EQ(layout.FontSize(), 60);
  // No allowed size brings this word into a width of 10 in one piece, so the minimum is taken.
  Lines("unbreakable", {10, 200});
  EXPECT_EQ(layout.FontSize(), 10);
}

TEST_F(TextLayoutTest, QuadsHaveTheLooksOfTheirTags) {
  style.color = {1, 1, 1, 0.5f};
  // The picture counts as a character, so a, b, c, coin and d are visible. The letters e and f get
  // no quads but remain in CharacterCount, which is 7.
  style.maximumVisibleCharacters = 5;
  Lines("a<color=#FF0000><size=72>b</size></color><i>c</i><sprite=coin><u>d</u>ef", {500, 100});
  const auto quads = layout.Quads();
  ASSERT_EQ(quads.size(), 5u);  // a, b, c, d and the line below it
  EXPECT_EQ(quads[0].color, style.color);
  EXPECT_EQ(quads[1].color, (Color{1, 0, 0, 0.5f}));
  EXPECT_EQ(quads[1].fontSize, 72);
  // Corner 0 is bottom-left and corner 1 top-left: equal x means an upright letter, and a larger x
  // at the top means one that leans to the right.
  EXPECT_EQ(quads[1].corners[0].x, quads[1].corners[1].x);
  EXPECT_LT(quads[2].corners[0].x, quads[2].corners[1].x);
  EXPECT_LT(quads[4].corners[1].y, quads[3].corners[1].y);
  ASSERT_EQ(layout.Sprites().size(), 1u);
  EXPECT_EQ(layout.Sprites()[0].name, "coin");
  EXPECT_EQ(layout.Sprites()[0].character, 3);
  EXPECT_EQ(layout.CharacterCount(), 7);
}

TEST_F(TextLayoutTest, FindsLinksAndCharactersUnderAPoint) {
  // The width holds "see these" but not "rules" as well, so the link is spread over two lines and
  // must be found on both.
  Lines("see <link=\"rules\">these rules</link> now", {Width("see these") + 20, 200});
  const auto lines = layout.Lines();
  ASSERT_EQ(lines.size(), 2u);
  const auto link = [&](float x, const TextLine& line) {
    const std::string* id = layout.LinkAt({x, line.area.Center().y});
    return id != nullptr ? *id : "none";
  };
  EXPECT_EQ(link(lines[0].area.x + 5, lines[0]), "none");
  EXPECT_EQ(link(lines[0].area.MaxX() - 5, lines[0]), "rules");
  EXPECT_EQ(link(lines[1].area.x + 5, lines[1]), "rules");
  EXPECT_EQ(link(lines[1].area.MaxX() - 5, lines[1]), "none");

  // The last index is one past the final character and stands for the caret behind it. Each caret
  // must lead back to its own index, also where a line begins.
  for (int i = 0; i <= layout.CharacterCount(); ++i) {
    const Rect caret = layout.CaretAt(i);
    EXPECT_EQ(layout.CharacterAt(caret.Center()), i);
  }
  // Points outside the text go to its ends: far above gives the first character, far to the right
  // and below gives the end.
  EXPECT_EQ(layout.CharacterAt({0, 1000}), 0);
  EXPECT_EQ(layout.CharacterAt({1000, 0}), layout.CharacterCount());
}

TEST_F(TextLayoutTest, LettersThatNoFontHasAndWrongBytesAreBorne) {
  // A byte that UTF-8 doesn't allow, a private-use character, a joiner without width, a combining
  // accent, a huge size and tags that stay open.
  Lines("\xFF \U0010FFFD \u200D e\u0301 <size=9999><b>", {100, 100});
  EXPECT_FALSE(layout.Quads().empty());
}

TEST_F(TextLayoutTest, FontFilesOfContentAskTheirOwnLettersFirst) {
  const TestFolder folder;
  std::filesystem::copy_file("/usr/share/fonts/truetype/noto/NotoSansSymbols2-Regular.ttf", folder / "Signs.ttf",
                             std::filesystem::copy_options::overwrite_existing);
  // Loading this still gives a font object; it takes its letters from the default font and logs a
  // warning.
  std::ofstream(folder / "Broken.ttf") << "no font";
  std::ofstream(folder / "Japanese.asset.json") << R"({"type": "engine.Font", "language": "ja", "letters": "Signs"})";
  Content::Current().Mount(folder);
  const auto signs = Content::Current().Load<Font>("Signs"), broken = Content::Current().Load<Font>("Broken");
  const auto japanese = Content::Current().Load<Font>("Japanese");
  ASSERT_TRUE(signs && broken && japanese);
  EXPECT_NE(&signs->FaceOf(U'★', false), &Font::Default()->FaceOf(U'★', false));
  EXPECT_EQ(&signs->FaceOf(U'字', true), &Font::Default()->FaceOf(U'字', true));
  EXPECT_EQ(&signs->FaceOf(U'字', false), &Font::Default()->FaceOf(U'字', false));
  const auto bold = New<Font>("", (Content::ProjectFolder() / "ui/Fredoka.ttf").string());
  EXPECT_EQ(&bold->FaceOf(U'字', false), &Font::Default()->FaceOf(U'字', true)) << "as bold as the letters beside it";
  EXPECT_EQ(&broken->FaceOf(U'a', false), &Font::Default()->FaceOf(U'a', false));
  EXPECT_TRUE(test.Logged("Broken.ttf", LogKind::Warning));
  // The language chooses a different face for this character than the default font does, while the
  // star comes from the font named in "letters".
  EXPECT_NE(&japanese->FaceOf(U'字', false), &Font::Default()->FaceOf(U'字', false));
  EXPECT_EQ(&japanese->FaceOf(U'★', false), &signs->FaceOf(U'★', false));
}

}  // namespace
}  // namespace engine
