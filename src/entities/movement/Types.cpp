/*
 * Adds the movement components and movement behaviour assets to the type registry that is current
 * when the function is called. A new type of this kind needs its place in one of these lists as
 * well as its own Describe.
 */
#include "entities/movement/EntityMovement.h"
#include "entities/movement/EntityNavMeshJumper.h"
#include "entities/movement/EntityNavmeshTarget.h"
#include "entities/movement/EntityRailsMovement.h"
#include "entities/movement/EntityRailsSlopeEffectApplier.h"
#include "entities/movement/EntityRailwayObstacle.h"
#include "entities/movement/EntityRailwayPickable.h"
#include "entities/movement/EntityRotationToTarget.h"
#include "entities/movement/EntityVehicleAgentRotation.h"
#include "entities/movement/MovementBehaviours.h"
#include "entities/movement/RailwayDependentFollower.h"

namespace vantor {

void RegisterEntitiesMovementTypes() {
  engine::TypeRegistry& types = engine::TypeRegistry::Current();
  types.Add<NavMeshAgentWrapper, EntityMovement, EntityRotationToTarget, EntityVehicleAgentRotation>();
  types.Add<EntityNavMeshJumper, EntityNavmeshTarget, EntityWeight>();
  types.Add<EntityRailsMovement, EntityRailsSlopeEffectApplier, RailwayDependentFollower>();
  types.Add<EntityRailwayPickable, EntityRailwayObstacle>();
  // The base class stands in the list too, since it is not abstract: its own Steer serves entities
  // that go straight to the target.
  types.Add<MovementBehaviourSO, KeepDistanceMovementBehaviourSO, KeepOffsetMovementBehaviourSO,
            PredictiveMovementBehaviourSO>();
}

}  // namespace vantor
