/*
 * Registers the fields of RenderSettings and Surroundings by name with the type system.
 */
#include "engine/picture/Surroundings.h"

#include "engine/types/Describe.h"

namespace engine {

void RenderSettings::Describe(TypeBuilder& type) {
  type.Class<RenderSettings>()
      .Field("fogColor", &RenderSettings::fogColor)
      .Field("fogStartDistance", &RenderSettings::fogStartDistance)
      .Field("fogEndDistance", &RenderSettings::fogEndDistance)
      .Field("skyColor", &RenderSettings::skyColor)
      .Field("ambientSky", &RenderSettings::ambientSky)
      .Field("ambientSide", &RenderSettings::ambientSide)
      .Field("ambientGround", &RenderSettings::ambientGround)
      .Field("ambientIntensity", &RenderSettings::ambientIntensity);
}

// OnEnable copies the settings as a whole, so a later change to this field takes effect through
// the component only when it is enabled again.
void Surroundings::Describe(TypeBuilder& type) {
  type.Class<Surroundings>().Base<Component>().Field("settings", &Surroundings::settings);
}

}  // namespace engine
