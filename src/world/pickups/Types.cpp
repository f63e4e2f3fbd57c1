/*
 * Adds the entity components for rewards, upgrades, interactable things, respawning and tap
 * targets to the engine's current type registry from one function. Its three calls only group the
 * types by theme.
 */
#include "world/pickups/EntityRespawnable.h"
#include "world/pickups/EntityReward.h"
#include "world/pickups/EntityTapableTarget.h"
#include "world/pickups/EntityUpgrade.h"
#include "world/pickups/Interactables.h"
#include "world/pickups/RewardSpawners.h"

namespace vantor {

void RegisterWorldPickupsTypes() {
  engine::TypeRegistry& types = engine::TypeRegistry::Current();
  types.Add<EntityReward, EntityUpgrade, EntityWayRewardsSpawner, EntityDeathRewardSpawner>();
  types.Add<EntityInteractableArea, EntityInteractableParameterChange, EntityInteractableSpawner>();
  types.Add<EntityRespawnable, EntityTapableTarget>();
}

}  // namespace vantor
