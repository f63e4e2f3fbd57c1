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
  static constexpr std::pair<int, Key> kSigns[] = {
      {'0', Key::Numpad0},   {'*', Key::NumpadMultiply}, {'+', Key::NumpadPlus},   {'-', Key::Minus},
      {'=', Key::Equals},    {'[', Key::LeftBracket},    {']', Key::RightBracket}, {'\\', Key::Backslash},
      {';', Key::Semicolon}, {'\'', Key::Quote},         {'`', Key::Backquote},    {',', Key::Comma},
      {'.', Key::Period},    {'/', Key::Slash},          {178, Key::Quote}};
  const auto after = [character](Key first, char of) {
    return static_cast<Key>(static_cast<int>(first) + character - of);
  };
  if (character >= 'a' && character <= 'z') return after(Key::A, 'a');
  if (character >= '1' && character <= '9') return after(Key::Numpad1, '1');
  const auto sign = std::ranges::find(kSigns, character, &std::pair<int, Key>::first);
  return sign != std::end(kSigns) ? sign->second : Key::None;
}

}  // namespace vantor
