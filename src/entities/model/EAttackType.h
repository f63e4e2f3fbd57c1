#pragma once

#include "engine/types/Enum.h"

namespace vantor {

// How something was done to an entity; several can be true at once.
ENGINE_ENUM(EAttackType, Unknown = 0, Editor = 1, Melee = 2, Projectile = 4, AOE = 8, Effect = 16, Ramming = 32,
            SelfDamage = 64);

constexpr EAttackType operator|(EAttackType a, EAttackType b) {
  return static_cast<EAttackType>(static_cast<int>(a) | static_cast<int>(b));
}
constexpr EAttackType operator&(EAttackType a, EAttackType b) {
  return static_cast<EAttackType>(static_cast<int>(a) & static_cast<int>(b));
}

}  // namespace vantor
