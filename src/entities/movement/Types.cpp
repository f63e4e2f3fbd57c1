#include "entities/movement/Types.h"

#include "entities/movement/EntityMovement.h"
#include "entities/movement/EntityNavmeshTarget.h"
#include "entities/movement/EntityRotationToTarget.h"
#include "entities/movement/EntityVehicleAgentRotation.h"
#include "entities/movement/MovementBehaviours.h"

namespace vantor {

void RegisterEntitiesMovementTypes() {
  engine::TypeRegistry& types = engine::TypeRegistry::Current();
  types.Add<NavMeshAgentWrapper, EntityMovement, EntityRotationToTarget, EntityVehicleAgentRotation>();
  types.Add<EntityNavmeshTarget, EntityWeight>();
  types.Add<MovementBehaviourSO, KeepDistanceMovementBehaviourSO, KeepOffsetMovementBehaviourSO,
            PredictiveMovementBehaviourSO>();
}

}  // namespace vantor
