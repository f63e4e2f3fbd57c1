#pragma once

#include "engine/types/ValueTypes.h"

namespace vantor {

// A part of the document that its reader maps onto a record later, when he knows which.
struct JsonText {
  std::string text = "{}";
};

}  // namespace vantor

template <>
struct engine::ValueTypeFor<vantor::JsonText> : PlainType<vantor::JsonText> {
  std::string Name() const override { return "JSON"; }
  bool Read(void* value, const JsonValue& from, ReadContext& context) const override;
  void Write(const void* value, JsonWriter& to) const override;
};
