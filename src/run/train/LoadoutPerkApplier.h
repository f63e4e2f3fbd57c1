#pragma once

#include "core/services/ServicesManager.h"
#include "entities/model/EntityComponent.h"
#include "loadout/items/ELoadoutMask.h"

namespace vantor {

class LoadoutService;
class UpgradeService;
struct PerkConfigDTO;

// Gives the train the traits of the player's perks, each at its level.
class LoadoutPerkApplier : public EntityComponent {
 public:
  static void Describe(engine::TypeBuilder& type);
  void ReapplyPerks();

  void OnInitialize() override;
  void OnReset(bool isBeingDestroyed) override;

 private:
  void OnLoadoutChanged(ELoadoutMask mask);
  engine::Task<> ReapplyPerk(const PerkConfigDTO* perk);
  int LevelOf(const PerkConfigDTO& perk) const;

  CachedService<LoadoutService> _loadoutService;
  CachedService<UpgradeService> _upgradeService;
};

}  // namespace vantor
