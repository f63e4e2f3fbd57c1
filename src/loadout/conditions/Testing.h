/*
 * Builds a game for tests on top of ProgressGame and serves the services for missions, saves,
 * currencies, rewards, stages, loadout, upgrades and initial conditions while it is constructed. A
 * test makes one and then works through its references.
 */
#pragma once

#include "loadout/conditions/GameplayInitialConditionsService.h"
#include "loadout/items/LoadoutService.h"
#include "loadout/upgrades/UpgradeService.h"
#include "player/saves/GameProgressionService.h"
#include "progress/chapters/StagesService.h"
#include "progress/missions/Testing.h"
#include "progress/rewards/CurrencyService.h"
#include "progress/rewards/RewardService.h"

namespace vantor {

// One start of the game with what rewards can give, and what players take along.
struct LoadoutGame : ProgressGame {
  explicit LoadoutGame(const std::filesystem::path& folder, std::string document = "{}")
      : ProgressGame(folder, std::move(document)) {
    // The base constructor has run by now, so its test object can be handed to these calls. A
    // service added to the members needs a line here too, since the declarations below give it no
    // value.
    missions = Serve<TestMissions>(test);
    saves = Serve<GameProgressionService>(test);
    currencies = Serve<CurrencyService>(test);
    rewards = Serve<RewardService>(test);
    stages = Serve<StagesService>(test);
    loadout = Serve<LoadoutService>(test);
    upgrades = Serve<UpgradeService>(test);
    conditions = Serve<GameplayInitialConditionsService>(test);
  }

  engine::Ref<TestMissions> missions;
  engine::Ref<GameProgressionService> saves;
  engine::Ref<CurrencyService> currencies;
  engine::Ref<RewardService> rewards;
  engine::Ref<StagesService> stages;
  engine::Ref<LoadoutService> loadout;
  engine::Ref<UpgradeService> upgrades;
  engine::Ref<GameplayInitialConditionsService> conditions;
};

}  // namespace vantor
