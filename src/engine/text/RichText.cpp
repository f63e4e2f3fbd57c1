/*
 * Splits a text with tags into characters and the spans that style them. Reader goes through the
 * text once: at a '<' ReadTag parses a tag without changing anything, then Open or Close applies
 * it to the current span, and whatever they reject is added as plain characters. A span is stored
 * when the next character arrives. _open keeps, for each open tag, the span from before it, which
 * Close uses to undo just that tag's part.
 */
#include "engine/text/RichText.h"

#include <algorithm>
#include <array>
#include <optional>

#include "engine/base/NumberText.h"
#include "engine/base/Utf8.h"

namespace engine {

namespace {

// A tag that is longer than this stays text, which also bounds how far each '<' makes ReadTag look
// ahead.
constexpr size_t kLongestTag = 1000;

enum class TagKind { Color, Bold, Italic, Underline, Size, Sprite, Link };

struct Tag {
  struct Attribute {
    std::string_view name, value;
  };
  TagKind kind;
  bool closing = false;
  std::array<Attribute, 4> attributes;  // the value of the tag itself has no name
  size_t length = 0;

  std::string_view Get(std::string_view name) const {
    for (const Attribute& attribute : attributes) {
      if (attribute.name == name && !attribute.value.empty()) return attribute.value;
    }
    return {};
  }
};

std::optional<TagKind> KindOf(std::string_view name) {
  static constexpr std::pair<std::string_view, TagKind> kKinds[] = {
      {"color", TagKind::Color}, {"b", TagKind::Bold},        {"i", TagKind::Italic}, {"u", TagKind::Underline},
      {"size", TagKind::Size},   {"sprite", TagKind::Sprite}, {"link", TagKind::Link}};
  for (const auto& [known, kind] : kKinds) {
    if (name == known) return kind;
  }
  return std::nullopt;
}

// The tag at the beginning of a text.
std::optional<Tag> ReadTag(std::string_view text) {
  size_t at = 1;
  // Past the end this gives a character that no check below accepts, so a text that breaks off
  // inside a tag is rejected without range checks.
  const auto peek = [&] { return at < text.size() ? text[at] : '\0'; };
  const auto word = [&] {
    const size_t begin = at;
    while (peek() >= 'a' && peek() <= 'z') ++at;
    return text.substr(begin, at - begin);
  };

  Tag tag;
  if (peek() == '/') {
    tag.closing = true;
    ++at;
  }
  const auto kind = KindOf(word());
  if (!kind) return std::nullopt;
  tag.kind = *kind;
  for (size_t count = 0;; ++count) {
    while (peek() == ' ') ++at;
    if (peek() == '/' && text.substr(at + 1, 1) == ">") ++at;
    if (peek() == '>') break;
    if (tag.closing || count == tag.attributes.size()) return std::nullopt;
    auto& attribute = tag.attributes[count];
    // In <color=red> no word stands before the '=', which leaves the name empty and marks the
    // tag's own value.
    attribute.name = word();
    if (peek() != '=') return std::nullopt;
    const bool quoted = text.substr(++at, 1) == "\"";
    const size_t begin = quoted ? at + 1 : at;
    // A quoted value may hold blanks and '>', as in <link="a b>c">; a bare one ends at the first
    // of them.
    size_t end = text.find_first_of(quoted ? "\"" : " >", begin);
    if (end == std::string_view::npos) return std::nullopt;
    if (!quoted && tag.kind == TagKind::Sprite && text[end - 1] == '/') --end;  // <sprite=coin/>
    attribute.value = text.substr(begin, end - begin);
    at = quoted ? end + 1 : end;
  }
  tag.length = at + 1;
  return tag;
}

std::optional<Color> ReadColor(std::string_view text) {
  static constexpr std::pair<std::string_view, uint32_t> kNames[] = {
      {"black", 0x000000},  {"white", 0xFFFFFF},  {"grey", 0x808080},  {"gray", 0x808080},    {"silver", 0xC0C0C0},
      {"red", 0xFF0000},    {"maroon", 0x800000}, {"green", 0x008000}, {"lime", 0x00FF00},    {"olive", 0x808000},
      {"blue", 0x0000FF},   {"navy", 0x000080},   {"teal", 0x008080},  {"cyan", 0x00FFFF},    {"aqua", 0x00FFFF},
      {"yellow", 0xFFFF00}, {"orange", 0xFFA500}, {"brown", 0xA52A2A}, {"magenta", 0xFF00FF}, {"purple", 0x800080}};
  const auto color = [](uint32_t rgba) {
    const auto part = [rgba](int shift) { return static_cast<float>(rgba >> shift & 0xFF) / 255; };
    return Color{part(24), part(16), part(8), part(0)};
  };
  for (const auto& [name, rgb] : kNames) {
    if (text == name) return color(rgb << 8 | 0xFF);
  }
  // Six digits lack the alpha and get FF: #FF8000 becomes 0xFF8000FF. Eight are used as they are.
  if (!text.starts_with('#') || (text.size() != 7 && text.size() != 9)) return std::nullopt;
  uint32_t value = 0;
  const auto result = std::from_chars(text.data() + 1, text.data() + text.size(), value, 16);
  // Parsing stops at the first character that is no hex digit, so the end has to be compared as
  // well.
  if (result.ec != std::errc() || result.ptr != text.data() + text.size()) return std::nullopt;
  return color(text.size() == 7 ? value << 8 | 0xFF : value);
}

// Reads a text from its beginning to its end.
class Reader {
 public:
  Reader(RichText& result, const TextSprites* sprites) : _result(result), _sprites(sprites) {}

  void Read(std::string_view text, bool tags) {
    for (size_t at = 0; at < text.size();) {
      if (tags && text[at] == '<') {
        const auto tag = ReadTag(text.substr(at, kLongestTag));
        if (tag && (tag->closing ? Close(tag->kind) : Open(*tag))) {
          at += tag->length;
          continue;
        }
      }
      // After a rejected tag just the '<' is added and reading goes on behind it, so <<b>x is a
      // '<' and a bold x.
      Add(NextCharacter(text, at));
    }
  }

 private:
  using Span = RichText::Span;

  void Add(char32_t character) {
    // Tags with no character between them leave no span behind. As _changed begins as true, the
    // first character always finds a span.
    if (_changed) _result.spans.push_back(_span);
    _changed = false;
    _result.characters += character;
    _result.spanOf.push_back(static_cast<uint32_t>(_result.spans.size() - 1));
  }

  // Answers false when the tag makes no sense.
  bool Open(const Tag& tag) {
    Span span = _span;
    const std::string_view value = tag.Get({});
    switch (tag.kind) {
      case TagKind::Bold:
        span.bold = true;
        break;
      case TagKind::Italic:
        span.italic = true;
        break;
      case TagKind::Underline:
        span.underline = true;
        break;
      case TagKind::Color: {
        const auto color = ReadColor(value);
        if (!color) return false;
        span.color = *color;
        span.hasColor = true;
        break;
      }
      case TagKind::Size: {
        const bool percent = value.ends_with('%');
        const auto size = ParseFloat(value.substr(0, value.size() - (percent ? 1 : 0)));
        // Written so that NaN, for which both comparisons are false, is rejected too.
        if (!size || !(*size > 0 && *size <= 10000)) return false;
        // Either kind of size replaces the other, and percentages don't multiply: 150% inside
        // <size=20> is 1.5 times the text's size, not 30.
        span.size = percent ? 0 : *size;
        span.sizeFactor = percent ? *size / 100 : 1;
        break;
      }
      case TagKind::Link:
        if (value.empty()) return false;
        span.link = static_cast<int>(_result.links.size());
        _result.links.emplace_back(value);
        break;
      case TagKind::Sprite:
        return AddSprite(value.empty() ? tag.Get("name") : value, tag.Get("tint") == "1");
    }
    _open.emplace_back(tag.kind, _span);
    SetSpan(span);
    return true;
  }

  // Gives back what the last tag of this kind changed. One that closes nothing has no effect.
  bool Close(TagKind kind) {
    const auto last = std::find_if(_open.rbegin(), _open.rend(), [kind](const auto& tag) { return tag.first == kind; });
    // A stray </b> is swallowed, but </sprite> stays text, as sprites never get into _open.
    if (last == _open.rend()) return kind != TagKind::Sprite;
    const Span& before = last->second;
    // Starts from the current span, not from the saved one, so that overlapping tags work: in
    // <b><i>x</b>y the y stays italic.
    Span span = _span;
    switch (kind) {
      case TagKind::Bold:
        span.bold = before.bold;
        break;
      case TagKind::Italic:
        span.italic = before.italic;
        break;
      case TagKind::Underline:
        span.underline = before.underline;
        break;
      case TagKind::Color:
        span.color = before.color;
        span.hasColor = before.hasColor;
        break;
      case TagKind::Size:
        span.size = before.size;
        span.sizeFactor = before.sizeFactor;
        break;
      case TagKind::Link:
        span.link = before.link;
        break;
      case TagKind::Sprite:
        break;
    }
    // base() of the following reverse iterator points at this very element. It goes last, because
    // before refers into it.
    _open.erase(std::next(last).base());
    SetSpan(span);
    return true;
  }

  bool AddSprite(std::string_view name, bool tinted) {
    const float aspect = name.empty() ? 0 : _sprites != nullptr ? _sprites->AspectOf(name) : 1;
    if (!(aspect > 0)) return false;
    // Only the picture's own character gets sprite and tinted; the letters behind it continue with
    // the span from before.
    const Span span = _span;
    _span.sprite = static_cast<int>(_result.sprites.size());
    _span.tinted = tinted;
    _result.sprites.push_back({std::string(name), aspect});
    _changed = true;
    Add(RichText::kSpriteCharacter);
    SetSpan(span);
    return true;
  }

  void SetSpan(const Span& span) {
    _span = span;
    _changed = true;
  }

  RichText& _result;
  const TextSprites* _sprites;
  Span _span;
  bool _changed = true;  // since the last character
  std::vector<std::pair<TagKind, Span>> _open;
};

}  // namespace

void RichText::Read(std::string_view text, bool tags, const TextSprites* known) {
  characters.clear();
  spanOf.clear();
  spans.clear();
  links.clear();
  sprites.clear();
  Reader(*this, known).Read(text, tags);
}

// No TextSprites are given, so each sprite tag with a name counts as known and vanishes from the
// result. A U+FFFC in the text itself is dropped as well.
std::string PlainText(std::string_view richText) {
  RichText read;
  read.Read(richText, true);
  std::string text;
  for (const char32_t character : read.characters) {
    if (character != RichText::kSpriteCharacter) AppendCharacter(text, character);
  }
  return text;
}

}  // namespace engine
