#include "world/gameplay/PlayerStateService.h"

#include "engine/types/Describe.h"
#include "entities/simulation/SimulationService.h"
#include "inventory/resources/PlayerInventoryService.h"
#include "inventory/resources/ResourceKeys.h"
#include "loadout/upgrades/UpgradeService.h"
#include "player/saves/GameProgressionService.h"
#include "progress/chapters/StagesService.h"
#include "progress/rewards/Reward.h"

namespace vantor {

// The stage is in the inventory and the levels are in a save. Whoever loses one of them has lost a run's work, so both
// go to the disk in one step, and so does what a run or an ad has earned.
class PlayerStateService::SavedAtOnce {
 public:
  explicit SavedAtOnce(const PlayerStateService& state)
      : _inventory(state._playerInventoryService), _saves(state._progressions->gameProgression) {
    _inventory->LockPersistence();
  }
  ~SavedAtOnce() {
    _saves->SaveDirtyProgressions();
    _inventory->UnlockPersistence();
  }

 private:
  engine::Ref<PlayerInventoryService> _inventory;
  engine::Ptr<GameProgression> _saves;
};

void PlayerStateService::Describe(engine::TypeBuilder& type) {
  type.Class<PlayerStateService>().Base<IService>().Base<IServiceWithDependencies>();
}

std::vector<const engine::TypeInfo*> PlayerStateService::GetDependencyClasses() const {
  return ServiceTypes<StagesService, UpgradeService, PlayerInventoryService, GameProgressionService,
                      EventDispatcherService, SimulationService>();
}

engine::Task<ServiceInitializationResponse> PlayerStateService::AsyncInit() {
  BindService(_stagesService);
  BindService(_upgradeService);
  BindService(_playerInventoryService);
  BindService(_progressions);
  BindService(_eventDispatcherService);
  BindService(_simulationService);
  TryResetStateOnDefeat();
  co_return ServiceInitializationResponse::Success;
}

void PlayerStateService::MarkForDeferredReset() {
  _playerInventoryService->SetQuantity(ResourceKeys::playerStateDeferredReset, 1);
}

// Stored at once, as the defeat was: who has paid for a spare train must not lose his way with the next start.
void PlayerStateService::UndoDeferredReset() {
  _playerInventoryService->SetQuantity(ResourceKeys::playerStateDeferredReset, 0);
  _playerInventoryService->PersistData();
}

void PlayerStateService::TryResetStateOnDefeat() {
  if (_playerInventoryService->GetQuantity(ResourceKeys::playerStateDeferredReset) == 0) return;
  const SavedAtOnce save(*this);
  UndoDeferredReset();
  _stagesService->ResetCurrentStage();
  _upgradeService->ResetRoguelikeLevels();
}

void PlayerStateService::HandleGameplayStarted() { _eventDispatcherService->Raise<AnalyticsStartGameEvent>(); }

void PlayerStateService::HandleVictory(const Reward& reward) {
  SendEndGameAnalytics(true);
  const SavedAtOnce save(*this);
  _stagesService->SetNextStage();
  reward.Claim();
  _upgradeService->CommitIngameLevelsToChapter();
}

void PlayerStateService::HandleDefeat(const Reward& reward) {
  const SavedAtOnce save(*this);
  reward.Claim();
  SendEndGameAnalytics(false);
}

void PlayerStateService::AddAdReward(const Reward& baseReward) {
  const SavedAtOnce save(*this);
  baseReward.Claim();
}

void PlayerStateService::SendEndGameAnalytics(bool victory) {
  _eventDispatcherService->Raise(AnalyticsEndGameEvent{victory, _simulationService->SimulationTime()});
  _eventDispatcherService->Raise<AnalyticsGranularProgressionEvent>();
}

}  // namespace vantor
