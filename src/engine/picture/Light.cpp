#include "engine/picture/Light.h"

#include "engine/picture/Rendering.h"
#include "engine/types/Describe.h"

namespace engine {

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
