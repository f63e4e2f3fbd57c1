#pragma once

#include "entities/model/EntityComponent.h"
#include "entities/targeting/TargetBehaviourContainer.h"

namespace vantor {

// Sets a parameter of the entity as soon as there is a target. It stays so.
class EntityRangeModifier : public EntityComponent {
 public:
  static void Describe(engine::TypeBuilder& type);
  void OnUpdate() override;

 private:
  TargetBehaviourContainer _targetBehaviour;
  EntityParameter _parameter;
  float _overrideValue = 0;
};

}  // namespace vantor
