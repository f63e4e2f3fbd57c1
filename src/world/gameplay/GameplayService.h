#pragma once

#include <optional>

#include "progress/chapters/GameplayRewardController.h"
#include "world/gameplay/RunControllers.h"
#include "world/spawning/SpawningController.h"

namespace vantor {

class IToken;
class SimulationService;
class UpgradeService;

// What belongs to one run. The scene of the run leads it through the start, in this order:
//
//   gameplay->BeforeLevelLoad();
//   ... the level loads ...
//   gameplay->SpawnPlayer();
//   gameplay->StartGameplay();
//   gameplay->ShowInitialUpgrades();
class GameplayService : public engine::Shared, public IService, public IServiceWithDependencies {
 public:
  static void Describe(engine::TypeBuilder& type);

  std::vector<const engine::TypeInfo*> GetDependencyClasses() const override;
  engine::Task<ServiceInitializationResponse> AsyncInit() override;
  void ResetService() override {}

  vantor::PlayerRespawnController& PlayerRespawnController() { return *_playerRespawnController; }
  vantor::UpgradeRerollController& UpgradeRerollController() { return *_upgradeRerollController; }
  // Of the run through the stage that was the actual one before its level loaded.
  vantor::GameplayRewardController& GameplayRewardController() { return *_gameplayRewardController; }
  // Whether there was a run since the program's start.
  bool HasPlayedLevel() const noexcept { return _hasPlayedLevel; }

  void BeforeLevelLoad();
  void SpawnEntity(const SpawningData& spawningData) { _spawningController->SpawnEntity(spawningData); }
  void SpawnPlayer();
  void StartGameplay();
  // Lets the player choose the perks that a run begins with. The simulation stands still from now on until he has.
  void ShowInitialUpgrades();

 private:
  engine::Task<> ChooseInitialUpgrades(engine::Ptr<IToken> pause);

  engine::Ref<SimulationService> _simulationService;
  engine::Ref<GameplayInitialConditionsService> _conditions;
  engine::Ref<UpgradeService> _upgradeService;
  engine::Ptr<SpawningController> _spawningController;
  std::optional<vantor::GameplayRewardController> _gameplayRewardController;
  std::optional<vantor::PlayerRespawnController> _playerRespawnController;
  std::optional<vantor::UpgradeRerollController> _upgradeRerollController;
  bool _hasPlayedLevel = false;
};

}  // namespace vantor
