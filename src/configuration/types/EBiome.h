/*
 * Declares the five biomes as an enum through the engine's macro.
 */
#pragma once

#include "engine/types/Enum.h"

namespace vantor {

ENGINE_ENUM(EBiome, DESERT, FOREST, VOLCANO, ICE, SWAMP);

}  // namespace vantor
