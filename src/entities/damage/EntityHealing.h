#pragma once

#include "entities/model/EntityComponent.h"
#include "entities/targeting/TargetBehaviourContainer.h"

namespace vantor {

// At the end of its life the entity gives its HEALING to another one.
class EntityHealing : public EntityComponent {
 public:
  static void Describe(engine::TypeBuilder& type);
  void OnReset(bool isBeingDestroyed) override;

 private:
  TargetBehaviourContainer _target;
};

}  // namespace vantor
