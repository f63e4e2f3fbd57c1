/*
 * Registers the types of loadout upgrades with the engine, then the loadout rewards, and adds a
 * content check for texts that name entity parameters.
 */
#include <algorithm>

#include "configuration/game/GameConfigDTO.h"
#include "engine/content/ContentChecks.h"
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
  using Tell = engine::ContentChecks::Tell;
  engine::ContentChecks::Current().AddForTexts("EntityParameters", [](const std::string& id, const Tell& tell) {
    const auto config = GameConfigDTO::Instance();
    const auto isRow = [&](const EntityParameterConfigDTO& row) { return row.entityId == id; };
    // Stays silent for an empty id, and while no configuration is loaded, as there is nothing to
    // compare with then.
    if (config && !id.empty() && std::ranges::none_of(config->combat.entityParameters, isRow)) {
      tell("There is no " + id + " in combat.entityParameters.");
    }
  });
}

}  // namespace vantor
