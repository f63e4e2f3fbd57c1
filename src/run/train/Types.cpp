/*
 * Adds the components of the run's trains to the type registry that is current when the function
 * is called. Templates name such types as text, for instance "vantor.WagonSpawnerView".
 */
#include "run/train/CurrentUpgradeSlotView.h"
#include "run/train/EntityAbility.h"
#include "run/train/EntityEnergy.h"
#include "run/train/EntityMainMenuPlayer.h"
#include "run/train/EntityPlayer.h"
#include "run/train/EntityWagonTargetView.h"
#include "run/train/LoadoutAbilityApplier.h"
#include "run/train/LoadoutPerkApplier.h"
#include "run/train/LoadoutSpawnableApplier.h"
#include "run/train/TrainDamageListenerPlugin.h"
#include "run/train/TrainDerailment.h"
#include "run/train/WagonSpawnerView.h"
#include "run/train/WheelView.h"
#include "run/train/WreckedWagon.h"

namespace vantor {

void RegisterRunTrainTypes() {
  engine::TypeRegistry& types = engine::TypeRegistry::Current();
  // The groups are for reading alone: wagons, their moving parts, entities, what applies the
  // loadout or finds hits, and the train's end. TrainBrake is absent, being a plain object and no
  // component.
  types.Add<WagonSpawnerView, WagonView, EntityWagonView, EntityWagonTargetView>();
  types.Add<WagonCouplingGroupView, WagonCouplingView, WheelView, CurrentUpgradeSlotView>();
  types.Add<EntityPlayer, EntityMainMenuPlayer, EntityEnergy, EntityAbility>();
  types.Add<LoadoutPerkApplier, LoadoutAbilityApplier, LoadoutSpawnableApplier, TrainDamageListenerPlugin>();
  types.Add<TrainDerailment, WreckedWagon>();
}

}  // namespace vantor
