/*
 * Checks that initial conditions add up, and that the shipped configuration keeps its word.
 * Promised works out from the reward rows which inventory amounts should grow, Snapshot records
 * what is owned before the claim, and ExpectKept compares the inventory afterwards with the sum of
 * both. The tests claim rewards one by one, win stage after stage, and look at what a new player
 * has to choose from.
 */
#include "loadout/conditions/GameplayInitialConditionsService.h"

#include <gtest/gtest.h>

#include <map>

#include "engine/system/Testing.h"
#include "loadout/conditions/Testing.h"
#include "progress/chapters/GameplayRewardController.h"
#include "progress/rewards/RewardHelper.h"

namespace vantor {
namespace {

using Game = LoadoutGame;

struct InitialConditionsTest : testing::Test {
  engine::TestFolder folder;
};

TEST_F(InitialConditionsTest, GrowWithTheConfigurationRewardsAndEquipment) {
  using enum GameplayInitialCondition;
  const auto document = [](const std::string& rerolls) {
    return R"({"combat": {"gameplayInitialConditions": [{"id": "rerolls", "enumValue": "freererolls", "initialValue": )" +
           rerolls + "}]}}";
  };
  {
    // This game is gone at the end of the statement, and the next one finds its amount of 3 in the
    // same folder.
    EXPECT_EQ(Game(folder, document("3")).conditions->GetQuantity(FreeRerolls), 3);
  }
  // The configuration now says 2, but the 3 already owned must stay.
  Game game(folder, document("2"));
  EXPECT_EQ(game.conditions->GetQuantity(FreeRerolls), 3);
  // Two claims of 2 lift the lasting amount from 3 to 7. The event below is raised twice yet adds
  // 5 once, which makes 12.
  for (int i = 0; i < 2; ++i) RewardHelper::Create(RewardGroup::InitialCondition, "rerolls", 2)->Claim();
  ImpactRecalculationRequested impact;
  impact.initialConditions[FreeRerolls] = 5;
  game.bus->Raise(impact);
  game.bus->Raise(impact);
  EXPECT_EQ(game.conditions->GetQuantity(FreeRerolls), 12);
  EXPECT_EQ(game.conditions->GetQuantity(MaxRespawns), 0);
  const RewardGroup group = RewardGroup::InitialCondition;
  EXPECT_EQ(RewardHelper::PlayerStateToReward({&group, 1}).ToString(), "rerolls=7");
}

// What the inventory has to have afterwards.
using Promise = std::map<std::string, int>;

// Adds to the promise, so rows with the same key sum up and a caller can collect several rewards
// in one map. Groups other than these two leave it unchanged.
void Promised(const Game& game, const std::string& rewardId, Promise& promise) {
  for (const RewardsConfigDTO& row : game.config->economy.rewards) {
    if (row.id != rewardId) continue;
    if (row.group == "Currency") promise["currency." + row.parameter1] += std::stoi(row.parameter2);
    if (row.group == "InitialCondition") {
      const auto* condition = game.config->combat.GetGameplayInitialConditionsById(row.parameter1);
      promise["initialCondition_" + condition->enumValue] += std::stoi(row.parameter2);
    }
  }
}

void ExpectKept(const Game& game, const Promise& before, const Promise& promise, const std::string& what) {
  for (const auto& [key, count] : promise) {
    const auto had = before.find(key);
    // A key that was not owned before counts as 0.
    EXPECT_EQ(game.inventory->GetQuantity(key), count + (had != before.end() ? had->second : 0)) << what << ": " << key;
  }
}

Promise Snapshot(const Game& game) {
  Promise owned;
  for (const ResourceItem& item : game.inventory->Inventory()) owned[item.resourceId] = item.quantity;
  return owned;
}

TEST_F(InitialConditionsTest, EveryShippedRewardBoxAndStageGivesWhatItPromises) {
  Game game(folder);
  ASSERT_EQ(ServicesManager::Instance().GetServiceStatus<RewardService>(), ServiceStatus::SUCCESS);
  std::set<std::string> ids;
  int given = 0;
  // Several rows can share an id and together form one reward, so each id is claimed once.
  for (const RewardsConfigDTO& row : game.config->economy.rewards) ids.insert(row.id);
  for (const std::string& id : ids) {
    Promise promise;
    Promised(game, id, promise);
    // Taken anew for each reward, as the inventory keeps growing through the loop.
    const Promise before = Snapshot(game);
    const Reward reward = game.rewards->GetReward(id).value();
    reward.Claim();
    ExpectKept(game, before, promise, id);
    const auto isLuggage = [&](const RewardsConfigDTO& row) {
      return row.id == id && (row.group == "EntityUnlock" || row.group == "Wagon" || row.group == "Ability");
    };
    // Currencies and conditions count once per key, however many rows feed it; unlocks, wagons and
    // abilities count once per row. Two rows of the same currency and one wagon make 2.
    EXPECT_EQ(reward.Count(), std::ssize(promise) + std::ranges::count_if(game.config->economy.rewards, isLuggage))
        << id;
    EXPECT_EQ(reward.HasBox(), game.config->economy.GetRewardBoxById(id) != nullptr) << id;
    for (const auto& resource : reward.Resources()) {
      EXPECT_FALSE(resource->GetVisualData().name.empty()) << id;
      EXPECT_TRUE(resource->GetVisualData().icon.IsValid()) << id;
    }
    given += reward.Count();
  }
  EXPECT_GT(given, 30);

  for (size_t i = 0; i < game.config->level_design.stages.size(); ++i) {
    const StageConfigDTO& stage = game.stages->GetCurrentStageConfig(EStageVisibility::Actual);
    Promise promise;
    Promised(game, stage.rewardId, promise);
    // Three tenths of the base, rounded up in whole numbers: 25 gives 84 / 10 = 8, and 20 gives 69
    // / 10 = 6.
    promise["currency.trainParts"] += (stage.baseTrainPartsReward * 3 + 9) / 10;
    const Promise before = Snapshot(game);
    GameplayRewardController().GenerateVictoryReward().Claim();
    ExpectKept(game, before, promise, stage.stageId);
    // The reward above is claimed for the current stage, so moving on comes last.
    EXPECT_FALSE(game.stages->GenerateNewStage().empty());
    game.stages->SetNextStage();
  }
  EXPECT_EQ(&game.stages->GetCurrentChapterConfig(EStageVisibility::Actual),
            &game.config->level_design.chapters.back());

  // Chapter rewards are expected from the single call below, all chapters at once, so their
  // promises are collected in one map first.
  Promise promise;
  for (const ChapterConfigDTO& chapter : game.config->level_design.chapters) Promised(game, chapter.rewardId, promise);
  const Promise before = Snapshot(game);
  game.stages->MarkActualStageAsShown();
  ExpectKept(game, before, promise, "chapters");
}

// Uses the shipped configuration and an empty folder. The wagons must match in order as well, and
// every upgrade box must offer three entities from its first random group, with a fresh counter
// for each box.
TEST_F(InitialConditionsTest, ANewPlayerLeavesWithALocomotiveAndHasSomethingToChoose) {
  Game game(folder);
  std::string wagons;
  for (const WagonConfigDTO* wagon : game.loadout->GetWagons(true)) wagons += wagon->id + " ";
  EXPECT_EQ(wagons, "bluebell parcelVan ");
  for (const UpgradeBoxesDTO& box : game.config->combat.upgradeBoxes) {
    const auto picker =
        game.upgrades->GetUpgradePickerFromBoxId(engine::New<UpdgradePickerTimesShownCounter>(), box.id);
    const UpgradePickerGroup* group = picker->GetRandomGroup();
    ASSERT_NE(group, nullptr) << box.id;
    EXPECT_EQ(group->GetRandomEntities(group->Config().maxOptions).size(), 3u) << box.id;
  }
  const Reward all = RewardHelper::CreateDebugReward(3);
  EXPECT_GE(all.Count(), 6);
  all.Claim();
  EXPECT_FALSE(game.test.Logged("", engine::LogKind::Error));
}

}  // namespace
}  // namespace vantor
