/*
 * Enters the types of the upgrade screen in the current type registry; a new one needs its header
 * here and its name in the list.
 */
#include "engine/types/Type.h"
#include "screens/upgrade/UpgradeButton.h"
#include "screens/upgrade/UpgradeButtonParts.h"
#include "screens/upgrade/UpgradeButtonPlugins.h"
#include "screens/upgrade/UpgradeButtons.h"
#include "screens/upgrade/UpgradePopup.h"

namespace vantor {

void RegisterScreensUpgradeTypes() {
  engine::TypeRegistry::Current()
      .Add<UpgradeButtonStatPlate, UpgradeStar, UpgradeNumberCounter, AUpgradeButtonPlugin, UpgradeButtonPluginAbility,
           UpgradeButtonPluginPerk, UpgradeButtonPluginWagon, UpgradeButton, UpgradeButtons, UpgradePopup>();
}

}  // namespace vantor
