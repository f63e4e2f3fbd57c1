#pragma once

#include "engine/scene/Component.h"

namespace engine {
class ParticleSystem;
}

namespace vantor {

// Lets clips play particles: they call ActivateParticles.
class ParticleActivator : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder& type);
  void OnWake() override;
  void ActivateParticles();

 private:
  engine::Ref<engine::ParticleSystem> targetParticleSystem;  // that of the same object unless data names another
};

}  // namespace vantor
