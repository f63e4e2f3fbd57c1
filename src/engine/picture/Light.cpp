/*
 * Turns colours into linear light and keeps a Light known to the current Rendering for as long as
 * it is enabled.
 */
#include "engine/picture/Light.h"

#include <cmath>

#include "engine/picture/Rendering.h"
#include "engine/types/Describe.h"

namespace engine {

Vector4 Linear(Color color, float times) {
  // Undoes the sRGB curve, straight up to 0.04045 and a power above it: 0.5 becomes about 0.214,
  // then `times` applies.
  const auto part = [times](float c) {
    return (c <= 0.04045f ? c / 12.92f : std::pow((c + 0.055f) / 1.055f, 2.4f)) * times;
  };
  return {part(color.r), part(color.g), part(color.b), 1};
}

void Light::Describe(TypeBuilder& type) {
  type.Class<Light>()
      .Base<Component>()
      .Field("color", &Light::_color)
      .Field("intensity", &Light::_intensity)
      .Field("shadowStrength", &Light::_shadowStrength)
      .Field("shadowDistance", &Light::_shadowDistance);
}

void Light::OnEnable() { Rendering::Current().Add(*this); }
void Light::OnDisable() { Rendering::Current().Remove(*this); }

}  // namespace engine
