#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/input/Input.h"

namespace vantor {

// Whether something was typed, and the text has it in it, in any letters.
bool ContainsString(std::string_view text, std::string_view typed);
// An empty text is one empty piece.
std::vector<std::string> Split(std::string_view text, char separator);
// The key that writes a character on its own, on the keypad for digits; the superscript two shares that of the
// apostrophe. None for others.
engine::Key KeyOf(int character);

}  // namespace vantor
