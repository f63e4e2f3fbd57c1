/*
 * Feeds CheckConfiguration one small configuration that is full of mistakes and looks for the
 * expected messages in what it tells. The messages are joined into one text and searched for
 * pieces, so neither their order nor additional messages matter. Two paths that are right although
 * they look suspicious must not appear.
 */
#include "configuration/game/ConfigurationChecks.h"

#include <gtest/gtest.h>

#include "configuration/game/GameConfigDTO.h"
#include "engine/base/Testing.h"
#include "engine/types/Records.h"

namespace vantor {
namespace {

TEST(ConfigurationChecksTest, MistakesAreToldWithTheirPath) {
  engine::TestApp test;
  const auto config = engine::New<GameConfigDTO>();
  // What the JSON leaves out counts too: the van has no styleId, the step no cost, and there are
  // no trainRoadResources, and a message is expected for each of these.
  engine::FromJsonOver(R"({
    "combat": {
      "wagons": [{"id": "van", "weaponId": ["train/Gun", "train/Gun"], "wagonId": "nowhere/Van"}],
      "perks": [{"id": "tipJar"}],
      "loadouts": [{"id": "wagons", "maxLevel": 2, "entityIds": ["van", "vam"]}],
      "common": {"initialUnlockedEntities": ["van"]},
      "upgradesConfig": [{"id": "perk", "upgradesList": ["van"]}],
      "entityLevelUpgrades": [{"entityId": "van", "level": 2,
                               "levelUpgrade": [{"Parameter": "DAMAGE", "Type": "multiply"}]}],
      "entityParameters": [{"entityId": "nib", "parameters": [{"Parameter": "Damage"}]}]},
    "level_design": {
      "chapters": [{"id": "morning", "rewardId": "none"}],
      "stages": [{"stageId": "woods", "chapterId": "evening", "biome": "WOOD", "weatherId": "Weather",
                  "stagePools": ["pool", "poll"]}],
      "tilePools": [{"poolId": "pool", "tiles": ["tiles/Light"]}, {"poolId": "pool", "tiles": ["tiles/Light"]}]},
    "economy": {
      "missions": [{"id": "play", "category": "easy"}],
      "trainRoad": [{"id": "step", "rewardId": "gift"}],
      "rewards": [{"id": "gift", "group": "Currency", "parameter1": "gems", "parameter2": "many"},
                  {"id": "gift", "group": "EntityUnlock", "parameter1": "van"}, {"id": "gift", "group": "Gift"}]},
    "equipment": {"categories": [{"id": "hats", "currencyId": "gems"}],
                  "sellPrices": [{"categoryId": "hats"}, {"categoryId": "hats"}]}})",
                       *config);
  std::string told;
  CheckConfiguration(*config, [&](const std::string& message) { told += message + "\n"; });
  // Some pieces stop before the end of their message, for instance where the names of further
  // lists follow. The blank after hats in the last one belongs to the match: both sell prices have
  // an empty rarityId, so their pair is "hats ".
  for (const char* mistake : {
           "combat.wagons[0].wagonId: There is no nowhere/Van.",
           "combat.wagons[0].styleId is empty.",
           "combat.wagons: van needs a weaponId of its own for each level.",
           "combat.loadouts[0].entityIds[1]: There is no vam in combat.wagons",
           "combat.loadouts: tipJar is in none, so nobody can have it.",
           "combat.entityLevelUpgrades: van can't multiply DAMAGE at level 2.",
           "combat.upgradesConfig: vam is in no upgradesList, so it is never offered.",
           "combat.entityParameters: nib has the unknown parameter Damage.",
           "level_design.chapters[0].rewardId: There is no none in economy.rewards.",
           "level_design.chapters: morning has no stage.",
           "level_design.stages[0].chapterId: There is no evening in level_design.chapters.",
           "level_design.stages: woods lies in the unknown biome WOOD.",
           "level_design.stages[0].stagePools[1]: There is no poll",
           "level_design.tilePools[1].poolId: Another row is named pool, too.",
           "economy.missions[0].category: There is no easy in economy.missionCategories.",
           "economy.rewards: gift gives the unknown Currency gems.",
           "economy.rewards: gift doesn't tell how many in parameter2.",
           "economy.rewards: gift has the unknown group Gift.",
           "economy.rewards: gift brings nothing to who has van",
           "economy.trainRoadResources: health is missing.",
           "economy.trainRoad: step costs nothing",
           "equipment.categories[0].currencyId: There is no gems in economy.currencies.",
           "equipment.upgradePrices: hats has no prices.",
           "equipment.sellPrices: Another row is for hats ",
       }) {
    EXPECT_NE(told.find(mistake), std::string::npos) << mistake;
  }
  // stagePools[0] names the existing pool, while its neighbour poll is unknown. rewards[1].id
  // repeats gift, which Shared allows.
  for (const char* right : {"stagePools[0]", "rewards[1].id"}) {
    EXPECT_EQ(told.find(right), std::string::npos) << right;
  }
  // The expectations above don't end the test, so after a failure the whole text is shown once,
  // next to the pieces that were missed.
  if (HasFailure()) ADD_FAILURE() << told;
}

}  // namespace
}  // namespace vantor
