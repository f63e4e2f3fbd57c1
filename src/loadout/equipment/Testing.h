#pragma once

#include "entities/simulation/SimulationService.h"
#include "loadout/conditions/GameplayInitialConditionsService.h"
#include "loadout/equipment/EquipmentProgression.h"
#include "loadout/equipment/EquipmentService.h"
#include "loadout/items/LoadoutService.h"
#include "loadout/road/TrainRoadService.h"
#include "loadout/upgrades/UpgradeService.h"
#include "player/saves/GameProgressionService.h"
#include "progress/chapters/StagesService.h"
#include "progress/missions/Testing.h"
#include "progress/rewards/CurrencyService.h"
#include "progress/rewards/RewardHelper.h"
#include "progress/rewards/RewardService.h"

namespace vantor {

// One start of the game with all that gear needs.
struct EquipmentGame : ProgressGame {
  explicit EquipmentGame(const std::filesystem::path& folder, std::string document = "{}")
      : ProgressGame(folder, std::move(document)) {
    missions = Serve<TestMissions>(test);
    saves = Serve<GameProgressionService>(test);
    currencies = Serve<CurrencyService>(test);
    rewards = Serve<RewardService>(test);
    stages = Serve<StagesService>(test);
    loadout = Serve<LoadoutService>(test);
    upgrades = Serve<UpgradeService>(test);
    conditions = Serve<GameplayInitialConditionsService>(test);
    Serve<SimulationService>(test);
    Serve<EntityService>(test);
    road = Serve<TrainRoadService>(test);
    equipment = Serve<EquipmentService>(test);
  }
  void Claim(const std::string& rewardId) const { rewards->GetReward(rewardId).value().Claim(); }
  // None while he hasn't got it.
  engine::Ref<EquipmentItem> Find(std::string_view itemId, std::string_view rarityId = "") const {
    for (const auto& item : equipment->GetItems()) {
      if (item->Id() == itemId && (rarityId.empty() || item->Rarity().id == rarityId)) return item;
    }
    return {};
  }

  engine::Ref<TestMissions> missions;
  engine::Ref<GameProgressionService> saves;
  engine::Ref<CurrencyService> currencies;
  engine::Ref<RewardService> rewards;
  engine::Ref<StagesService> stages;
  engine::Ref<LoadoutService> loadout;
  engine::Ref<UpgradeService> upgrades;
  engine::Ref<GameplayInitialConditionsService> conditions;
  engine::Ref<TrainRoadService> road;
  engine::Ref<EquipmentService> equipment;
};

}  // namespace vantor
