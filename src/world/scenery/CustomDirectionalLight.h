#pragma once

#include "engine/scene/Component.h"

namespace engine {
class Light;
}

namespace vantor {

// Tells the light of its object to the game's own shaders, as _CustomLightDirection and _CustomLightColor.
class CustomDirectionalLight : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder& type);
  void OnEnable() override;
  void OnFrame() override;
  void OnDisable() override;

 private:
  engine::Ref<engine::Light> _light;
};

}  // namespace vantor
