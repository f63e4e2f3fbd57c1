#include <array>
#include <charconv>

#include "core/json/JSONCell.h"
#include "core/values/StringExtensions.h"
#include "engine/base/Error.h"
#include "engine/base/NumberText.h"
#include "engine/base/Utf8.h"

namespace vantor {

namespace {

[[noreturn]] void Fail(const char* message) { throw engine::FormatError(std::string("JSON Parse: ") + message); }

// The characters of ASCII without a meaning, between quotes and outside.
constexpr std::array<bool, 256> Without(std::string_view meaning) {
  std::array<bool, 256> plain{};
  for (size_t c = 0; c < 0x80; ++c) plain[c] = meaning.find(static_cast<char>(c)) == std::string_view::npos;
  return plain;
}
constexpr auto kText = Without("\"\\\r\n");
constexpr auto kWord = Without("\"\\\r\n\t {}[],:");

// A piece of the text that is read. It is copied only when it isn't in one piece there.
class Token {
 public:
  std::string_view Text() const noexcept { return _copied ? std::string_view(_copy) : _piece; }
  void Clear() noexcept {
    _piece = {};
    _copied = false;
  }
  void Append(std::string_view piece) {
    if (!_copied && _piece.data() + _piece.size() == piece.data()) {
      _piece = {_piece.data(), _piece.size() + piece.size()};
    } else if (!_copied && _piece.empty()) {
      _piece = piece;
    } else {
      Copy() += piece;
    }
  }
  // For what doesn't stand in the text as it is.
  std::string& Copy() {
    if (!_copied) _copy = _piece;
    _copied = true;
    return _copy;
  }

 private:
  std::string_view _piece;
  std::string _copy;
  bool _copied = false;
};

// Builds containers as brackets open and close, whichever kind the closing ones are of.
class JSONReader {
 public:
  explicit JSONReader(std::string_view text) : _at(text.data()), _end(text.data() + text.size()) {}

  JSONNode Read() {
    while (_at != _end) {
      if (_inQuotes) {
        Quoted();
      } else {
        Unquoted();
      }
    }
    if (_inQuotes) Fail("Quotation marks seems to be messed up.");
    return Current();
  }

  // What a text in quotes stands for; the plain text between them when it has bare quotes of its own.
  std::string Unwrapped() {
    const std::string_view inside(_at + 1, _end - 1);
    Unquoted();
    while (_inQuotes && _at != _end) Quoted();
    return std::string(_at == _end && !_inQuotes ? _token.Text() : inside);
  }

 private:
  // The innermost open container; after the last bracket the one that it closed.
  const JSONNode& Current() const noexcept { return _open.empty() ? _closed : _open.back(); }

  void Quoted() {
    switch (*_at) {
      case '"':
        _inQuotes = false;
        ++_at;
        break;
      case '\\':
        ++_at;
        Escape();
        break;
      case '\r':
      case '\n':
        ++_at;
        break;
      default:
        Plain(kText);
    }
  }

  void Unquoted() {
    const char* begin = _at++;
    switch (*begin) {
      case '"':
        _inQuotes = true;
        _quoted = true;
        break;
      case '{':
        Open(JSONObject());
        break;
      case '[':
        Open(JSONArray());
        break;
      case '}':
      case ']':
        Close();
        break;
      case ',':
        AddElement();
        Next();
        break;
      case ':':
        std::swap(_name, _token);
        _token.Clear();
        _quoted = false;
        break;
      case ' ':
      case '\t':
      case '\r':
      case '\n':
        break;
      case '\\':  // goes together with the character after it
        if (_at == _end) Fail("An escape has no end.");
        Character();
        break;
      default:
        --_at;
        Plain(kWord);
    }
  }

  // Characters that stand for themselves.
  void Plain(const std::array<bool, 256>& plain) {
    const char* begin = _at;
    while (_at != _end && plain[static_cast<unsigned char>(*_at)]) ++_at;
    _token.Append(_at != begin ? std::string_view(begin, _at) : Character());
  }

  // The character here. What isn't UTF-8 is the replacement character.
  std::string_view Character() {
    const std::string_view rest(_at, _end);
    size_t length = 0;
    const char32_t character = engine::NextCharacter(rest, length);
    _at += length;
    return character == 0xFFFD ? "\uFFFD" : rest.substr(0, length);
  }

  void Escape() {
    constexpr std::string_view kLetters = "trnbf", kMeant = "\t\r\n\b\f";
    if (_at == _end) Fail("An escape has no end.");
    if (*_at == 'u') {
      ++_at;
      engine::AppendCharacter(_token.Copy(), EscapedCharacter());
    } else if (const size_t letter = kLetters.find(*_at); letter != std::string_view::npos) {
      ++_at;
      _token.Copy() += kMeant[letter];
    } else {
      _token.Append(Character());
    }
  }

  char32_t Hexadecimal() {
    unsigned code = 0;
    if (_end - _at < 4 || std::from_chars(_at, _at + 4, code, 16).ptr != _at + 4) Fail("An escape has no four digits.");
    _at += 4;
    return code;
  }

  // Characters beyond U+FFFF are written as pairs of surrogates.
  char32_t EscapedCharacter() {
    const char32_t first = Hexadecimal();
    const char* behind = _at;
    if (first < 0xD800 || first > 0xDBFF || !std::string_view(_at, _end).starts_with("\\u")) return first;
    _at += 2;
    const char32_t second = Hexadecimal();
    if (second >= 0xDC00 && second <= 0xDFFF) return 0x10000 + ((first - 0xD800) << 10) + (second - 0xDC00);
    _at = behind;
    return first;
  }

  void Open(JSONNode container) {
    if (_open.size() == JSONNode::kMaxDepth) Fail("Too many nested containers.");
    Current().Add(_name.Text(), container);
    _open.push_back(std::move(container));
    Next();
  }

  void Close() {
    if (_open.empty()) Fail("Too many closing brackets");
    AddElement();
    Next();
    _closed = std::move(_open.back());
    _open.pop_back();
  }

  void Next() noexcept {
    _name.Clear();
    _token.Clear();
    _quoted = false;
  }

  void AddElement() {
    const std::string_view text = _token.Text();
    if (text.empty() && !_quoted) return;
    if (Current() == nullptr) Fail("A value stands outside of every container.");
    Current().Add(_name.Text(), _quoted ? JSONNode(text) : Word(text));
  }

  static JSONNode Word(std::string_view text) {
    if (const auto number = engine::ParseDouble(text)) return *number;
    if (EqualsIgnoringCase(text, "true")) return true;
    if (EqualsIgnoringCase(text, "false")) return false;
    if (EqualsIgnoringCase(text, "null")) return nullptr;
    return text;
  }

  const char* _at;
  const char* _end;
  std::vector<JSONNode> _open;
  JSONNode _closed;
  Token _name, _token;
  bool _inQuotes = false;
  bool _quoted = false;  // the token has quotes, so it is a text even when it is empty
};

}  // namespace

JSONNode JSONNode::Parse(std::string_view text) {
  if (text.size() > kMaxTextSize) Fail("The text is too long.");
  // A document may have been stored as a text itself.
  const bool wrapped = text.size() > 1 && text.starts_with('"') && text.ends_with('"');
  return wrapped ? JSONReader(JSONReader(text).Unwrapped()).Read() : JSONReader(text).Read();
}

}  // namespace vantor
