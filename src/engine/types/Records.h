#pragma once

#include "engine/types/Type.h"

// Records as JSON, by the names of their fields. Reading over an existing record leaves alone what the text doesn't
// name; nested records are merged, lists are replaced, unknown members are ignored. Writing keeps the declared order
// and gives the same text for the same values, so that callers can compare texts to see changes.
namespace engine {

std::string RecordToJson(const TypeInfo& type, const void* record, bool indented = false);
// Throws FormatError for malformed text, before the record is touched.
void RecordFromJson(const TypeInfo& type, void* record, std::string text);

// {"value": ...}: gives a value that is no record a record of its own.
template <class T>
struct ValueRecord {
  T value{};
  static void Describe(TypeBuilder& type);  // defined in Describe.h
};

template <class T>
std::string ToJson(const T& record, bool indented = false) {
  return RecordToJson(TypeInfoOf<T>(), &record, indented);
}
template <class T>
void FromJsonOver(std::string text, T& record) {
  RecordFromJson(TypeInfoOf<T>(), &record, std::move(text));
}
template <class T>
T FromJson(std::string text) {
  T record;
  FromJsonOver(std::move(text), record);
  return record;
}

}  // namespace engine
