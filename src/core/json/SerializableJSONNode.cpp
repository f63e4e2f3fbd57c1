/*
 * Keeps a JSON value as an optional text, the only stored field, beside the node that Read derives
 * from it. SetJson and the reading of a record both end in Read, so the node follows the text.
 */
#include "core/json/SerializableJSONNode.h"

#include "core/json/JSONCell.h"
#include "core/values/StringExtensions.h"
#include "engine/types/Describe.h"

namespace vantor {

void SerializableJSONNode::Describe(engine::TypeBuilder& type) {
  type.Class<SerializableJSONNode>("Zelkor.Json.SerializableJSONNode")
      .Field("_json", &SerializableJSONNode::_json)
      .AfterRead(&SerializableJSONNode::Read);
}

SerializableJSONNode SerializableJSONNode::FromJSONNode(const JSONNode& node) {
  SerializableJSONNode made;
  if (node != nullptr) made._json = node.Value();
  // The kind comes from the node here; it isn't derived from the text until Read runs.
  made._cachedJSON = node;
  return made;
}

void SerializableJSONNode::SetJson(std::optional<std::string> json) {
  _json = std::move(json);
  Read();
}

void SerializableJSONNode::Read() {
  if (!_json) {
    _cachedJSON = JSONNull();
  } else if (_json->starts_with('{') || _json->starts_with('[')) {
    // The first character decides: "[1]" is parsed, but " [1]" stays a text.
    _cachedJSON = JSONNode::Parse(*_json);
  } else if (const auto number = ParseNumber(*_json)) {
    _cachedJSON = *number;
  } else if (EqualsIgnoringCase(*_json, "true") || EqualsIgnoringCase(*_json, "false")) {
    _cachedJSON = EqualsIgnoringCase(*_json, "true");
  } else {
    _cachedJSON = *_json;
  }
}

}  // namespace vantor
