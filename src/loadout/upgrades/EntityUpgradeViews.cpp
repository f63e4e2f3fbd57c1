/*
 * Sets up an entity's parameters when its components are initialised, with UpgradeService doing
 * the work. One component applies a base record by id; the others apply upgrades on top, either by
 * level or exponentially, and share their id field through a common base.
 */
#include "loadout/upgrades/EntityUpgradeViews.h"

#include "engine/types/Describe.h"
#include "loadout/upgrades/UpgradeService.h"

namespace vantor {

void EntityParameterInitializer::Describe(engine::TypeBuilder& type) {
  type.Class<EntityParameterInitializer>()
      .Base<EntityComponent>()
      .Single()
      .Field("_baseUpgradeId", &EntityParameterInitializer::_baseUpgradeId)
      .Option("EntityParameters");
}

void EntityParameterInitializer::OnInitialize() {
  // An empty id is allowed and applies no base record.
  if (!_baseUpgradeId.empty()) _upgradeService->ApplyBaseParameters(_baseUpgradeId, Controller());
}

void EntityBaseUpgradeView::Describe(engine::TypeBuilder& type) {
  // The upgrades change parameters that the initializer provides, hence the requirement.
  type.Class<EntityBaseUpgradeView>().Base<EntityComponent>().Requires<EntityParameterInitializer>().Field(
      "_upgradeId", &EntityBaseUpgradeView::_upgradeId);
}

void EntityLevelUpgradeView::Describe(engine::TypeBuilder& type) {
  type.Class<EntityLevelUpgradeView>().Base<EntityBaseUpgradeView>();
}

void EntityLevelUpgradeView::OnInitialize() { _upgradeService->ApplyUpgrades(_upgradeId, Controller()); }

void EntityExponentialUpgradeView::Describe(engine::TypeBuilder& type) {
  type.Class<EntityExponentialUpgradeView>().Base<EntityBaseUpgradeView>();
}

void EntityExponentialUpgradeView::OnInitialize() {
  _upgradeService->ApplyExponentialUpgrades(_upgradeId, Controller());
}

}  // namespace vantor
