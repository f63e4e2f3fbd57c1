/*
 * Leads one run through its start: a new reward controller and cleared in-run upgrades before the
 * level loads, then the train, then the clock and counters from zero, then the choice of perks
 * under a pause. The respawn and reroll controllers live on from run to run and are only reset,
 * while the reward controller is built anew. AsyncInit makes all three, so the other methods need
 * it to have run.
 */
#include "world/gameplay/GameplayService.h"

#include "configuration/game/GameConfigService.h"
#include "core/services/GetService.h"
#include "engine/types/Describe.h"
#include "entities/model/EntityService.h"
#include "inventory/resources/PlayerInventoryService.h"
#include "loadout/upgrades/UpgradePopupConfig.h"
#include "loadout/upgrades/UpgradeService.h"
#include "progress/chapters/StagesService.h"
#include "progress/rewards/RewardService.h"
#include "ui/views/UIService.h"
#include "world/gameplay/PlayerStateService.h"

namespace vantor {

void GameplayService::Describe(engine::TypeBuilder& type) {
  type.Class<GameplayService>().Base<IService>().Base<IServiceWithDependencies>();
}

std::vector<const engine::TypeInfo*> GameplayService::GetDependencyClasses() const {
  return ServiceTypes<EntityService, SimulationService, PlayerStateService, GameplayInitialConditionsService,
                      PlayerInventoryService, UpgradeService, EventDispatcherService, StagesService, GameConfigService,
                      RewardService>();
}

engine::Task<ServiceInitializationResponse> GameplayService::AsyncInit() {
  // Bound before the controllers are made, since two of them are given _conditions.
  BindService(_simulationService);
  BindService(_conditions);
  BindService(_upgradeService);
  _spawningController = engine::New<SpawningController>(GetService<EntityService>());
  _gameplayRewardController.emplace();
  _playerRespawnController.emplace(_conditions);
  _upgradeRerollController.emplace(_conditions);
  co_return ServiceInitializationResponse::Success;
}

void GameplayService::BeforeLevelLoad() {
  // emplace destroys the last run's controller first, so nothing that it held reaches the new run.
  _gameplayRewardController.emplace();
  // A suitcase that was picked up in the last moment of a run may have been opened after it.
  _upgradeService->ResetRoguelikeIngameLevels();
}

void GameplayService::SpawnPlayer() { SpawnEntity(SpawningData().Tag("player")); }

void GameplayService::StartGameplay() {
  _simulationService->ResetSimulationTime();
  _playerRespawnController->Reset();
  _upgradeRerollController->Reset();
  _hasPlayedLevel = true;
}

void GameplayService::ShowInitialUpgrades() {
  // The pause has to begin before this returns, since the caller ends his own one then.
  ChooseInitialUpgrades(_simulationService->Pause()).Forget();
}

engine::Task<> GameplayService::ChooseInitialUpgrades(engine::Ptr<IToken> pause) {
  // Lives in the coroutine's frame: the pause lasts across the waits below and ends on every way
  // out, also after the break.
  const TokenHold hold(std::move(pause));
  const auto ui = GetService<UIService>();
  co_await ui->HidePageAsync();
  const int count = _conditions->GetQuantity(GameplayInitialCondition::InitialPerks);
  for (int i = 0; i < count; ++i) {
    // Only asked whether anything is left to choose; the popup is made from the box id, not from
    // this offer. With a count of 3 and an empty offer in the second turn, one popup is shown.
    const auto offer =
        _upgradeService->GetUpgradePickerFromBoxId(engine::New<UpdgradePickerTimesShownCounter>(), "perk");
    if (!offer || offer->IsEmpty()) break;
    if (const auto popup = co_await ui->EnqueuePopupAsync(UpgradePopupConfig::FromUpgradeBoxId("perk"))) {
      co_await popup->WaitForClose();
    }
  }
}

}  // namespace vantor
