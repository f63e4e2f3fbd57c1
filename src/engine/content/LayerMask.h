#pragma once

#include "engine/types/ValueTypes.h"

namespace engine {

// A set of layers. In data it is a list of their names or numbers, or one number with a bit for each layer; -1 is all.
struct LayerMask {
  uint32_t bits = 0;

  bool Contains(int layer) const noexcept { return (bits >> (layer & 31) & 1) != 0; }
  friend bool operator==(LayerMask, LayerMask) = default;
};
inline constexpr LayerMask kAllLayers{~0u};

template <>
struct ValueTypeFor<LayerMask> : PlainType<LayerMask> {
  std::string Name() const override { return "set of layers"; }
  bool Read(void* value, const JsonValue& from, ReadContext& context) const override;
  void Write(const void* value, JsonWriter& to) const override;
};

}  // namespace engine
