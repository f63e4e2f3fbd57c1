#pragma once

#include "engine/base/Math.h"

namespace engine {

// The air of a scene.
struct RenderSettings {
  static RenderSettings& Current();

  // Everything fades to this colour between the two distances from the camera. The sky begins with it at the horizon.
  Color fogColor{0.78f, 0.83f, 0.85f, 1};
  float fogStartDistance = 40, fogEndDistance = 120;
};

}  // namespace engine
