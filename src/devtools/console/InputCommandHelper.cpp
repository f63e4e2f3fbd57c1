#include "devtools/console/InputCommandHelper.h"

#include <algorithm>

#include "core/values/StringExtensions.h"

namespace vantor {

bool ContainsString(std::string_view text, std::string_view typed) {
  const auto found = std::ranges::search(text, typed, [](char a, char b) { return LowerCased(a) == LowerCased(b); });
  return !typed.empty() && !found.empty();
}

std::vector<std::string> Split(std::string_view text, char separator) {
  std::vector<std::string> pieces;
  size_t begin = 0;
  for (size_t end; (end = text.find(separator, begin)) != std::string_view::npos; begin = end + 1) {
    pieces.emplace_back(text.substr(begin, end - begin));
  }
  pieces.emplace_back(text.substr(begin));
  return pieces;
}

engine::Key KeyOf(int character) {
  using engine::Key;
  const auto after = [character](Key first, char of) {
    return static_cast<Key>(static_cast<int>(first) + character - of);
  };
  if (character >= 'a' && character <= 'z') return after(Key::A, 'a');
  if (character >= '1' && character <= '9') return after(Key::Numpad1, '1');
  switch (character) {
    case '0':
      return Key::Numpad0;
    case '*':
      return Key::NumpadMultiply;
    case '+':
      return Key::NumpadPlus;
    case '-':
      return Key::Minus;
    case '=':
      return Key::Equals;
    case '[':
      return Key::LeftBracket;
    case ']':
      return Key::RightBracket;
    case '\\':
      return Key::Backslash;
    case ';':
      return Key::Semicolon;
    case '\'':
      return Key::Quote;
    case '`':
      return Key::Backquote;
    case ',':
      return Key::Comma;
    case '.':
      return Key::Period;
    case '/':
      return Key::Slash;
    case 178:
      return Key::Quote;
    default:
      return Key::None;
  }
}

}  // namespace vantor
