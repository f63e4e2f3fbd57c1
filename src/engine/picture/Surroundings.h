#pragma once

#include "engine/picture/RenderSettings.h"
#include "engine/scene/Component.h"

namespace engine {

// Gives a scene its air, sky and light from everywhere: they hold from the moment when it is enabled.
class Surroundings : public Component {
 public:
  static void Describe(TypeBuilder& type);
  void OnEnable() override { RenderSettings::Current() = settings; }

  RenderSettings settings;
};

}  // namespace engine
