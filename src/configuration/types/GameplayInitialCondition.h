#pragma once

#include "engine/types/Enum.h"

namespace vantor {

// What a run starts with.
ENGINE_ENUM(GameplayInitialCondition, Unknown, InitialPerks, FreeRerolls, MaxRespawns, InitialEnergy);

}  // namespace vantor
