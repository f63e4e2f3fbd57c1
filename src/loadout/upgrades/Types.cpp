#include "loadout/upgrades/EntityUpgradeViews.h"
#include "loadout/upgrades/LoadoutRewardResource.h"
#include "loadout/upgrades/UpgradeBoxIdSO.h"
#include "loadout/upgrades/UpgradeService.h"

namespace vantor {

void RegisterLoadoutUpgradesTypes() {
  engine::TypeRegistry::Current()
      .Add<UpgradeService, UpgradeBoxIdSO, EntityParameterInitializer, EntityLevelUpgradeView,
           EntityExponentialUpgradeView>();
  RegisterLoadoutRewards();
}

}  // namespace vantor
