#pragma once

#include <cstdint>

#include "engine/sound/SoundSamples.h"

namespace engine {

struct SoundRecipe;

inline constexpr int kSynthesizerRate = 48000;

// How many moments the sound of a recipe takes; known without making it. Throws FormatError for a wrong recipe.
int64_t SynthesizedLength(const SoundRecipe& recipe);
// The same recipe always gives the same samples. From any thread.
SoundSamples Synthesize(const SoundRecipe& recipe);

}  // namespace engine
