#pragma once

#include "engine/scene/Component.h"

namespace engine {

// The ears: sounds with a place are heard from this object. Of several, the one that was enabled last listens.
class AudioListener : public Component {
 public:
  static void Describe(TypeBuilder& type);
  void OnEnable() override;
  void OnDisable() override;
};

}  // namespace engine
