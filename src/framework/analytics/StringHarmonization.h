#pragma once

#include <string>

namespace Zelkor::Analytics::StringHarmonization {

// "Open menu" becomes "open_menu". Other signs stay.
std::string ToLowerSnakeCase(std::string text);

}  // namespace Zelkor::Analytics::StringHarmonization
