/*
 * Lists the loadouts that the current gear gives at the start of a run by turning them into a
 * reward and handing that to a reward view. The first list comes from the service's current
 * impact, later ones straight from the recalculation event, and both pass through UpdateLoadout.
 */
#include "meta/equipment/EqupmentStartingLoadoutList.h"

#include "configuration/game/GameConfigDTO.h"
#include "configuration/game/GameConfigService.h"
#include "core/services/GetService.h"
#include "engine/types/Describe.h"
#include "loadout/equipment/EquipmentService.h"
#include "loadout/items/LoadoutService.h"
#include "progress/rewards/RewardHelper.h"
#include "screens/rewards/RewardView.h"

namespace vantor {

void EqupmentStartingLoadoutList::Describe(engine::TypeBuilder& type) {
  type.Class<EqupmentStartingLoadoutList>("Game.Meta.Equipment.UI.EqupmentStartingLoadoutList")
      .Base<Component>()
      .Field("_rewardView", &EqupmentStartingLoadoutList::_rewardView)
      .Option("Required");
}

void EqupmentStartingLoadoutList::OnStart() {
  _subscriptions.Subscribe(this, &EqupmentStartingLoadoutList::OnImpactRecalculationRequested);
  // The event tells only of later changes, so the present state has to be fetched once.
  UpdateLoadout(GetService<EquipmentService>()->GetCurrentImpact().loadouts);
}

void EqupmentStartingLoadoutList::OnImpactRecalculationRequested(const ImpactRecalculationRequested& impact) {
  UpdateLoadout(impact.loadouts);
}

void EqupmentStartingLoadoutList::UpdateLoadout(const std::vector<LoadoutConfigDTO>& loadouts) {
  const CombatConfigDTO& combat = GetService<GameConfigService>()->GameConfig().combat;
  Reward reward;
  for (const LoadoutConfigDTO& loadout : loadouts) {
    // Of a visible starting loadout, a hidden starting one and a visible one that isn't starting,
    // only the first is listed.
    if (loadout.isStartingLoadout && !loadout.isHidden) {
      reward.Add(RewardHelper::AnyLoadout(combat, loadout.entityId, 1));
    }
  }
  // Set even when nothing passed the filter, so that an empty reward replaces the entries of the
  // gear worn before.
  _rewardView->SetReward(reward);
}

}  // namespace vantor
