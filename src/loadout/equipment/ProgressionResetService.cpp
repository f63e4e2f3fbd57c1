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
#include "progress/chapters/StagesService.h"

namespace vantor {

void ProgressionResetService::Describe(engine::TypeBuilder& type) {
  type.Class<ProgressionResetService>("Utils.ProgressionResetService")
      .Base<IService>()
      .Base<IServiceWithDependencies>();
}

std::vector<const engine::TypeInfo*> ProgressionResetService::GetDependencyClasses() const {
  return ServiceTypes<PlayerInventoryService, GameProgressionService, StagesService, LoadoutService, UpgradeService,
                      EquipmentService>();
}

engine::Task<ServiceInitializationResponse> ProgressionResetService::AsyncInit() {
  const auto inventory = GetService<PlayerInventoryService>();
  if (inventory->GetQuantity(ResourceKeys::resetProgressToken) != 0) co_return ServiceInitializationResponse::Success;

  const SavedTogether save;
  const auto progressions = GetService<GameProgressionService>();
  progressions->GetProgression<EquipmentProgression>()->ResetData();
  progressions->GetProgression<LoadoutProgression>()->ResetData();
  GetService<StagesService>()->ResetData();
  GetService<UpgradeService>()->ResetToInitialState();
  GetService<EquipmentService>()->ResetData();
  for (const char* key :
       {ResourceKeys::trainRoadProgress, ResourceKeys::dailyMissionPoints, ResourceKeys::weeklyMissionPoints}) {
    inventory->SetQuantity(key, 0);
  }
  inventory->AddQuantity(ResourceKeys::resetProgressToken, 1);
  co_return ServiceInitializationResponse::Success;
}

}  // namespace vantor
