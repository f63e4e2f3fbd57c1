/*
 * Compares a day number kept in the player's inventory with the clock's current one while the
 * service starts. If the day is new, each configured resource is set to its amount and the new day
 * number is stored beside them, so another start that day leaves the amounts alone.
 */
#include "inventory/schedules/ScheduledResetService.h"

#include "configuration/game/GameConfigDTO.h"
#include "configuration/game/GameConfigService.h"
#include "core/services/ServicesManager.h"
#include "engine/base/App.h"
#include "engine/base/Clock.h"
#include "engine/types/Describe.h"
#include "framework/storage/SavedTogether.h"
#include "inventory/resources/PlayerInventoryService.h"

namespace vantor {

namespace {

int Today() { return static_cast<int>(engine::App::Current().Clock().Today().time_since_epoch().count()); }

}  // namespace

void ScheduledResetService::Describe(engine::TypeBuilder& type) {
  type.Class<ScheduledResetService>("_Game.Core.Services.ScheduledResetService")
      .Base<IService>()
      .Base<IServiceWithDependencies>();
}

std::vector<const engine::TypeInfo*> ScheduledResetService::GetDependencyClasses() const {
  return ServiceTypes<GameConfigService, PlayerInventoryService>();
}

engine::Task<ServiceInitializationResponse> ScheduledResetService::AsyncInit() {
  BindService(_gameConfig);
  BindService(_inventory);
  if (IsNewDay()) {
    const SavedTogether save;
    PerformScheduledReset();
    _inventory->SetQuantity(dayKey, Today());
  }
  co_return ServiceInitializationResponse::Success;
}

// Who travels may be a day ahead; a day far off is from a clock that was once set wrong.
bool ScheduledResetService::IsNewDay() const {
  // With 100 stored, days 98 to 100 are not new. Day 101 is, and so is 97, because 100 > 99.
  const int last = _inventory->GetQuantity(dayKey), today = Today();
  return last < today || last > today + 2;
}

// Sets amounts instead of adding, so leftovers are lost. It neither checks nor stores the day;
// AsyncInit does both around it.
void ScheduledResetService::PerformScheduledReset() {
  for (const ScheduledResetparameterDTO& row : _gameConfig->GameConfig().economy.scheduledResetParameters) {
    _inventory->SetQuantity(row.parameterId, row.amount);
  }
}

}  // namespace vantor
