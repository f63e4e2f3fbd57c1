#pragma once

#include "engine/base/Random.h"

namespace engine {

// What all particles, trails and beams share.
struct Particles {
  static Particles& Current();

  // Holds everything that follows game time, for as long as the game stands still.
  bool paused = false;
  // Their own, so that how the game looks never changes how it goes.
  Random random{1};
};

}  // namespace engine
