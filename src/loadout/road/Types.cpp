/*
 * Registers the train road's service as a type and its bonuses as rewards.
 */
#include "engine/types/Type.h"
#include "loadout/road/TrainRoadRewardResource.h"
#include "loadout/road/TrainRoadService.h"

namespace vantor {

void RegisterLoadoutRoadTypes() {
  engine::TypeRegistry::Current().Add<TrainRoadService>();
  RegisterTrainRoadRewards();
}

}  // namespace vantor
