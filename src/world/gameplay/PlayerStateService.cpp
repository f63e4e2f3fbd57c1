/*
 * Turns the start and end of a run into lasting progress and analytics events. A victory moves the
 * stage on, claims the reward and keeps the upgrades of the run. A defeat only claims the reward:
 * the way back is a mark in the inventory, set by MarkForDeferredReset, and carried out by
 * TryResetStateOnDefeat or dropped by UndoDeferredReset.
 */
#include "world/gameplay/PlayerStateService.h"

#include "engine/types/Describe.h"
#include "entities/simulation/SimulationService.h"
#include "framework/storage/SavedTogether.h"
#include "inventory/resources/PlayerInventoryService.h"
#include "inventory/resources/ResourceKeys.h"
#include "loadout/upgrades/UpgradeService.h"
#include "progress/chapters/StagesService.h"
#include "progress/rewards/Reward.h"
#include "world/gameplay/IRunAnalytics.h"

namespace vantor {

void PlayerStateService::Describe(engine::TypeBuilder& type) {
  type.Class<PlayerStateService>().Base<IService>().Base<IServiceWithDependencies>();
}

std::vector<const engine::TypeInfo*> PlayerStateService::GetDependencyClasses() const {
  return ServiceTypes<StagesService, UpgradeService, PlayerInventoryService, EventDispatcherService,
                      SimulationService>();
}

engine::Task<ServiceInitializationResponse> PlayerStateService::AsyncInit() {
  BindService(_stagesService);
  BindService(_upgradeService);
  BindService(_playerInventoryService);
  BindService(_eventDispatcherService);
  BindService(_simulationService);
  // Needs the bindings above. It carries out a reset that was still waiting when the program last
  // ended.
  TryResetStateOnDefeat();
  co_return ServiceInitializationResponse::Success;
}

// Also before its first start.
void PlayerStateService::ResetService() {
  // Empty until AsyncInit has bound it.
  if (_playerInventoryService) UndoDeferredReset();
}

void PlayerStateService::MarkForDeferredReset() {
  // The quantity serves as a flag, set and not added to, so marking twice still means one reset.
  _playerInventoryService->SetQuantity(ResourceKeys::playerStateDeferredReset, 1);
}

// Stored at once, as the defeat was: who has paid for a spare train must not lose his way with the next start.
void PlayerStateService::UndoDeferredReset() {
  _playerInventoryService->SetQuantity(ResourceKeys::playerStateDeferredReset, 0);
  _playerInventoryService->PersistData();
}

void PlayerStateService::TryResetStateOnDefeat() {
  // Zero means that no defeat waits. After a mark the first call finds 1, clears it and resets; a
  // second call ends here.
  if (_playerInventoryService->GetQuantity(ResourceKeys::playerStateDeferredReset) == 0) return;
  // Lives to the end of the function, so the cleared mark and both resets fall into its scope.
  const SavedTogether save;
  UndoDeferredReset();
  _stagesService->ResetCurrentStage();
  _upgradeService->ResetRoguelikeLevels();
}

void PlayerStateService::HandleGameplayStarted() {
  if (const auto analytics = IRunAnalytics::Find()) analytics->SetIsIngame(true);
  _eventDispatcherService->Raise<AnalyticsStartGameEvent>();
}

void PlayerStateService::HandleVictory(const Reward& reward) {
  // Raised while the stage just won is still the current one; SetNextStage below changes that.
  SendEndGameAnalytics(true);
  const SavedTogether save;
  _stagesService->SetNextStage();
  reward.Claim();
  _upgradeService->CommitIngameLevelsToChapter();
}

void PlayerStateService::HandleDefeat(const Reward& reward) {
  const SavedTogether save;
  reward.Claim();
  SendEndGameAnalytics(false);
}

void PlayerStateService::AddAdReward(const Reward& baseReward) {
  const SavedTogether save;
  baseReward.Claim();
}

void PlayerStateService::SendEndGameAnalytics(bool victory) {
  // The time counts from the reset in GameplayService::StartGameplay. A respawn only spawns the
  // player, so the time before a revival is included.
  _eventDispatcherService->Raise(AnalyticsEndGameEvent{victory, _simulationService->SimulationTime()});
  _eventDispatcherService->Raise<AnalyticsGranularProgressionEvent>();
}

}  // namespace vantor
