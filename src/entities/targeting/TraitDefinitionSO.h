#pragma once

#include "entities/model/Trait.h"
#include "entities/targeting/TargetBehaviourContainer.h"

namespace vantor {

// A trait that acts on whom a query finds.
class TraitDefinitionSO : public ATraitDefinition {
 public:
  static void Describe(engine::TypeBuilder& type);
  const TargetBehaviourContainer& TargetBehaviour() const noexcept { return _targetBehaviour; }
  engine::Ptr<ATraitTargets> MakeTargets(EntityController& owner) const override;

 private:
  TargetBehaviourContainer _targetBehaviour;
};

}  // namespace vantor
