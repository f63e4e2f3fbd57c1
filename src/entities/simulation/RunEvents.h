#pragma once

// Events of the run on the event bus, which link entities and screens.
namespace vantor {

// How strongly the screen shows that the train is about to fall, from 0 to 1.
struct LowHealthOverlayVisiblityChanged {
  float visibility = 0;
};

// The screen shows a hit.
struct DamageOverlayEffectApplied {
  float intensity = 0;
};

// The player gives the run up.
struct GameQuit {};

}  // namespace vantor
