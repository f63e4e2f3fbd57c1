#pragma once

#include <string>

namespace vantor {

// "Open menu" becomes "open_menu". Other signs stay.
std::string ToLowerSnakeCase(std::string text);

}  // namespace vantor
