#pragma once

#include <optional>
#include <string>
#include <string_view>

namespace engine {

// Bytes as letters of the standard alphabet, padded with "=".
std::string ToBase64(std::string_view bytes);
// None when the text isn't that. Blanks and line breaks don't count.
std::optional<std::string> FromBase64(std::string_view text);

}  // namespace engine
