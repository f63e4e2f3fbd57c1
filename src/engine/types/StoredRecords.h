#pragma once

#include "engine/types/Type.h"

namespace engine {

// Reads a record that was stored as a whole. Other than RecordFromJson it throws FormatError for a value of a wrong
// kind, too: left out, it would be lost when the record is stored again.
void RecordFromStored(const TypeInfo& type, void* record, std::string text);

template <class T>
T FromStored(std::string text) {
  T record;
  RecordFromStored(TypeInfoOf<T>(), &record, std::move(text));
  return record;
}

}  // namespace engine
