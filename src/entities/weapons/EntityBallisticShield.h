#pragma once

#include "entities/model/EntityComponent.h"
#include "entities/targeting/TargetBehaviourContainer.h"

namespace vantor {

// Its object sits on the first target.
class EntityBallisticShield : public EntityComponent {
 public:
  static void Describe(engine::TypeBuilder& type);
  void OnUpdate() override;

 private:
  TargetBehaviourContainer _target;
};

}  // namespace vantor
