#pragma once

#include "engine/types/ValueTypes.h"

namespace vantor {

// A colour that data tells as "#RRGGBB" or "#RRGGBBAA". Without one it is clear, and so it is, after a word to the log,
// when the text is no colour.
struct ColorText {
  operator engine::Color() const { return color; }
  engine::Color color = engine::kClear;
};

}  // namespace vantor

template <>
struct engine::ValueTypeFor<vantor::ColorText> : PlainType<vantor::ColorText> {
  std::string Name() const override { return "color text"; }
  bool Read(void* value, const JsonValue& from, ReadContext& context) const override;
  void Write(const void* value, JsonWriter& to) const override;
};
