/*
 * Turns the perks of the loadout into traits on the train, at initialization and whenever the perk
 * part changes. Each perk has a task of its own, which takes away the traits of lower levels and
 * then adds or levels those of the present one. Definitions load asynchronously, so the task
 * checks the train and the level again after each load.
 */
#include "run/train/LoadoutPerkApplier.h"

#include "assets/address/AddressableAssetsUtility.h"
#include "core/log/ZelLog.h"
#include "engine/types/Describe.h"
#include "loadout/upgrades/UpgradeService.h"

namespace vantor {

void LoadoutPerkApplier::Describe(engine::TypeBuilder& type) {
  type.Class<LoadoutPerkApplier>().Base<EntityComponent>();
}

void LoadoutPerkApplier::OnInitialize() {
  _loadoutService->OnLoadoutChanged.Add(this, &LoadoutPerkApplier::OnLoadoutChanged);
  ReapplyPerks();
}

void LoadoutPerkApplier::OnReset(bool) {
  _loadoutService->OnLoadoutChanged.Remove(this, &LoadoutPerkApplier::OnLoadoutChanged);
}

void LoadoutPerkApplier::OnLoadoutChanged(ELoadoutMask mask) {
  if (Has(mask, ELoadoutMask::PERK)) ReapplyPerks();
}

void LoadoutPerkApplier::ReapplyPerks() {
  for (const PerkConfigDTO* perk : _loadoutService->GetPerks(true)) ReapplyPerk(perk).Forget();
}

int LoadoutPerkApplier::LevelOf(const PerkConfigDTO& perk) const {
  return _upgradeService->GetEntityLevel(perk.id).current;
}

engine::Task<> LoadoutPerkApplier::ReapplyPerk(const PerkConfigDTO* perk) {
  const int level = LevelOf(*perk);
  const VersionedEntityController train = Controller();
  TraitsContainer& traits = Model().Traits();
  // At level 3 this removes the traits listed for 1 and 2; at level 1 there is nothing to remove.
  // An id that the present level lists too is created again below.
  for (int lower = 1; lower < level; ++lower) {
    for (const std::string& id : AtLevel(perk->traits, lower).traits) traits.RemoveTrait(id);
  }
  for (const std::string& id : AtLevel(perk->traits, level).traits) {
    engine::Ptr<Trait> trait = traits.TryGet(id);
    if (!trait) {
      const auto definition = co_await AddressableAssetsUtility::LoadAssetAsync<ATraitDefinition>(id, &Owner());
      // Meanwhile the train may have ended, or the perk may have gone up another level.
      if (!train || !train->Enabled() || LevelOf(*perk) != level) co_return;
      // Ends the task of this perk only; the others run on.
      if (!definition) {
        co_return ZelLog::Error("Trait definition not found for id " + id + " in perk " + perk->id +
                                ". Please, check addressables.");
      }
      // Another task may have created the trait during the load, so it is looked up again to avoid
      // a second one with the same id.
      trait = traits.TryGet(id);
      if (!trait) trait = traits.CreateTrait(*definition, id);
    }
    trait->SetLevel(level);
  }
}

}  // namespace vantor
