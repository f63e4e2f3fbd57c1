#pragma once

#include "engine/scene/Component.h"

namespace engine {
class Collider;
}

namespace vantor {

// The colliders in its object are there for walkers' ground alone: they are on while it is enabled, which is while that
// ground is built.
class DisableNavColliders : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder& type);
  void OnWake() override;
  void OnEnable() override { Switch(true); }
  void OnDisable() override { Switch(false); }

 private:
  void Switch(bool on);
  std::vector<engine::Ref<engine::Collider>> _colliders;
};

}  // namespace vantor
