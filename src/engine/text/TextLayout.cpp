/*
 * Lays out a text in stages. Set reads the tags and shapes the characters into glyphs whose
 * advances are parts of the font size, so they serve every size. Arrange picks the size, breaks
 * the glyphs into lines, shortens them if the style wants that, and has Painter turn them into
 * quads, pictures and link areas. LinkAt, CaretAt and CharacterAt answer from the last Arrange, so
 * the order is Set, Arrange, then questions. PreferredSize needs only Set, because it breaks lines
 * into a block of its own.
 */
#include "engine/text/TextLayout.h"

#include <harfbuzz/hb.h>
#include <linebreak.h>

#include <algorithm>
#include <cmath>

#include "engine/base/App.h"
#include "engine/text/FontFace.h"
#include "engine/text/GlyphAtlas.h"
#include "engine/types/Describe.h"

namespace engine {

namespace {

constexpr float kSlant = 0.2f;         // of italic letters
constexpr float kUnderline = -0.13f;   // middle of the line below the text, in parts of the font size
constexpr float kSpriteHeight = 1.1f;  // in parts of the font size, around the middle of capital letters
constexpr float kSpriteMiddle = 0.36f;
constexpr float kTabWidth = 2;
constexpr char32_t kEllipsis = U'…';

// What shaping needs again and again.
struct Shaper {
  Shaper() { init_linebreak(); }
  ~Shaper() { hb_buffer_destroy(buffer); }

  hb_buffer_t* buffer = hb_buffer_create();
  std::vector<char> breaks;
};

bool IsLineEnd(char32_t c) { return c == '\n' || c == '\v' || c == 0x2028 || c == 0x2029; }
bool IsBlank(char32_t c) { return c == ' ' || c == '\t' || c == 0x3000; }

// Marks and invisible signs go with the letter before them.
bool BelongsToLetterBefore(hb_unicode_funcs_t* unicode, char32_t c) {
  if (c < 0x300) return false;
  switch (hb_unicode_general_category(unicode, c)) {
    case HB_UNICODE_GENERAL_CATEGORY_NON_SPACING_MARK:
    case HB_UNICODE_GENERAL_CATEGORY_ENCLOSING_MARK:
    case HB_UNICODE_GENERAL_CATEGORY_SPACING_MARK:
    case HB_UNICODE_GENERAL_CATEGORY_FORMAT:
      return true;
    default:
      return false;
  }
}

}  // namespace

void TextStyle::Describe(TypeBuilder& type) {
  type.Class<TextStyle>()
      .Field("font", &TextStyle::font)
      .Field("size", &TextStyle::size)
      .Field("color", &TextStyle::color)
      .Field("richText", &TextStyle::richText)
      .Field("horizontal", &TextStyle::horizontal)
      .Field("vertical", &TextStyle::vertical)
      .Field("lineSpacing", &TextStyle::lineSpacing)
      .Field("wrapping", &TextStyle::wrapping)
      .Field("overflow", &TextStyle::overflow)
      .Field("bestFit", &TextStyle::bestFit)
      .Field("minimumSize", &TextStyle::minimumSize)
      .Field("maximumSize", &TextStyle::maximumSize)
      .Field("maximumVisibleCharacters", &TextStyle::maximumVisibleCharacters);
}

void TextLayout::Set(std::string_view text, const TextStyle& style) {
  Ptr<Font> font = style.font != nullptr ? style.font : Font::Default();
  // Only what shaping depends on is compared. A new size, colour or wrapping keeps the glyphs and
  // takes effect with the next Arrange.
  const bool same = _shaped && text == _text && style.richText == _style.richText && style.sprites == _style.sprites &&
                    font == _style.font;
  _style = style;
  _style.font = std::move(font);
  if (same) return;
  _text = text;
  _rich.Read(_text, style.richText, style.sprites);
  Shape();
  _shaped = true;
}

// --- shaping: from characters to glyphs with their advances, whatever the size ---

void TextLayout::Shape() {
  _glyphs.clear();
  const auto& characters = _rich.characters;
  auto& shaper = App::Current().Static<Shaper>();
  shaper.breaks.resize(characters.size());
  // Done for the whole text and not for each run, because whether a line may end between two runs
  // depends on both sides. The entry of a character tells about the place behind it.
  set_linebreaks_utf32(reinterpret_cast<const utf32_t*>(characters.data()), characters.size(),
                       _style.font->Language().c_str(), shaper.breaks.data());

  hb_unicode_funcs_t* const unicode = hb_unicode_funcs_get_default();
  const auto spanAt = [this](size_t i) -> const RichText::Span& { return _rich.spans[_rich.spanOf[i]]; };
  const auto isSpecial = [&](size_t i) {
    return characters[i] == '\t' || IsLineEnd(characters[i]) || spanAt(i).sprite >= 0;
  };
  for (size_t begin = 0, end; begin < characters.size(); begin = end) {
    end = begin + 1;
    if (isSpecial(begin)) {
      const int sprite = spanAt(begin).sprite;
      Glyph& glyph = _glyphs.emplace_back();
      glyph.kind = sprite >= 0                    ? Glyph::Kind::Sprite
                   : IsLineEnd(characters[begin]) ? Glyph::Kind::LineEnd
                                                  : Glyph::Kind::Blank;
      glyph.after = shaper.breaks[begin] == LINEBREAK_ALLOWBREAK ? Glyph::Break::Allowed : Glyph::Break::InNeed;
      glyph.id = static_cast<uint32_t>(sprite);
      glyph.character = static_cast<int>(begin);
      glyph.span = _rich.spanOf[begin];
      if (sprite >= 0) glyph.advance = _rich.sprites[static_cast<size_t>(sprite)].aspect * kSpriteHeight;
      if (glyph.kind == Glyph::Kind::Blank) glyph.advance = kTabWidth;
      continue;
    }
    // A run has one face and one script; signs and blanks belong to any script.
    const bool bold = spanAt(begin).bold;
    FontFace& face = _style.font->FaceOf(characters[begin], bold);
    // Common means undecided. The first character with a script of its own settles it, so in
    // "(abc" the bracket is shaped as Latin.
    hb_script_t script = HB_SCRIPT_COMMON;
    const auto joins = [&](size_t i) {
      const hb_script_t own = hb_unicode_script(unicode, characters[i]);
      if (own == HB_SCRIPT_COMMON || own == HB_SCRIPT_INHERITED || own == script) return true;
      if (script != HB_SCRIPT_COMMON) return false;
      script = own;
      return true;
    };
    // Called for its effect on script, not for its answer.
    joins(begin);
    // Marks are accepted first, so an accent stays with its letter even if the font has another
    // face for it. joins comes last because it may settle the script, which a character of another
    // face must not do. Colour and size don't end a run, as they don't change the glyphs.
    while (end < characters.size() && !isSpecial(end) && spanAt(end).bold == bold &&
           (BelongsToLetterBefore(unicode, characters[end]) ||
            (&_style.font->FaceOf(characters[end], bold) == &face && joins(end)))) {
      ++end;
    }
    ShapeRun(begin, end, face, script);
  }
}

void TextLayout::ShapeRun(size_t begin, size_t end, FontFace& face, uint32_t script) {
  const auto& characters = _rich.characters;
  const auto& shaper = App::Current().Static<Shaper>();
  hb_buffer_t* const buffer = shaper.buffer;
  hb_buffer_clear_contents(buffer);
  // HarfBuzz gets the whole text and the part to shape, so it knows the neighbours, and the
  // clusters it returns are indices into all characters.
  hb_buffer_add_utf32(buffer, reinterpret_cast<const uint32_t*>(characters.data()), static_cast<int>(characters.size()),
                      static_cast<unsigned>(begin), static_cast<int>(end - begin));
  // From left to right the clusters never go down, which the use of the next cluster below relies
  // on.
  hb_buffer_set_direction(buffer, HB_DIRECTION_LTR);
  hb_buffer_set_script(buffer, static_cast<hb_script_t>(script));
  hb_buffer_set_language(buffer, hb_language_from_string(_style.font->Language().c_str(), -1));
  // Each letter stays a glyph of its own, so that colours, links and the caret can part them.
  static constexpr hb_feature_t kFeatures[] = {
      {HB_TAG('l', 'i', 'g', 'a'), 0, HB_FEATURE_GLOBAL_START, HB_FEATURE_GLOBAL_END},
      {HB_TAG('c', 'l', 'i', 'g'), 0, HB_FEATURE_GLOBAL_START, HB_FEATURE_GLOBAL_END}};
  hb_shape(face.Handle(), buffer, kFeatures, std::size(kFeatures));

  unsigned count = 0;
  const hb_glyph_info_t* infos = hb_buffer_get_glyph_infos(buffer, &count);
  const hb_glyph_position_t* positions = hb_buffer_get_glyph_positions(buffer, &count);
  for (unsigned i = 0; i < count; ++i) {
    const size_t character = infos[i].cluster;
    // A cluster covers the characters up to the next one. If a letter at 4 and its mark at 5
    // become two glyphs of cluster 4, the first gets Never, and the second takes the break behind
    // character 5.
    const size_t next = i + 1 < count ? infos[i + 1].cluster : end;
    Glyph& glyph = _glyphs.emplace_back();
    glyph.kind = IsBlank(characters[character]) ? Glyph::Kind::Blank : Glyph::Kind::Letter;
    glyph.after = next == character                                 ? Glyph::Break::Never
                  : shaper.breaks[next - 1] == LINEBREAK_ALLOWBREAK ? Glyph::Break::Allowed
                                                                    : Glyph::Break::InNeed;
    glyph.id = infos[i].codepoint;
    glyph.face = &face;
    glyph.character = static_cast<int>(character);
    glyph.span = _rich.spanOf[character];
    // Fonts that move letters closer also over a blank would make it vanish.
    glyph.advance = glyph.kind == Glyph::Kind::Blank ? face.AdvanceOf(glyph.id)
                                                     : static_cast<float>(positions[i].x_advance) * face.Unit();
    glyph.offset =
        Vector2{static_cast<float>(positions[i].x_offset), static_cast<float>(positions[i].y_offset)} * face.Unit();
  }
}

// --- lines ---

float TextLayout::SizeOf(const Glyph& glyph, float fontSize) const {
  // At a font size of 20, 150% gives 30, while a size of its own ignores the font size, also when
  // BestSize tries others.
  const RichText::Span& span = _rich.spans[glyph.span];
  return span.size > 0 ? span.size : fontSize * span.sizeFactor;
}

float TextLayout::AdvanceOf(const Glyph& glyph, float fontSize) const {
  return glyph.advance * SizeOf(glyph, fontSize);
}

void TextLayout::AddLine(Block& block, size_t begin, size_t end, float width, float fontSize) const {
  float size = begin == end ? fontSize : SizeOf(_glyphs[begin], fontSize);
  if (_rich.spans.size() > 1) {
    for (size_t i = begin; i < end; ++i) size = std::max(size, SizeOf(_glyphs[i], fontSize));
  }
  Line line{begin, end, width, _style.font->Ascent() * size, _style.font->Descent() * size};
  // Until the block has its place, base lines are measured from its top downwards.
  line.baseline = line.ascent;
  if (!block.lines.empty()) {
    const Line& last = block.lines.back();
    line.baseline = last.baseline + (last.descent + line.ascent) * _style.lineSpacing;
  }
  block.size = {std::max(block.size.x, width), line.baseline + line.descent};
  block.lines.push_back(line);
}

void TextLayout::BreakLines(Block& block, float fontSize, float width) const {
  block.lines.clear();
  block.size = {};
  block.brokenWord = false;
  // The small addition, the same as in Fits, absorbs rounding, so that a text given the width it
  // was measured with doesn't break: 100 allows 100.02. Without wrapping only line ends begin a
  // new line.
  const float limit = _style.wrapping ? width * 1.0001f + 0.01f : std::numeric_limits<float>::infinity();

  // A place where the line can end, and its width there.
  struct End {
    size_t at;
    float width;
  };
  size_t begin = 0;
  End word{0, 0}, letter{0, 0};
  // x counts blanks and inked ends at the last glyph that isn't one, so blanks at a line's end
  // neither add to its width nor cause a break.
  float x = 0, inked = 0;
  const auto beginLine = [&](size_t at) {
    begin = at;
    word = letter = {at, 0};
    x = inked = 0;
  };
  for (size_t i = 0; i < _glyphs.size(); ++i) {
    const Glyph& glyph = _glyphs[i];
    if (glyph.kind == Glyph::Kind::LineEnd) {
      AddLine(block, begin, i + 1, inked, fontSize);
      beginLine(i + 1);
      continue;
    }
    if (glyph.kind != Glyph::Kind::Blank) {
      const float end = x + glyph.advance * SizeOf(glyph, fontSize);
      // Without a place to break behind the line's beginning nothing can be split off. The glyph
      // then sticks out, instead of producing empty lines for ever.
      if (end > limit && letter.at > begin) {
        const bool whole = word.at > begin;
        if (!whole) block.brokenWord = true;
        const End last = whole ? word : letter;
        // With advances of 10 and a width of 35, "ab cd" overflows at c with 40. The line ends
        // behind the blank, at 3, with the width 20.
        AddLine(block, begin, last.at, last.width, fontSize);
        beginLine(last.at);
        // The glyphs behind the break are measured again from the new line's start; the loop's ++i
        // makes up for the - 1.
        i = last.at - 1;
        continue;
      }
      inked = end;
    }
    x += AdvanceOf(glyph, fontSize);
    if (glyph.after != Glyph::Break::Never) letter = {i + 1, inked};
    if (glyph.after == Glyph::Break::Allowed) word = letter;
  }
  // Added even when empty, so a text that ends with a line end has a last line for the caret.
  AddLine(block, begin, _glyphs.size(), inked, fontSize);
}

Vector2 TextLayout::PreferredSize(float width) {
  if (_glyphs.empty()) return {};
  BreakLines(_measured, _style.bestFit ? _style.maximumSize : _style.size, width);
  return _measured.size;
}

bool TextLayout::Fits(const Block& block, Vector2 room) const {
  return block.size.x <= room.x * 1.0001f + 0.01f && block.size.y <= room.y * 1.0001f + 0.01f;
}

float TextLayout::BestSize(Vector2 room) {
  const auto fits = [&](float size) {
    BreakLines(_measured, size, room.x);
    return !_measured.brokenWord && Fits(_measured, room);
  };
  // Halves the range until it is at most 0.25 wide: 10 to 40 takes 7 steps. The minimum itself
  // isn't tried and comes back even when the text doesn't fit there.
  float low = _style.minimumSize, high = _style.maximumSize;
  if (high <= low) return low;
  if (fits(high)) return high;
  while (high - low > 0.25f) {
    const float middle = (low + high) / 2;
    (fits(middle) ? low : high) = middle;
  }
  return low;
}

void TextLayout::Shorten(Vector2 room) {
  auto& lines = _block.lines;
  // At least one line stays, however low the room is. Each line that becomes the last is marked,
  // so the one left at the end carries the dots.
  while (lines.size() > 1 && _block.size.y > room.y * 1.0001f + 0.01f) {
    lines.pop_back();
    _block.size.y = lines.back().baseline + lines.back().descent;
    lines.back().ellipsis = true;
  }
  // The regular face, also behind bold text. AddEllipsis must choose the same one, or the width
  // reserved here would be wrong.
  FontFace& face = _style.font->FaceOf(kEllipsis, false);
  const float dots = face.AdvanceOf(face.GlyphOf(kEllipsis));
  for (Line& line : lines) {
    line.ellipsis = line.ellipsis || line.width > room.x * 1.0001f + 0.01f;
    if (!line.ellipsis) continue;
    // As many letters as leave room for the dots, which have the size of the last one.
    float x = 0;
    size_t end = line.begin;
    line.width = 0;
    for (size_t i = line.begin; i < line.end && _glyphs[i].kind != Glyph::Kind::LineEnd; ++i) {
      const Glyph& glyph = _glyphs[i];
      const float size = SizeOf(glyph, _fontSize), right = x + glyph.advance * size;
      // With advances of 10, dots of 10 and a room of 35, a second letter gives 20 + 10 and fits,
      // a third 30 + 10 and doesn't: two letters stay and the width is 30.
      if (right + dots * size > room.x) break;
      x += AdvanceOf(glyph, _fontSize);
      // Dots never follow a blank directly, nor part a letter from its marks.
      if (glyph.kind == Glyph::Kind::Blank || glyph.after == Glyph::Break::Never) continue;
      end = i + 1;
      line.width = right;
    }
    line.end = end;
    line.width += dots * (end > line.begin ? SizeOf(_glyphs[end - 1], _fontSize) : _fontSize);
  }
}

void TextLayout::Arrange(const Rect& area) {
  // Offsets may leave a rectangle less than nothing.
  const Vector2 room{std::max(area.width, 0.0f), std::max(area.height, 0.0f)};
  _fontSize = _style.bestFit ? BestSize(room) : _style.size;
  BreakLines(_block, _fontSize, room.x);
  // Found out before Shorten, so it stays true for a text that was cut to fit.
  _overflowing = !Fits(_block, room);
  if (_overflowing && _style.overflow == TextOverflow::Ellipsis) Shorten(room);
  Paint(area);
}

// --- what is drawn ---

class TextLayout::Painter {
 public:
  explicit Painter(TextLayout& layout) : _layout(layout), _atlas(GlyphAtlas::Current()) {}

  void Paint(const Line& line) {
    size_t end = line.end;  // blanks at the end are neither underlined nor part of a link
    while (end > line.begin && IsEmpty(_layout._glyphs[end - 1])) --end;
    _line = &line;
    _x = line.x;
    _link = -1;
    _bar.size = 0;
    const TextStyle& style = _layout._style;
    for (size_t i = line.begin; i < end; ++i) {
      const Glyph& glyph = _layout._glyphs[i];
      // Hides letters without laying out anew, so that those already shown keep their places as
      // the number grows.
      if (glyph.character >= style.maximumVisibleCharacters) break;
      const RichText::Span& span = _layout._rich.spans[glyph.span];
      const float size = _layout.SizeOf(glyph, _layout._fontSize);
      const Color color = ColorOf(span);
      if (_link != span.link) EndLink(span.link);
      // Size 0 stands for no underline. In <u>ab<color=red>c</u> the change of colour at c ends
      // the bar under ab and begins a red one.
      if (_bar.size != (span.underline ? size : 0) || !(_bar.color == color)) {
        EndBar();
        _bar = {_x, span.underline ? size : 0, color, glyph.character};
      }
      if (glyph.kind == Glyph::Kind::Sprite) {
        AddSprite(glyph, span, size);
      } else if (glyph.kind == Glyph::Kind::Letter) {
        AddGlyph(*glyph.face, glyph.id, glyph.offset, glyph, size, color);
      }
      _x += _layout.AdvanceOf(glyph, _layout._fontSize);
    }
    if (line.ellipsis) {
      // The dots look like the last letter left, and stay hidden as long as it is. They come
      // before EndBar and EndLink, so an open underline or link covers them too.
      const Glyph& like = _layout._glyphs[end > line.begin ? end - 1 : line.begin];
      if (like.character < style.maximumVisibleCharacters) AddEllipsis(like);
    }
    EndBar();
    EndLink(-1);
  }

 private:
  static bool IsEmpty(const Glyph& glyph) {
    return glyph.kind == Glyph::Kind::Blank || glyph.kind == Glyph::Kind::LineEnd;
  }

  Color ColorOf(const RichText::Span& span) const {
    const Color own = _layout._style.color;
    return span.hasColor ? span.color.WithAlpha(span.color.a * own.a) : own;
  }

  void AddEllipsis(const Glyph& like) {
    const RichText::Span& span = _layout._rich.spans[like.span];
    const float size = _layout.SizeOf(like, _layout._fontSize);
    FontFace& face = _layout._style.font->FaceOf(kEllipsis, false);
    const uint32_t id = face.GlyphOf(kEllipsis);
    AddGlyph(face, id, {}, like, size, ColorOf(span));
    _x += face.AdvanceOf(id) * size;
  }

  void AddGlyph(FontFace& face, uint32_t id, Vector2 offset, const Glyph& glyph, float size, Color color) {
    const GlyphAtlas::Place& place = _atlas.Find(face, id);
    if (place.page < 0) return;
    const float slant = _layout._rich.spans[glyph.span].italic ? kSlant : 0;
    AddQuad(place, {_x, _line->baseline}, offset, size, 0, slant, color, glyph.character);
  }

  void AddQuad(const GlyphAtlas::Place& place, Vector2 origin, Vector2 offset, float size, float width, float slant,
               Color color, int character) {
    const Vector2 low = (place.box.Min() + offset) * size, high = (place.box.Max() + offset) * size;
    const float left = origin.x + low.x, right = origin.x + high.x + width;
    const float bottom = origin.y + low.y, top = origin.y + high.y;
    TextQuad& quad = _layout._quads.emplace_back();
    // Slanting is a shift by the height above the base line: 15 up moves 3 to the right, 4 down
    // moves 0.8 to the left, and the base line stays.
    quad.corners[0] = {left + low.y * slant, bottom};
    quad.corners[1] = {left + high.y * slant, top};
    quad.corners[2] = {right + high.y * slant, top};
    quad.corners[3] = {right + low.y * slant, bottom};
    quad.texture = place.texture;
    quad.color = color;
    quad.fontSize = size;
    quad.page = place.page;
    quad.character = character;
  }

  void AddSprite(const Glyph& glyph, const RichText::Span& span, float size) {
    const RichText::Sprite& sprite = _layout._rich.sprites[static_cast<size_t>(span.sprite)];
    // At size 20 the picture is 22 high and begins 0.19 * 20 = 3.8 below the base line.
    const float height = kSpriteHeight * size, bottom = _line->baseline + (kSpriteMiddle - kSpriteHeight / 2) * size;
    const Color color = span.tinted ? ColorOf(span) : kWhite.WithAlpha(_layout._style.color.a);
    _layout._sprites.push_back({sprite.name, {_x, bottom, sprite.aspect * height, height}, color, glyph.character});
  }

  void EndBar() {
    if (_bar.size == 0 || _x <= _bar.from) return;
    // On the page of the letters before, so that it is drawn with them.
    const int page = _layout._quads.empty() ? 0 : _layout._quads.back().page;
    AddQuad(_atlas.Bar(page), {_bar.from, _line->baseline}, {0, kUnderline}, _bar.size, _x - _bar.from, 0, _bar.color,
            _bar.character);
  }

  void EndLink(int next) {
    // A link over two lines gives two areas with the same index.
    if (_link >= 0 && _x > _linkFrom) {
      const float bottom = _line->baseline - _line->descent;
      _layout._links.push_back({{_linkFrom, bottom, _x - _linkFrom, _line->ascent + _line->descent}, _link});
    }
    _link = next;
    _linkFrom = _x;
  }

  TextLayout& _layout;
  GlyphAtlas& _atlas;
  const Line* _line = nullptr;
  float _x = 0;
  struct {
    float from, size;  // no bar when the size is 0
    Color color;
    int character;
  } _bar{};
  int _link = -1;
  float _linkFrom = 0;
};

void TextLayout::Paint(const Rect& area) {
  _quads.clear();
  _sprites.clear();
  _lines.clear();
  _links.clear();
  // Negative when the text is too high. It then sticks out at the bottom, on both sides or at the
  // top, according to the alignment.
  const float spare = area.height - _block.size.y;
  const float top = _style.vertical == VerticalAlignment::Top      ? area.MaxY()
                    : _style.vertical == VerticalAlignment::Middle ? area.MaxY() - spare / 2
                                                                   : area.MaxY() - spare;
  Painter painter(*this);
  for (Line& line : _block.lines) {
    const float room = area.width - line.width;
    line.x = _style.horizontal == HorizontalAlignment::Left     ? area.x
             : _style.horizontal == HorizontalAlignment::Center ? area.x + room / 2
                                                                : area.x + room;
    // Turns the distance from the block's top into a position in the area: 16 below a top of 100
    // is 84. Done in place, so each Paint needs freshly broken lines.
    line.baseline = top - line.baseline;
    painter.Paint(line);
    const int first = line.begin < _glyphs.size() ? _glyphs[line.begin].character : CharacterCount();
    const int end = line.end < _glyphs.size() ? _glyphs[line.end].character : CharacterCount();
    _lines.push_back(
        {{line.x, line.baseline - line.descent, line.width, line.ascent + line.descent}, first, end - first});
  }
}

// --- questions about places ---

const std::string* TextLayout::LinkAt(Vector2 point) const noexcept {
  // The pointer refers into _rich and holds until Set reads another text.
  for (const LinkArea& link : _links) {
    if (link.area.Contains(point)) return &_rich.links[static_cast<size_t>(link.link)];
  }
  return nullptr;
}

Rect TextLayout::CaretAt(int character) const {
  if (_block.lines.empty()) return {};
  // _lines and the block's lines match one to one. Searching from the end puts a character at
  // which a line begins on that line, not behind the line before.
  size_t index = _lines.size() - 1;
  while (index > 0 && _lines[index].firstCharacter > character) --index;
  const Line& line = _block.lines[index];
  float x = line.x;
  for (size_t i = line.begin; i < line.end && _glyphs[i].character < character; ++i) {
    x += AdvanceOf(_glyphs[i], _fontSize);
  }
  return {x, line.baseline - line.descent, 0, line.ascent + line.descent};
}

int TextLayout::CharacterAt(Vector2 point) const {
  if (_block.lines.empty()) return 0;
  size_t index = 0;
  while (index + 1 < _lines.size() && point.y < _lines[index].area.y) ++index;
  const Line& line = _block.lines[index];
  float x = line.x;
  for (size_t i = line.begin; i < line.end; ++i) {
    const float advance = AdvanceOf(_glyphs[i], _fontSize);
    // Behind the last letter of a line that goes on is already the next line.
    const bool isEnd = _glyphs[i].kind == Glyph::Kind::LineEnd || (i + 1 == line.end && i + 1 < _glyphs.size());
    // The caret goes to the nearer side of a letter: between 10 and 20, a point at 14 gives this
    // character and one at 16 the next.
    if (isEnd || point.x < x + advance / 2) return _glyphs[i].character;
    x += advance;
  }
  return CharacterCount();
}

}  // namespace engine
