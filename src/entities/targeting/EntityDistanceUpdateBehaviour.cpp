/*
 * Lets a component update while the best target of its query is near enough.
 */
#include "entities/targeting/EntityDistanceUpdateBehaviour.h"

#include "engine/types/Describe.h"
#include "entities/model/EntityComponent.h"

namespace vantor {

void EntityDistanceUpdateBehaviour::Describe(engine::TypeBuilder& type) {
  type.Class<EntityDistanceUpdateBehaviour>()
      .Base<UpdateBehaviourSO>()
      .Field("_targetBehaviours", &EntityDistanceUpdateBehaviour::_targetBehaviours)
      .Field("_distance", &EntityDistanceUpdateBehaviour::_distance)
      .Field("_targetBehaviourRequest", &EntityDistanceUpdateBehaviour::_targetBehaviourRequest);
}

bool EntityDistanceUpdateBehaviour::ShouldUpdate(EntityComponent& component, UpdateCounter&) const {
  // Just the entity is filled in here; position, direction and the absent range stay as the field
  // has them.
  const auto targets = _targetBehaviours.TryGettingTarget(_targetBehaviourRequest.Entity(&component.Controller()));
  // Compares squares to spare a square root; no target means no update.
  return !targets.empty() &&
         (component.Position() - targets.front()->TargetPosition()).SquaredLength() <= _distance * _distance;
}

}  // namespace vantor
