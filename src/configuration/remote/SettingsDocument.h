#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "engine/content/DataAsset.h"

namespace engine {
class JsonDocument;
class JsonValue;
}  // namespace engine

namespace vantor {

// A settings document that comes with the game: an object with a section for each reader, in a file
// "Name.settings.json".
class SettingsDocument : public engine::DataAsset {
 public:
  static void Describe(engine::TypeBuilder& type);
  // Throws FormatError for malformed text and for what is no object.
  static engine::Ptr<SettingsDocument> Parse(std::string text);

  const std::shared_ptr<const engine::JsonDocument>& Json() const { return _json; }

 private:
  std::shared_ptr<const engine::JsonDocument> _json;
};

using TellMistakeAt = std::function<void(const std::string& path, const std::string& message)>;

// Tells what in an object the given records would pass over: members that none of them has, and values of a wrong kind.
void CheckMembers(const engine::JsonValue& object, const std::vector<const engine::TypeInfo*>& records,
                  const std::string& path, const TellMistakeAt& tell);

}  // namespace vantor
