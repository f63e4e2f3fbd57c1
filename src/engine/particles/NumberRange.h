#pragma once

#include "engine/types/ValueTypes.h"

namespace engine {

// From which numbers are drawn. In data it is [1, 2], or 1 for always the same.
struct NumberRange {
  float min = 0, max = 0;
  constexpr NumberRange() = default;
  constexpr NumberRange(float value) : min(value), max(value) {}
  constexpr NumberRange(float min, float max) : min(min), max(max) {}
  friend constexpr bool operator==(NumberRange, NumberRange) = default;
};

template <>
struct ValueTypeFor<NumberRange> : PlainType<NumberRange> {
  std::string Name() const override { return "range"; }
  bool Read(void* value, const JsonValue& from, ReadContext& context) const override;
  void Write(const void* value, JsonWriter& to) const override;
};

}  // namespace engine
