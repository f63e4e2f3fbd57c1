/*
 * Decides at startup whether the player's progress has to be wiped, and does so at most once. Two
 * marks record that it is settled: a token in the inventory and a flag in the data cache.
 * AsyncInit reads both, calls ResetProgress only when neither is there, and then sets both.
 */
#include "loadout/equipment/ProgressionResetService.h"

#include "core/services/GetService.h"
#include "engine/types/Describe.h"
#include "framework/storage/SavedTogether.h"
#include "inventory/resources/PlayerInventoryService.h"
#include "inventory/resources/ResourceKeys.h"
#include "loadout/equipment/EquipmentProgression.h"
#include "loadout/equipment/EquipmentService.h"
#include "loadout/upgrades/UpgradeService.h"
#include "player/saves/GameProgressionService.h"
#include "player/store/DataCache.h"
#include "progress/chapters/StagesService.h"

namespace vantor {

namespace {

// Beside the inventory's token: an inventory that is damaged and begins anew must not take levels and gear along.
constexpr const char* kIsDoneKey = "ProgressionResetService.IsDone";

}  // namespace

void ProgressionResetService::Describe(engine::TypeBuilder& type) {
  type.Class<ProgressionResetService>("Utils.ProgressionResetService")
      .Base<IService>()
      .Base<IServiceWithDependencies>();
}

// All that AsyncInit and ResetProgress use has to be initialized before this service, as they work
// on loaded data.
std::vector<const engine::TypeInfo*> ProgressionResetService::GetDependencyClasses() const {
  return ServiceTypes<DataCache, PlayerInventoryService, GameProgressionService, StagesService, LoadoutService,
                      UpgradeService, EquipmentService>();
}

engine::Task<ServiceInitializationResponse> ProgressionResetService::AsyncInit() {
  const auto inventory = GetService<PlayerInventoryService>();
  const auto store = GetService<DataCache>();
  // With a token, nothing is reset and the flag is merely written. Without a token but with the
  // flag, the token is given again and progress stays. Without either, progress goes.
  const bool hasToken = inventory->GetQuantity(ResourceKeys::resetProgressToken) != 0;
  // Lives until the end of the method, so that the reset and both marks are stored together. A
  // reset stored without its marks would be repeated at the next start.
  const SavedTogether save;
  if (!hasToken && !store->GetBool(kIsDoneKey)) ResetProgress();
  if (!hasToken) inventory->AddQuantity(ResourceKeys::resetProgressToken, 1);
  store->SetBool(kIsDoneKey, true, false);
  co_return ServiceInitializationResponse::Success;
}

void ProgressionResetService::ResetProgress() {
  const auto progressions = GetService<GameProgressionService>();
  progressions->GetProgression<EquipmentProgression>()->ResetData();
  progressions->GetProgression<LoadoutProgression>()->ResetData();
  GetService<StagesService>()->ResetData();
  GetService<UpgradeService>()->ResetToInitialState();
  GetService<EquipmentService>()->ResetData();
  // Only these three counts become 0. Other quantities in the inventory aren't touched here.
  for (const char* key :
       {ResourceKeys::trainRoadProgress, ResourceKeys::dailyMissionPoints, ResourceKeys::weeklyMissionPoints}) {
    GetService<PlayerInventoryService>()->SetQuantity(key, 0);
  }
}

}  // namespace vantor
