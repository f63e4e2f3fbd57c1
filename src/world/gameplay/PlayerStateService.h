#pragma once

#include "core/services/ServicesManager.h"

namespace vantor {

class EventDispatcherService;
class GameProgressionService;
class PlayerInventoryService;
class Reward;
class SimulationService;
class StagesService;
class UpgradeService;

// For analytics.
struct AnalyticsStartGameEvent {};
struct AnalyticsEndGameEvent {
  bool victory = false;
  float gameplayTime = 0;  // without pauses
};
struct AnalyticsGranularProgressionEvent {};

// What the end of a run means for the player. A defeat sends him back to the first stage of his chapter, with nothing
// of what he chose on the way; that waits until he has seen the defeat, since he may still revive the train. It is
// stored, and comes at the next start when the game was closed meanwhile.
class PlayerStateService : public engine::Shared, public IService, public IServiceWithDependencies {
 public:
  static void Describe(engine::TypeBuilder& type);

  std::vector<const engine::TypeInfo*> GetDependencyClasses() const override;
  engine::Task<ServiceInitializationResponse> AsyncInit() override;
  void ResetService() override;

  void MarkForDeferredReset();
  void UndoDeferredReset();
  void TryResetStateOnDefeat();

  void HandleGameplayStarted();  // also after a revival
  void HandleVictory(const Reward& reward);
  void HandleDefeat(const Reward& reward);
  void AddAdReward(const Reward& baseReward);

 private:
  void SendEndGameAnalytics(bool victory);

  engine::Ref<StagesService> _stagesService;
  engine::Ref<UpgradeService> _upgradeService;
  engine::Ref<PlayerInventoryService> _playerInventoryService;
  engine::Ref<EventDispatcherService> _eventDispatcherService;
  engine::Ref<SimulationService> _simulationService;
};

}  // namespace vantor
