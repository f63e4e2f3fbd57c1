#include "run/train/LoadoutPerkApplier.h"

#include <algorithm>

#include "assets/address/AddressableAssetsUtility.h"
#include "core/log/ZelLog.h"
#include "engine/types/Describe.h"
#include "loadout/upgrades/UpgradeService.h"

namespace vantor {

namespace {

const std::vector<std::string>& GetTraits(const PerkConfigDTO& perk, int level) {
  return perk.traits[std::min(static_cast<size_t>(std::max(level, 1)), perk.traits.size()) - 1].traits;
}

}  // namespace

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
  if (perk->traits.empty()) co_return;
  const int level = LevelOf(*perk);
  const VersionedEntityController train = Controller();
  TraitsContainer& traits = Model().Traits();
  for (int lower = 1; lower < level; ++lower) {
    for (const std::string& id : GetTraits(*perk, lower)) traits.RemoveTrait(id);
  }
  for (const std::string& id : GetTraits(*perk, level)) {
    engine::Ptr<Trait> trait = traits.TryGet(id);
    if (!trait) {
      const auto definition = co_await AddressableAssetsUtility::LoadAssetAsync<ATraitDefinition>(id, &Owner());
      // Meanwhile the train may have ended, or the perk may have gone up another level.
      if (!train || !train->Enabled() || LevelOf(*perk) != level) co_return;
      if (!definition) {
        co_return ZelLog::Error("Trait definition not found for id " + id + " in perk " + perk->id +
                                ". Please, check addressables.");
      }
      trait = traits.TryGet(id);
      if (!trait) trait = traits.CreateTrait(*definition, id);
    }
    trait->SetLevel(level);
  }
}

}  // namespace vantor
