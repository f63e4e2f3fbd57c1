/*
 * Plays through a configuration of three chapters and five stages and checks where the player
 * stands, what is raised on the way and what he is paid. Games built one after another on the same
 * folder act as restarts of one installation. The actual place and the place last shown are kept
 * apart, and chapter rewards are paid when the second catches up with the first. What the bus and
 * the missions hear is gathered as text, which the tests compare.
 */
#include "progress/chapters/StagesService.h"

#include <gtest/gtest.h>

#include "engine/system/Testing.h"
#include "progress/chapters/GameplayRewardController.h"
#include "progress/missions/Testing.h"
#include "progress/rewards/CurrencyService.h"
#include "progress/rewards/RewardService.h"

namespace vantor {
namespace {

// Stages of a chapter needn't stand together: fen comes after dunes but belongs to morning, so its
// index there is 1 and its total index 2. Reward a is worth 1 gem and b 10, so a sum of gems tells
// which were paid.
constexpr const char* kDocument = R"({
  "level_design": {
    "chapters": [{"id": "morning", "rewardId": "a"}, {"id": "evening", "rewardId": "b"}, {"id": "night", "rewardId": "-"}],
    "stages": [
      {"stageId": "woods", "chapterId": "morning", "stagePools": ["pool", "tiles/End"], "rewardId": "b",
       "baseTrainPartsReward": 7},
      {"stageId": "dunes", "chapterId": "evening"}, {"stageId": "fen", "chapterId": "morning"},
      {"stageId": "pass", "chapterId": "night"}, {"stageId": "gate", "chapterId": "night"}],
    "tilePools": [{"poolId": "pool", "tiles": ["tiles/Start"]}]},
  "combat": {"common": {"stageCompletionRewardPercentage": 50, "stageWayRewardPercentage": 100,
                        "stageEnemyRewardPercentage": 30, "stageDefeatRewardPercentage": 10}},
  "economy": {"rewards": [{"id": "a", "group": "Currency", "parameter1": "gems", "parameter2": "1"},
                          {"id": "b", "group": "Currency", "parameter1": "gems", "parameter2": "10"}]}})";

struct Game : ProgressGame {
  explicit Game(const std::filesystem::path& folder, const char* document = kDocument)
      : ProgressGame(folder, document) {
    missions = Serve<TestMissions>(test);
    currencies = Serve<CurrencyService>(test);
    Serve<RewardService>(test);
    stages = Serve<StagesService>(test);
    // Both listeners hold this, so a Game has to stay where it was built.
    bus->AddListener<OnChapterChangedEvent>(
        [this](const OnChapterChangedEvent& event) { told += "chapter " + std::to_string(event.chapterIndex) + ";"; });
    bus->AddListener<NewChapterUnlockedEvent>([this](const NewChapterUnlockedEvent&) { told += "unlocked;"; });
  }
  std::string Place(EStageVisibility visibility) const {
    const StageInfo stage = stages->GetCurrentStage(visibility);
    return engine::Format("{0} {1} {2}", stage.config->stageId, stage.index, stage.totalIndex);
  }
  // Empties both records, so each call tells only what has happened since the last one.
  std::string Told() { return std::exchange(told, {}) + missions->Take(); }

  engine::Ref<TestMissions> missions;
  engine::Ref<CurrencyService> currencies;
  engine::Ref<StagesService> stages;
  std::string told;
};

struct StagesServiceTest : testing::Test {
  engine::TestFolder folder;
};

TEST_F(StagesServiceTest, VictoriesLeadThroughAllChaptersAndThroughTheLastAnew) {
  Game game(folder);
  StagesService& stages = *game.stages;
  struct Case {
    const char* what;
    std::function<void()> step;
    const char* place;
    const char* told;
  };
  // The cases are one story: each step starts where the one before left the player, so none can be
  // moved or run alone. After the last stage the chapter index goes on to 3, though the chapters
  // end at 2, and night is played again. Stored numbers that are too great are held to the last as
  // well: chapter 9 gives night, and stage 9 gives gate at night but fen in the morning.
  const Case cases[] = {
      {"a new player", [] {}, "woods 0 0", ""},
      {"back from the first", [&] { stages.SetPreviousStage(); }, "woods 0 0", ""},
      {"a victory", [&] { stages.SetNextStage(); }, "fen 1 2", ""},
      {"the chapter's last", [&] { stages.SetNextStage(); }, "dunes 0 1",
       "chapter 1;unlocked;FinishChapter 1 evening;"},
      {"again", [&] { stages.SetNextStage(); }, "pass 0 3", "chapter 2;unlocked;FinishChapter 1 night;"},
      {"a victory", [&] { stages.SetNextStage(); }, "gate 1 4", ""},
      {"the last of all", [&] { stages.SetNextStage(); }, "pass 0 3", "chapter 3;unlocked;FinishChapter 1 night;"},
      {"a victory", [&] { stages.SetNextStage(); }, "gate 1 4", ""},
      {"a defeat", [&] { stages.ResetCurrentStage(); }, "pass 0 3", ""},
      {"a chapter that is no more", [&] { game.inventory->SetQuantity("currentChapter", 9); }, "pass 0 3", ""},
      {"a stage that is no more", [&] { game.inventory->SetQuantity("currentStage", 9); }, "gate 1 4", ""},
      {"in a chapter that became shorter", [&] { game.inventory->SetQuantity("currentChapter", 0); }, "fen 1 2", ""},
      {"its victory", [&] { stages.SetNextStage(); }, "dunes 0 1", "chapter 1;unlocked;FinishChapter 1 evening;"},
      {"anew", [&] { stages.ResetData(); }, "woods 0 0", "chapter 0;"},
  };
  for (const Case& each : cases) {
    each.step();
    EXPECT_EQ(game.Place(EStageVisibility::Actual), each.place) << each.what;
    EXPECT_EQ(game.Told(), each.told) << each.what;
  }
}

TEST_F(StagesServiceTest, WhatWasShownCatchesUpAndPaysForTheChaptersBetween) {
  Game game(folder);
  game.stages->SetNextStage();
  game.stages->MarkActualStageAsShown();
  EXPECT_EQ(game.Place(EStageVisibility::Shown), "fen 1 2");
  EXPECT_EQ(game.currencies->Get(CurrencyKeys::gems), 0);
  game.stages->SetNextStage();
  EXPECT_EQ(game.Place(EStageVisibility::Shown), "fen 1 2");
  using enum EStageVisibility;
  // While the shown place lags behind, one stage has two states: fen is won, but the player hasn't
  // been shown that yet.
  EXPECT_EQ(game.stages->GetStageState("morning", "fen", Shown), EStageState::Current);
  EXPECT_EQ(game.stages->GetStageState("morning", "fen", Actual), EStageState::Completed);
  EXPECT_EQ(game.stages->GetStageState("night", "pass", Actual), EStageState::Locked);
  EXPECT_EQ(game.stages->GetStageState("night", "fen", Actual), EStageState::Unknown);
  // 11 is the 1 gem of a and the 10 of b. The second round has nothing left to catch up with and
  // pays no more.
  for (const int gems : {11, 11}) {
    game.stages->MarkActualStageAsShown();
    EXPECT_EQ(game.currencies->Get(CurrencyKeys::gems), gems);
  }
  EXPECT_EQ(game.Place(Shown), "dunes 0 1");
}

// The maker has added chapters, and the game once starts with the old settings.
TEST_F(StagesServiceTest, OneStartWithFewerChaptersCostsNothingAndPaysNothingTwice) {
  {
    Game game(folder);
    game.stages->SetCurrentChapter(2);
    game.stages->MarkActualStageAsShown();
    EXPECT_EQ(game.currencies->Get(CurrencyKeys::gems), 11);
    game.local->Save();
  }
  {
    Game game(folder, R"({"level_design": {
      "chapters": [{"id": "morning", "rewardId": "a"}], "stages": [{"stageId": "woods", "chapterId": "morning"}]}})");
    game.stages->MarkActualStageAsShown();
    game.stages->SetNextStage();
    game.stages->MarkActualStageAsShown();
    game.local->Save();
  }
  Game game(folder);
  // A victory and two catch-ups with a single chapter leave the stored index 2 as it was, so it
  // counts again once the chapters are back.
  EXPECT_EQ(game.stages->GetCurrentChapterIndex(EStageVisibility::Actual), 2);
  game.stages->MarkActualStageAsShown();
  EXPECT_EQ(game.currencies->Get(CurrencyKeys::gems), 11);
}

TEST_F(StagesServiceTest, ARunPaysSharesOfItsStage) {
  Game game(folder);
  // The name pool is replaced by a tile of that pool; tiles/End is no pool's id and stands for
  // itself.
  EXPECT_EQ(game.stages->GenerateNewStage(), (std::vector<std::string>{"tiles/Start", "tiles/End"}));
  int picked = 0;
  game.bus->AddListener<IngameTrainPartsPicked>([&](const IngameTrainPartsPicked&) { ++picked; });
  GameplayRewardController run;
  // Half of the 7 base parts is 3.5, rounded up to 4; the 10% of a defeat are 0.7, rounded up to
  // 1. The gems are the stage's reward b, which a defeat doesn't give.
  EXPECT_EQ(run.GenerateVictoryReward().ToString(), "trainParts=4, gems=10");
  EXPECT_EQ(run.GenerateDefeatReward().ToString(), "trainParts=1");
  // Each pick is rounded up by itself, 2.5 to 3, and parts from the way stop at 100% of the base:
  // 3, 6, then 7 instead of 9.
  for (const int parts : {3, 6, 7, 7}) {
    run.PickTrainParts(2.5f, IngameRewardSource::Way);
    EXPECT_EQ(run.PickedTrainParts(), parts);
  }
  run.PickTrainParts(0.2f, IngameRewardSource::Enemy);
  run.PickTrainParts(-1, IngameRewardSource::Enemy);
  run.PickTrainParts(20, IngameRewardSource::Enemy);
  // Only picks that add something raise the event: three on the way, then 0.2, which counts as 1,
  // and 20. The 32 parts below are 4 for the victory, 7 from the way and 21 from enemies.
  EXPECT_EQ(picked, 5);
  EXPECT_EQ(run.GenerateVictoryReward().ToString(), "trainParts=32, gems=10");
  // More than an int can hold; the sum has to stay positive and within 2147483647.
  run.PickTrainParts(3e9f, IngameRewardSource::Enemy);
  EXPECT_EQ(run.GenerateDefeatReward().ToString(), "trainParts=2147483619");
  EXPECT_EQ(GameplayRewardController::CalculateAmount(10, 30), 3);
}

}  // namespace
}  // namespace vantor
