/*
 * Parses JSON text into one flat array of nodes, gives access to the values in it, and writes JSON
 * text. The parser runs completely within its constructor and appends a node for each value before
 * those of its children, so a container is followed directly by its contents. A node's next is the
 * index behind its whole subtree, which lets iteration step over nested values. Texts are decoded
 * in place and numbers stay as characters, so nodes refer to the document's text by offset and
 * length. The writer works out commas and line breaks from a few state flags.
 */
#include "engine/types/Json.h"

#include <algorithm>
#include <charconv>
#include <cmath>
#include <cstring>

#include "engine/base/Error.h"
#include "engine/base/NumberText.h"
#include "engine/base/Utf8.h"

namespace engine {

// Node 0 stands for absent values, node 1 is the root. The members of an object are pairs of a key node and a value.
class JsonParser {
 public:
  JsonParser(JsonDocument& document, const JsonLimits& limits)
      : _document(document), _limits(limits), _text(document._text) {
    if (_text.size() > limits.size) throw FormatError("The JSON text is too long.");
    // Only an estimate. The vector may still grow and move its nodes, so the parser keeps indices
    // rather than references to them.
    _document._nodes.reserve(_text.size() / 12 + 2);
    _document._nodes.push_back({JsonKind::Null, 0, 1, 0, 0});
    // Skips a UTF-8 byte order mark.
    if (_text.starts_with("\xEF\xBB\xBF")) _at = 3;
    Value(0);
    SkipBlanks();
    if (_at != _text.size()) Fail("Unexpected text after the value");
  }

 private:
  using Node = JsonDocument::Node;

  [[noreturn]] void Fail(const char* message) const {
    // With no line break before the position, rfind gives npos, and adding 1 wraps it to 0, the
    // start of the text.
    const size_t lineBegin = _at == 0 ? 0 : _text.rfind('\n', _at - 1) + 1;
    throw FormatError(std::string(message) + " at line " + std::to_string(_line) + ", column " +
                      std::to_string(_at - lineBegin + 1) + ".");
  }
  // The zero at the end matches no expected character, so callers can compare without checking the
  // length first.
  char Peek() const noexcept { return _at < _text.size() ? _text[_at] : '\0'; }

  void SkipBlanks() {
    while (_at < _text.size()) {
      const char c = _text[_at];
      if (c == '\n') {
        ++_line;
      } else if (c == '/' && _limits.comments) {
        // SkipComment moves the position and counts lines itself, hence no step forward here.
        // Without the comments option a slash ends the blanks and is left to the caller.
        SkipComment();
        continue;
      } else if (c != ' ' && c != '\t' && c != '\r') {
        return;
      }
      ++_at;
    }
  }

  void SkipComment() {
    const bool block = _text.compare(_at, 2, "/*") == 0;
    if (!block && _text.compare(_at, 2, "//") != 0) Fail("Unexpected character");
    const size_t end = _text.find(block ? "*/" : "\n", _at + 2);
    if (end == std::string::npos) {
      if (block) Fail("A comment has no end");
      _at = _text.size();
      return;
    }
    // A line comment stops before its line break, which SkipBlanks then counts.
    const size_t next = block ? end + 2 : end;
    for (; _at < next; ++_at) _line += _text[_at] == '\n';
  }

  // Records the line and position where the value begins, so it has to be called before the
  // position moves on. The index stays valid while children are added; End fills in the rest.
  uint32_t Add(JsonKind kind) {
    _document._nodes.push_back({kind, _line, 0, 0, _at});
    return static_cast<uint32_t>(_document._nodes.size() - 1);
  }
  // Must be called after all children were added, as the current array size becomes next. In
  // [1,[2]] the outer array is node 1 and the inner one node 3; both get next 5, and the number 1
  // in node 2 gets 3.
  void End(uint32_t node, size_t count) {
    _document._nodes[node].next = static_cast<uint32_t>(_document._nodes.size());
    _document._nodes[node].count = static_cast<uint32_t>(count);
  }

  // The root has depth 0, and plain values count as a level too: with a limit of 1, [1] passes and
  // [[1]] fails. The limit also bounds the recursion.
  void Value(int depth) {
    if (depth > _limits.depth) Fail("Too many nested values");
    SkipBlanks();
    switch (Peek()) {
      case '{':
        return Object(depth);
      case '[':
        return Array(depth);
      case '"':
        return Text();
      case 't':
        return Word("true", JsonKind::True);
      case 'f':
        return Word("false", JsonKind::False);
      case 'n':
        return Word("null", JsonKind::Null);
      default:
        // Any other character, or the end of the text, ends up here and fails for want of a digit.
        return Number();
    }
  }

  void Word(std::string_view word, JsonKind kind) {
    // Compares only the word's own length. In truex the x is refused afterwards, where a comma, a
    // bracket or the end is expected.
    if (_text.compare(_at, word.size(), word) != 0) Fail("Unexpected word");
    End(Add(kind), 0);
    _at += word.size();
  }

  // Checks the form only and keeps the characters; they are converted when somebody asks for the
  // value.
  void Number() {
    const uint32_t node = Add(JsonKind::Number);
    const size_t begin = _at;
    const auto digits = [this] {
      const size_t first = _at;
      while (Peek() >= '0' && Peek() <= '9') ++_at;
      return _at != first;
    };
    if (Peek() == '-') ++_at;
    const char first = Peek();
    const size_t whole = _at;
    // A leading zero must stand alone: 0.5 passes, 05 doesn't.
    if (!digits() || (first == '0' && _at - whole > 1)) Fail("Unexpected character");
    if (Peek() == '.') {
      ++_at;
      if (!digits()) Fail("A number has no digits after its point");
    }
    if (Peek() == 'e' || Peek() == 'E') {
      ++_at;
      if (Peek() == '+' || Peek() == '-') ++_at;
      if (!digits()) Fail("A number has no exponent");
    }
    End(node, _at - begin);
  }

  unsigned Hex4() {
    unsigned value = 0;
    if (_at + 4 > _text.size()) Fail("A text has a broken escape");
    const auto [end, error] = std::from_chars(_text.data() + _at, _text.data() + _at + 4, value, 16);
    // from_chars stops quietly at the first character that isn't a hex digit, so the end has to be
    // compared as well.
    if (error != std::errc() || end != _text.data() + _at + 4) Fail("A text has a broken escape");
    _at += 4;
    return value;
  }

  // Decodes over its own place: the decoded text is never longer.
  void Text() {
    const uint32_t node = Add(JsonKind::Text);
    // Steps over the opening quote. From here on out marks where decoded text goes and never
    // overtakes _at, where reading goes on.
    char* out = _text.data() + ++_at;
    const char* begin = out;
    // Add noted the position of the quote; the content begins one later.
    _document._nodes[node].offset = _at;
    while (true) {
      if (_at >= _text.size()) Fail("A text has no end");
      const char c = _text[_at];
      if (c == '"') break;
      // Without the cast, bytes of 0x80 and above could be negative where char is signed, and
      // would be taken for control characters.
      if (static_cast<unsigned char>(c) < 0x20) Fail("A text has a control character in it");
      ++_at;
      if (c != '\\') {
        *out++ = c;
        continue;
      }
      const char escape = Peek();
      ++_at;
      switch (escape) {
        case '"':
        case '\\':
        case '/':
          *out++ = escape;
          break;
        case 'b':
          *out++ = '\b';
          break;
        case 'f':
          *out++ = '\f';
          break;
        case 'n':
          *out++ = '\n';
          break;
        case 'r':
          *out++ = '\r';
          break;
        case 't':
          *out++ = '\t';
          break;
        case 'u':
          // An escape of six characters becomes at most three bytes, and a pair of twelve becomes
          // four, so unread text isn't overwritten.
          out = std::ranges::copy(Utf8(Escaped()), out).out;
          break;
        default:
          Fail("A text has a broken escape");
      }
    }
    ++_at;
    // The length is that of the decoded text, not of the source between the quotes.
    End(node, static_cast<size_t>(out - begin));
  }

  // A lone surrogate becomes the replacement character.
  unsigned Escaped() {
    const unsigned first = Hex4();
    if (first < 0xD800 || first > 0xDFFF) return first;
    // A pair has to begin with a high surrogate and go on with another escape.
    if (first > 0xDBFF || _text.compare(_at, 2, "\\u") != 0) return 0xFFFD;
    const size_t back = _at;
    _at += 2;
    const unsigned second = Hex4();
    // Each half carries ten bits: D83D and DE00 give 0x10000 + 0xF400 + 0x200 = 0x1F600.
    if (second >= 0xDC00 && second <= 0xDFFF) return 0x10000 + ((first - 0xD800) << 10) + (second - 0xDC00);
    // The second escape wasn't the other half, so it is read again as a character of its own.
    _at = back;
    return 0xFFFD;
  }

  static std::string Utf8(unsigned character) {
    std::string text;
    AppendCharacter(text, character);
    return text;
  }

  // True when another element follows; passes the comma, or the closing bracket.
  bool Next(char close) {
    SkipBlanks();
    const char c = Peek();
    if (c != ',' && c != close) Fail("A comma or a closing bracket is missing");
    ++_at;
    if (c == close) return false;
    SkipBlanks();
    // The option for comments also allows a comma before the closing bracket, so [1,] has one
    // element.
    if (!_limits.comments || Peek() != close) return true;
    ++_at;
    return false;
  }

  // Passes the opening bracket in either case, and the closing one only when nothing stands
  // between them. Otherwise Next passes it.
  bool IsEmpty(char close) {
    ++_at;
    SkipBlanks();
    if (Peek() != close) return false;
    ++_at;
    return true;
  }

  void Array(int depth) {
    const uint32_t node = Add(JsonKind::Array);
    size_t count = 0;
    if (!IsEmpty(']')) {
      do {
        Value(depth + 1);
        ++count;
      } while (Next(']'));
    }
    End(node, count);
  }

  // Each member adds a text node for its name and then the nodes of its value, but counts once.
  // Repeated names are all kept.
  void Object(int depth) {
    const uint32_t node = Add(JsonKind::Object);
    size_t count = 0;
    if (!IsEmpty('}')) {
      do {
        SkipBlanks();
        if (Peek() != '"') Fail("A name in quotes is missing");
        Text();
        SkipBlanks();
        if (Peek() != ':') Fail("A colon is missing");
        ++_at;
        Value(depth + 1);
        ++count;
      } while (Next('}'));
    }
    End(node, count);
  }

  JsonDocument& _document;
  const JsonLimits& _limits;
  // Not const, because Text writes the decoded characters back into the document.
  std::string& _text;
  size_t _at = 0;
  uint32_t _line = 1;
};

// The temporary parser fills _nodes and is gone again. When it throws, no document comes into
// being.
JsonDocument::JsonDocument(std::string text, const JsonLimits& limits) : _text(std::move(text)) {
  JsonParser(*this, limits);
}

// A value without a document reads as null, so lookups can be chained through missing members.
JsonKind JsonValue::Kind() const noexcept {
  return _document != nullptr ? _document->_nodes[_index].kind : JsonKind::Null;
}

int JsonValue::Line() const noexcept {
  return _document != nullptr ? static_cast<int>(_document->_nodes[_index].line) : 0;
}

std::optional<bool> JsonValue::Bool() const noexcept {
  if (!IsBool()) return std::nullopt;
  return Kind() == JsonKind::True;
}

namespace {

template <class T>
std::optional<T> Parsed(std::string_view text) noexcept {
  T value{};
  const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value);
  // Text left over is a failure: 5.0 read as an integer stops at the point and gives nothing.
  if (error != std::errc() || end != text.data() + text.size()) return std::nullopt;
  return value;
}

// 2E3 and 5.0 are whole numbers too, as long as a double holds them exactly.
template <class T>
std::optional<T> Whole(std::string_view text) noexcept {
  // Tried first because it is exact over the whole range of T; a double would round large
  // integers.
  if (const auto value = Parsed<T>(text)) return value;
  const auto value = Parsed<double>(text);
  // Up to 2 to the power of 53 a double holds each whole number. 2E3 passes as 2000, while 2.5 and
  // 1e300 are refused.
  if (!value || *value != std::floor(*value) || std::abs(*value) > 9007199254740992.0) return std::nullopt;
  if (std::is_unsigned_v<T> && *value < 0) return std::nullopt;
  return static_cast<T>(*value);
}

}  // namespace

std::optional<double> JsonValue::Double() const noexcept {
  if (!IsNumber()) return std::nullopt;
  const auto& node = _document->_nodes[_index];
  return ParseDouble({_document->_text.data() + node.offset, node.count});
}

std::optional<int64_t> JsonValue::Int() const noexcept {
  if (!IsNumber()) return std::nullopt;
  const auto& node = _document->_nodes[_index];
  return Whole<int64_t>({_document->_text.data() + node.offset, node.count});
}

std::optional<uint64_t> JsonValue::UInt() const noexcept {
  if (!IsNumber()) return std::nullopt;
  const auto& node = _document->_nodes[_index];
  return Whole<uint64_t>({_document->_text.data() + node.offset, node.count});
}

// The view points into the document's text and is good only as long as that is.
std::optional<std::string_view> JsonValue::Text() const noexcept {
  if (!IsText()) return std::nullopt;
  const auto& node = _document->_nodes[_index];
  return std::string_view(_document->_text.data() + node.offset, node.count);
}

// For texts and numbers count is a length in characters, so only containers may report it.
size_t JsonValue::Size() const noexcept { return IsArray() || IsObject() ? _document->_nodes[_index].count : 0; }

JsonValue::Iterator JsonValue::begin() const noexcept {
  // The first child directly follows its container. In an object that is the name of the first
  // member.
  return Size() == 0 ? end() : Iterator(_document, _index + 1, IsObject());
}

JsonValue::Iterator JsonValue::end() const noexcept {
  return {_document, _document != nullptr ? _document->_nodes[_index].next : 0, false};
}

JsonValue JsonValue::Iterator::operator*() const noexcept {
  // In an object the iterator stands on the name, and the value is the node after it.
  return _keys ? JsonValue(_document, _index + 1, _index) : JsonValue(_document, _index, 0);
}

JsonValue::Iterator& JsonValue::Iterator::operator++() noexcept {
  // Goes by next of the value, not of the name. In {"a":[1,2],"b":3} the first name is node 2 and
  // its array node 3, whose next is 6, the second name.
  _index = _document->_nodes[_keys ? _index + 1 : _index].next;
  return *this;
}

std::string_view JsonValue::Key() const noexcept {
  // Node 0 is never a name, so 0 can mean that there is none.
  return _key != 0 ? *JsonValue(_document, _key, 0).Text() : std::string_view();
}

// Searches from the front, so the first of several equal names wins.
JsonValue JsonValue::operator[](std::string_view name) const noexcept {
  if (!IsObject()) return {};
  for (const JsonValue member : *this) {
    if (member.Key() == name) return member;
  }
  return {};
}

// Elements take up different numbers of nodes, so it has to walk from the first. Going through an
// array is cheaper with the iterator.
JsonValue JsonValue::operator[](size_t index) const noexcept {
  if (index >= Size()) return {};
  Iterator element = begin();
  while (index-- > 0) ++element;
  return *element;
}

// --- writing ---

void AppendJsonText(std::string& to, std::string_view text) {
  static constexpr char kHex[] = "0123456789abcdef";
  to += '"';
  // Start of the stretch not yet copied. Characters that need no escape are appended in one piece
  // when an escape or the end comes; bytes from 0x80 up pass unchanged.
  size_t begin = 0;
  for (size_t i = 0; i < text.size(); ++i) {
    const auto c = static_cast<unsigned char>(text[i]);
    if (c >= 0x20 && c != '"' && c != '\\') continue;
    to.append(text, begin, i - begin);
    begin = i + 1;
    switch (c) {
      case '"':
        to += "\\\"";
        break;
      case '\\':
        to += "\\\\";
        break;
      case '\n':
        to += "\\n";
        break;
      case '\r':
        to += "\\r";
        break;
      case '\t':
        to += "\\t";
        break;
      case '\b':
        to += "\\b";
        break;
      case '\f':
        to += "\\f";
        break;
      default:
        to += {'\\', 'u', '0', '0', kHex[c >> 4], kHex[c & 15]};
    }
  }
  to.append(text, begin);
  to += '"';
}

void JsonWriter::NewLine() {
  if (!_indented) return;
  _text += '\n';
  _text.append(static_cast<size_t>(_depth) * 2, ' ');
}

void JsonWriter::BeforeValue() {
  // No comma or line break goes before the outermost value, or before one that follows its key.
  if (!_afterKey && _depth > 0) {
    if (!_first) _text += ',';
    NewLine();
  }
  _afterKey = false;
  _first = false;
}

void JsonWriter::Open(char bracket) {
  // Comes before the depth grows, so the bracket is placed as an element of the surrounding
  // container.
  BeforeValue();
  _text += bracket;
  ++_depth;
  _first = true;
}

void JsonWriter::Close(char bracket) {
  --_depth;
  // An empty container closes on the same line, as [] or {}.
  if (!_first) NewLine();
  _text += bracket;
  // The closed container was itself an element of the surrounding one, so the next there needs a
  // comma.
  _first = false;
}

void JsonWriter::Key(std::string_view name) {
  BeforeValue();
  AppendJsonText(_text, name);
  _text += _indented ? ": " : ":";
  // Makes the next value follow the colon directly; BeforeValue clears it again.
  _afterKey = true;
}

// The text is added unchecked, so it has to be one complete JSON value.
void JsonWriter::Raw(std::string_view json) {
  BeforeValue();
  _text += json;
}

void JsonWriter::Text(std::string_view text) {
  BeforeValue();
  AppendJsonText(_text, text);
}

void JsonWriter::Bool(bool value) { Raw(value ? "true" : "false"); }
void JsonWriter::Null() { Raw("null"); }
void JsonWriter::Int(int64_t value) { Raw(std::to_string(value)); }
void JsonWriter::UInt(uint64_t value) { Raw(std::to_string(value)); }
// JSON has no infinity or NaN, so these are written as null.
void JsonWriter::Double(double value) { std::isfinite(value) ? Raw(NumberText(value)) : Null(); }
void JsonWriter::Float(float value) { std::isfinite(value) ? Raw(NumberText(value)) : Null(); }

}  // namespace engine
