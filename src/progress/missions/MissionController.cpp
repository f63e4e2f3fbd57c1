#include "progress/missions/MissionController.h"

#include "framework/events/EventDispatcherService.h"
#include "inventory/resources/PlayerInventoryService.h"
#include "inventory/resources/ResourceKeys.h"
#include "progress/missions/AnalyticsTournamentUpdateEvent.h"

namespace vantor {

void MissionController::AddProgress(int amount, std::string_view parameter) {
  if (_missionInfo->ContainsParameter(parameter)) _missionInfo->AddProgress(amount);
}

void MissionController::ClaimReward() {
  if (!IsReadyToClaim()) return;
  const int points = _missionInfo->GetRewardAmount();
  _playerInventoryService->AddQuantity(ResourceKeys::weeklyMissionPoints, points);
  _playerInventoryService->AddQuantity(ResourceKeys::dailyMissionPoints, points);
  _missionInfo->MarkAsClaimed();
  _eventDispatcherService->Raise(AnalyticsTournamentUpdateEvent::CreateMissionCollect(_missionsService, *_missionInfo));
}

}  // namespace vantor
