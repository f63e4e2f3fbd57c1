/*
 * Passes the light of one object on to shaders through global values. Enabling fetches the light
 * and raises a flag, each frame renews direction and colour, and disabling lowers the flag again
 * but leaves the last two vectors as they were.
 */
#include "world/scenery/CustomDirectionalLight.h"

#include "engine/picture/Light.h"
#include "engine/picture/ShaderValues.h"
#include "engine/scene/SceneObject.h"
#include "engine/types/Describe.h"

namespace vantor {

void CustomDirectionalLight::Describe(engine::TypeBuilder& type) {
  type.Class<CustomDirectionalLight>().Base<engine::Component>().Requires<engine::Light>();
}

void CustomDirectionalLight::OnEnable() {
  _light = Get<engine::Light>();
  engine::ShaderGlobals::Current().SetInt("_UseCustomLight", 1);
}
void CustomDirectionalLight::OnDisable() { engine::ShaderGlobals::Current().SetInt("_UseCustomLight", 0); }

void CustomDirectionalLight::OnFrame() {
  // Shaders get the direction towards the light: a lamp that shines straight down gives (0, 1, 0).
  const engine::Vector3 direction = -Transform().Forward();
  engine::ShaderGlobals& globals = engine::ShaderGlobals::Current();
  globals.SetVector("_CustomLightDirection", {direction.x, direction.y, direction.z, 0});
  globals.SetVector("_CustomLightColor", engine::Linear(_light->Color(), _light->Intensity()));
}

}  // namespace vantor
