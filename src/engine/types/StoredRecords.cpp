/*
 * Parses a text that must be a JSON object and reads it over the record, turning the first problem
 * reported into a FormatError.
 */
#include "engine/types/StoredRecords.h"

#include "engine/types/Json.h"
#include "engine/types/ValueTypes.h"

namespace engine {

namespace {

// IsStrict stays false, so a member that no field has isn't a mistake here.
struct ExactContext : ReadContext {
  void Problem(const JsonValue& at, const std::string& message) override {
    // The message starts with the member's name where there is one.
    throw FormatError(at.Key().empty() ? message : std::string(at.Key()) + ": " + message);
  }
};

}  // namespace

void RecordFromStored(const TypeInfo& type, void* record, std::string text) {
  const JsonDocument document(std::move(text));
  if (!document.Root().IsObject()) throw FormatError("The JSON text holds no object.");
  ExactContext context;
  ReadFields(type, record, document.Root(), context);
}

}  // namespace engine
