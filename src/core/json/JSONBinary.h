#pragma once

#include <filesystem>
#include <string>
#include <string_view>

#include "core/json/JSONNode.h"

// Trees in a binary form, which is read without parsing.
namespace vantor {

std::string Serialize(const JSONNode& node);
// Throws FormatError when the bytes are no tree.
JSONNode Deserialize(std::string_view bytes);

void SaveToFile(const JSONNode& node, const std::filesystem::path& file);
JSONNode LoadFromFile(const std::filesystem::path& file);
std::string SaveToBase64(const JSONNode& node);
JSONNode LoadFromBase64(std::string_view text);

}  // namespace vantor
