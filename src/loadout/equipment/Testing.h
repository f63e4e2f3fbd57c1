/*
 * Extends the loadout test game with the services that gear needs, and keeps the train road and
 * equipment services at hand for tests. The constructor starts them in order, the train road
 * before the equipment service, whose slots ask it for their road step.
 */
#pragma once

#include "entities/simulation/SimulationService.h"
#include "loadout/conditions/Testing.h"
#include "loadout/equipment/EquipmentProgression.h"
#include "loadout/equipment/EquipmentService.h"
#include "loadout/road/TrainRoadService.h"
#include "progress/rewards/RewardHelper.h"

namespace vantor {

// One start of the game with all that gear needs.
struct EquipmentGame : LoadoutGame {
  explicit EquipmentGame(const std::filesystem::path& folder, std::string document = "{}")
      : LoadoutGame(folder, std::move(document)) {
    Serve<SimulationService>(test);
    Serve<EntityService>(test);
    road = Serve<TrainRoadService>(test);
    equipment = Serve<EquipmentService>(test);
  }
  void Claim(const std::string& rewardId) const { rewards->GetReward(rewardId).value().Claim(); }
  // None while he hasn't got it.
  engine::Ref<EquipmentItem> Find(std::string_view itemId, std::string_view rarityId = "") const {
    // Without a rarity the first item with this id is returned, so a test that owns several
    // rarities should name one.
    for (const auto& item : equipment->GetItems()) {
      if (item->Id() == itemId && (rarityId.empty() || item->Rarity().id == rarityId)) return item;
    }
    return {};
  }

  engine::Ref<TrainRoadService> road;
  engine::Ref<EquipmentService> equipment;
};

}  // namespace vantor
