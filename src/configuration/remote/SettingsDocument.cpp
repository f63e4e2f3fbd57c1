/*
 * Parses settings documents and finds what their readers would pass over. CheckMembers looks each
 * member up in all records at once and hands the field types it found to CheckValue, which calls
 * CheckMembers again for nested objects and itself for list elements. Mistakes go to the callback
 * with a path such as "abTests[0].groups".
 */
#include "configuration/remote/SettingsDocument.h"

#include "engine/base/Format.h"
#include "engine/types/Describe.h"
#include "engine/types/Json.h"
#include "engine/types/ValueTypes.h"

namespace vantor {

using engine::JsonValue;
using engine::ValueType;

void SettingsDocument::Describe(engine::TypeBuilder& type) { type.Class<SettingsDocument>().Base<engine::DataAsset>(); }

engine::Ptr<SettingsDocument> SettingsDocument::Parse(std::string text) {
  auto document = engine::New<SettingsDocument>();
  document->_json = std::make_shared<const engine::JsonDocument>(std::move(text), engine::JsonLimits{.comments = true});
  if (!document->_json->Root().IsObject()) throw engine::FormatError("A settings document is an object.");
  return document;
}

namespace {

// Passes the problems of one read on to the callback, under the path of the value being read. It
// keeps references only, so it must not outlive that call.
class WrongKinds : public engine::ReadContext {
 public:
  WrongKinds(const std::string& path, const TellMistakeAt& tell) : _path(path), _tell(tell) {}
  void Problem(const JsonValue&, const std::string& message) override { _tell(_path, message); }
  bool IsStrict() const override { return true; }

 private:
  const std::string& _path;
  const TellMistakeAt& _tell;
};

// Takes several types because more than one record may have a field of this name. Without types it
// does nothing, so an unknown member is told once and not searched further.
void CheckValue(const JsonValue& value, const std::vector<const ValueType*>& types, const std::string& path,
                const TellMistakeAt& tell) {
  std::vector<const engine::TypeInfo*> records;
  std::vector<const ValueType*> elements;
  for (const ValueType* type : types) {
    const auto* optional = dynamic_cast<const engine::OptionalType*>(type);
    // A null stays with the optional type itself, whose element might refuse it.
    if (optional != nullptr && !value.IsNull()) type = optional->Element();
    if (value.IsObject() && dynamic_cast<const engine::RecordType*>(type) != nullptr) {
      records.push_back(type->Record());
    } else if (value.IsArray() && dynamic_cast<const engine::ListType*>(type) != nullptr) {
      elements.push_back(type->Element());
    } else {
      WrongKinds context(path, tell);
      // The value read is thrown away at once; only the problems reported on the way matter.
      type->Read(type->New().get(), value, context);
    }
  }
  // The records are checked together, so a member counts as unread only if none of them has it.
  if (!records.empty()) CheckMembers(value, records, path, tell);
  if (elements.empty()) return;
  int place = 0;
  for (const JsonValue element : value) {
    CheckValue(element, elements, engine::Format("{0}[{1}]", path, place++), tell);
  }
}

}  // namespace

void CheckMembers(const JsonValue& object, const std::vector<const engine::TypeInfo*>& records, const std::string& path,
                  const TellMistakeAt& tell) {
  for (const JsonValue member : object) {
    const std::string memberPath = path + (path.empty() ? "" : ".") + std::string(member.Key());
    std::vector<const ValueType*> types;
    for (const engine::TypeInfo* record : records) {
      // Only the field's type is wanted, so there is no record to look in.
      void* none = nullptr;
      if (const engine::FieldInfo* field = record->FindField(member.Key(), none)) types.push_back(field->type);
    }
    if (types.empty()) tell(memberPath, "Nobody reads this.");
    CheckValue(member, types, memberPath, tell);
  }
}

}  // namespace vantor
