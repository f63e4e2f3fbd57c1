#pragma once

#include <optional>
#include <string>

#include "core/json/JSONNode.h"

namespace engine {
class TypeBuilder;
}

namespace vantor {

// A JSON value as a field of a stored record, which has it as a text.
class SerializableJSONNode {
 public:
  static void Describe(engine::TypeBuilder& type);

  SerializableJSONNode() { Read(); }
  explicit SerializableJSONNode(std::optional<std::string> json) { SetJson(std::move(json)); }
  static SerializableJSONNode FromJSONNode(const JSONNode& node);

  const std::optional<std::string>& Json() const noexcept { return _json; }
  void SetJson(std::optional<std::string> json);

  const JSONNode& ToJSONNode() const noexcept { return _cachedJSON; }
  operator const JSONNode&() const noexcept { return _cachedJSON; }
  std::string ToString() const { return _json.value_or(""); }
  bool IsNull() const noexcept { return _cachedJSON == nullptr; }

 private:
  void Read();

  std::optional<std::string> _json;
  JSONNode _cachedJSON;
};

}  // namespace vantor
