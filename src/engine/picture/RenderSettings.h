#pragma once

#include "engine/base/Math.h"

namespace engine {

class TypeBuilder;

// What surrounds a scene: air, sky and the light that comes from everywhere.
struct RenderSettings {
  static RenderSettings& Current();
  static void Describe(TypeBuilder& type);

  // Everything fades to this colour between the two distances from the camera. The sky begins with it at the horizon.
  Color fogColor{0.78f, 0.83f, 0.85f, 1};
  float fogStartDistance = 40, fogEndDistance = 120;
  Color skyColor{0.36f, 0.60f, 0.86f, 1};

  // Light from above, from the sides and from below.
  Color ambientSky{0.69f, 0.72f, 0.92f, 1}, ambientSide{0.89f, 0.80f, 0.82f, 1}, ambientGround{0.54f, 0.44f, 0.44f, 1};
  float ambientIntensity = 1;
};

}  // namespace engine
