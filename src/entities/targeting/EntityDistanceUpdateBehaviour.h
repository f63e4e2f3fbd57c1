#pragma once

#include "entities/model/UpdateBehaviours.h"
#include "entities/targeting/TargetBehaviourContainer.h"

namespace vantor {

// Only near the best target of a query.
class EntityDistanceUpdateBehaviour : public UpdateBehaviourSO {
 public:
  static void Describe(engine::TypeBuilder& type);
  bool ShouldUpdate(EntityComponent& component, UpdateCounter& counter) const override;

 private:
  TargetBehaviourContainer _targetBehaviours;
  float _distance = 0;
  TargetBehaviourRequest _targetBehaviourRequest;
};

}  // namespace vantor
