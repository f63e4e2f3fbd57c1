#pragma once

#include <limits>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/Math.h"
#include "engine/base/Shared.h"
#include "engine/text/Font.h"
#include "engine/text/RichText.h"
#include "engine/types/Enum.h"

namespace engine {

ENGINE_ENUM(HorizontalAlignment, Left, Center, Right);
ENGINE_ENUM(VerticalAlignment, Top, Middle, Bottom);
ENGINE_ENUM(TextOverflow, Overflow, Ellipsis);

struct TextStyle {
  static void Describe(TypeBuilder& type);

  Ptr<Font> font;  // the default one when absent
  float size = 36;
  Color color = kWhite;  // color tags replace it, but for its alpha, which fades them too
  bool richText = true;  // reads tags
  const TextSprites* sprites =
      nullptr;  // not in data; must live as long as the text; without it every picture is a square

  HorizontalAlignment horizontal = HorizontalAlignment::Left;
  VerticalAlignment vertical = VerticalAlignment::Top;
  float lineSpacing = 1;  // times the font's own
  bool wrapping = true;
  TextOverflow overflow = TextOverflow::Overflow;

  // The largest size between these two with which the text fits, instead of `size`.
  bool bestFit = false;
  float minimumSize = 18, maximumSize = 72;

  int maximumVisibleCharacters = std::numeric_limits<int>::max();  // the others keep their room
};

// A piece of text to draw, four corners in the order bottom-left, top-left, top-right, bottom-right.
struct TextQuad {
  Vector2 corners[4];
  Rect texture;  // its part of the page in the glyph atlas
  Color color;
  float fontSize;
  int page;
  int character;  // whose it is

  constexpr Vector2 TextureAt(int corner) const {
    return {corner < 2 ? texture.x : texture.MaxX(), corner == 1 || corner == 2 ? texture.MaxY() : texture.y};
  }
};

struct TextSprite {
  std::string_view name;  // valid until the text is set again
  Rect area;
  Color color;
  int character;
};

struct TextLine {
  Rect area;
  int firstCharacter;
  int characterCount;
};

// A text in its place. Set it, ask how much room it wants, arrange it in a rectangle, and read what is to be drawn, in
// the coordinates of that rectangle:
//
//   TextLayout layout;
//   layout.Set("<b>Train</b> 7", style);
//   const Vector2 size = layout.PreferredSize(300);
//   layout.Arrange({0, 0, 300, size.y});
//   for (const TextQuad& quad : layout.Quads()) ...
//
// Keep the object with its label: setting the same text again costs nothing, and a new text takes over its memory.
class TextLayout {
 public:
  void Set(std::string_view text, const TextStyle& style);
  const TextStyle& Style() const noexcept { return _style; }

  // The room that the text takes when lines may be this long; with best fit, at the maximum size.
  Vector2 PreferredSize(float width = std::numeric_limits<float>::infinity());
  void Arrange(const Rect& area);

  std::span<const TextQuad> Quads() const noexcept { return _quads; }
  std::span<const TextSprite> Sprites() const noexcept { return _sprites; }
  std::span<const TextLine> Lines() const noexcept { return _lines; }
  float FontSize() const noexcept { return _fontSize; }  // as arranged
  // Whether the text needed more room than it had.
  bool IsOverflowing() const noexcept { return _overflowing; }
  // Without tags; a picture counts as one.
  int CharacterCount() const noexcept { return static_cast<int>(_rich.characters.size()); }

  // The id of the link under a point, or none.
  const std::string* LinkAt(Vector2 point) const noexcept;
  // For text fields: a rectangle without width before the character, or behind the last one; and back from a point.
  Rect CaretAt(int character) const;
  int CharacterAt(Vector2 point) const;

 private:
  // What stands on a line: a glyph, a picture or the end of a line.
  struct Glyph {
    enum class Kind : uint8_t { Letter, Blank, Sprite, LineEnd };
    enum class Break : uint8_t { Never, InNeed, Allowed };
    Kind kind = Kind::Letter;
    Break after = Break::Never;  // where a line may end; never between glyphs of one letter
    uint32_t id = 0;             // in its face, or of the sprite
    FontFace* face = nullptr;
    int character = 0;
    uint32_t span = 0;
    float advance = 0;  // this and the offset in parts of the font size
    Vector2 offset;
  };
  struct Line {
    size_t begin, end;
    float width;  // without blanks at the end
    float ascent, descent;
    bool ellipsis = false;
    float x = 0, baseline = 0;
  };
  struct LinkArea {
    Rect area;
    int link;
  };
  struct Block {
    std::vector<Line> lines;
    Vector2 size;
    bool brokenWord = false;
  };
  class Painter;

  void Shape();
  void ShapeRun(size_t begin, size_t end, FontFace& face, uint32_t script);
  float SizeOf(const Glyph& glyph, float fontSize) const;
  float AdvanceOf(const Glyph& glyph, float fontSize) const;
  void BreakLines(Block& block, float fontSize, float width) const;
  void AddLine(Block& block, size_t begin, size_t end, float width, float fontSize) const;
  bool Fits(const Block& block, Vector2 room) const;
  float BestSize(Vector2 room);
  void Shorten(Vector2 room);
  void Paint(const Rect& area);

  std::string _text;
  TextStyle _style;
  bool _shaped = false;
  RichText _rich;
  std::vector<Glyph> _glyphs;

  float _fontSize = 0;
  bool _overflowing = false;
  Block _block, _measured;
  std::vector<TextQuad> _quads;
  std::vector<TextSprite> _sprites;
  std::vector<TextLine> _lines;
  std::vector<LinkArea> _links;
};

}  // namespace engine
