/*
 * Makes the service for initial conditions known to the current type registry and then registers
 * the rewards that belong to it.
 */
#include "engine/types/Type.h"
#include "loadout/conditions/GameplayInitialConditionsRewardResource.h"
#include "loadout/conditions/GameplayInitialConditionsService.h"

namespace vantor {

void RegisterLoadoutConditionsTypes() {
  engine::TypeRegistry::Current().Add<GameplayInitialConditionsService>();
  RegisterInitialConditionRewards();
}

}  // namespace vantor
