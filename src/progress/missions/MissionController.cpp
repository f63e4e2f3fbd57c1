/*
 * Filters the reports for one mission by parameter and pays its reward. The mission's state stays
 * in MissionInfo, while the points go to the inventory.
 */
#include "progress/missions/MissionController.h"

#include "framework/events/EventDispatcherService.h"
#include "framework/storage/SavedTogether.h"
#include "inventory/resources/PlayerInventoryService.h"
#include "inventory/resources/ResourceKeys.h"
#include "progress/missions/AnalyticsTournamentUpdateEvent.h"

namespace vantor {

void MissionController::AddProgress(int amount, std::string_view parameter) {
  if (_missionInfo->ContainsParameter(parameter)) _missionInfo->AddProgress(amount);
}

void MissionController::ClaimReward() {
  if (!IsReadyToClaim()) return;
  // Lives until the method returns, so it spans the claim, both additions of points and the event.
  const SavedTogether save;
  const int points = _missionInfo->GetRewardAmount();
  _missionInfo->MarkAsClaimed();  // first: those who hear of the points may claim again
  // Marking has stored only the amount, so this is what stores the claimed status.
  _missionInfo->SaveProgress();
  _playerInventoryService->AddQuantity(ResourceKeys::weeklyMissionPoints, points);
  _playerInventoryService->AddQuantity(ResourceKeys::dailyMissionPoints, points);
  _eventDispatcherService->Raise(AnalyticsTournamentUpdateEvent::CreateMissionCollect(_missionsService, *_missionInfo));
}

}  // namespace vantor
