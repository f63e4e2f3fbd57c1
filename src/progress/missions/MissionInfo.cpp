/*
 * Keeps a mission's amount and status in memory and moves them to and from the inventory. The
 * constructor reads both, changes set a flag, and SaveProgress writes only when that flag is set.
 */
#include "progress/missions/MissionInfo.h"

#include <algorithm>

#include "configuration/game/GameConfigDTO.h"
#include "configuration/game/GameConfigService.h"
#include "core/services/GetService.h"
#include "core/values/MathHelper.h"
#include "inventory/resources/PlayerInventoryService.h"

namespace vantor {

// The mission "spend" has its amount under "missionsspend_progress" and its status under "spend".
// The inventory member is declared before the amount and the status because reading them needs it.
MissionInfo::MissionInfo(const MissionConfigDTO& config)
    : _missionConfig(config),
      _inventoryAmountKey("missions" + config.id + "_progress"),
      _amount(_playerInventoryService->GetQuantity(_inventoryAmountKey)),
      _status(GetMissionStatusFromInventory(*_playerInventoryService, config.id)) {}

// The stored number is the enum value: -1 is claimed, 0 not started, 1 in progress. Changing these
// values would change the meaning of what is already stored.
MissionStatus MissionInfo::GetMissionStatusFromInventory(const PlayerInventoryService& inventory,
                                                         std::string_view missionId) {
  return static_cast<MissionStatus>(inventory.GetQuantity(missionId));
}

const std::string& MissionInfo::Id() const { return _missionConfig.id; }
const std::string& MissionInfo::Type() const { return _missionConfig.type; }
int MissionInfo::CompletionAmount() const { return _missionConfig.completionAmount; }

// An unknown category is worth 0 points; the mission can still be claimed.
int MissionInfo::GetRewardAmount() const {
  const EconomyConfigDTO& economy = GetService<GameConfigService>()->GameConfig().economy;
  const MissionCategoriesConfigDTO* category = economy.GetMissionCategoriesById(_missionConfig.category);
  return category != nullptr ? category->rewardAmount : 0;
}

// Stops at the limit of int, since a wrapped negative amount would make a completed mission
// incomplete again.
void MissionInfo::AddProgress(int amount) { SetAmount(AddSaturated(_amount, amount)); }

bool MissionInfo::ContainsParameter(std::string_view parameter) const {
  const auto& parameters = _missionConfig.parameters;
  return parameter.empty() || parameters.empty() || std::ranges::find(parameters, parameter) != parameters.end();
}

void MissionInfo::MarkAsClaimed() {
  SetStatus(MissionStatus::Claimed);
  ResetProgress();
}

void MissionInfo::ResetProgress() {
  _amount = 0;
  _playerInventoryService->SetQuantity(_inventoryAmountKey, 0);
}

// The flag is cleared before writing, and both values are written even if only one has changed.
void MissionInfo::SaveProgress() {
  if (!std::exchange(_unsaved, false)) return;
  _playerInventoryService->SetQuantity(_inventoryAmountKey, _amount);
  _playerInventoryService->SetQuantity(Id(), static_cast<int>(_status));
}

}  // namespace vantor
