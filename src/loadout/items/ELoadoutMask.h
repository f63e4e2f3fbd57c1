#pragma once

#include "engine/types/Enum.h"

namespace vantor {

// Kinds of things that a train takes along; several at once.
ENGINE_ENUM(ELoadoutMask, NONE = 0, WAGON = 1, ABILITY = 2, PERK = 4, WEAPON = 8, SPAWNABLE = 16, ALL = 31);

constexpr ELoadoutMask operator|(ELoadoutMask a, ELoadoutMask b) {
  return static_cast<ELoadoutMask>(static_cast<int>(a) | static_cast<int>(b));
}
constexpr ELoadoutMask& operator|=(ELoadoutMask& a, ELoadoutMask b) { return a = a | b; }
constexpr bool Has(ELoadoutMask mask, ELoadoutMask kind) {
  return (static_cast<int>(mask) & static_cast<int>(kind)) != 0;
}

}  // namespace vantor
