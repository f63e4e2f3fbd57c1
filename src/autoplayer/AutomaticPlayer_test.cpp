/*
 * Plays whole runs and visits to the station with the automatic player, and checks what they leave
 * in the report, the services and the saved data. Fixed seeds make the runs repeatable, so the
 * numbers can be compared. The player has to be constructed first in each test, as it starts the
 * game whose services are asked afterwards.
 */
#include "autoplayer/AutomaticPlayer.h"

#include <gtest/gtest.h>

#include <bit>

#include "autoplayer/StationVisitor.h"
#include "configuration/game/GameConfigDTO.h"
#include "configuration/types/EntityParameters.h"
#include "core/services/GetService.h"
#include "engine/content/Content.h"
#include "engine/system/Testing.h"
#include "entities/model/EntityService.h"
#include "framework/storage/KilledProcess.h"
#include "framework/storage/SavedTogether.h"
#include "loadout/equipment/EquipmentService.h"
#include "loadout/road/TrainRoadService.h"
#include "loadout/upgrades/UpgradeService.h"
#include "progress/chapters/StagesService.h"
#include "progress/rewards/CurrencyService.h"

namespace vantor {
namespace {

struct RunTest : testing::Test {
  // A folder for each test, as gtest makes a new fixture every time, so no test starts from
  // another's progress.
  const engine::TestFolder device;
};

TEST_F(RunTest, TheFirstStageIsWonAndFullOfEvents) {
  AutomaticPlayer player(device, 1);
  const RunReport run = player.PlayRun();
  EXPECT_TRUE(run.hasWon);
  EXPECT_EQ(run.levelUps, 7);
  EXPECT_GT(run.kills, 250);
  EXPECT_GT(run.abilities, 0);
  EXPECT_GT(run.damage, 0.1f);
  EXPECT_LT(run.firstKill, 5);
  EXPECT_LT(run.firstLevelUp, 30);
  // Bounds the longest gap between events, in seconds. Time on the quiet tiles doesn't count.
  EXPECT_LT(run.longestQuiet, 4);
  EXPECT_EQ(GetService<StagesService>()->GetCurrentStage(EStageVisibility::Actual).totalIndex, 1);
  EXPECT_EQ(player.TakeErrors(), std::vector<std::string>());
}

// The last stage of all is too much for a new train.
TEST_F(RunTest, ALostTrainIsRevivedOnceAndGivesUpWhatItHad) {
  AutomaticPlayer player(device, 1);
  const auto stages = GetService<StagesService>();
  stages->SetCurrentChapter(4);
  stages->SetCurrentStage(2);
  const RunReport run = player.PlayRun({.revivals = 1});
  EXPECT_FALSE(run.hasArrived);
  // The first defeat uses up the one revival, and the second ends the run.
  EXPECT_EQ(run.defeats, 2);
  EXPECT_GT(run.levelUps, 0);
  EXPECT_GE(GetService<CurrencyService>()->Get(CurrencyKeys::trainParts), 24);
  // After the defeat the player is back at the first stage of the chapter, and the upgrades picked
  // during the run are gone.
  EXPECT_EQ(stages->GetCurrentStageLocalIndex(EStageVisibility::Actual), 0);
  EXPECT_FALSE(GetService<UpgradeService>()->GetEntityLevel("teaCar").Exists());
  EXPECT_EQ(player.TakeErrors(), std::vector<std::string>());
}

// Whatever a phone that goes off leaves behind: the last stage is won and paid for, or neither.
TEST_F(RunTest, ThePresentForTheLastStageOfAllComesOnceWithItsVictory) {
  const engine::TestFolder killed;
  int kills = 0;
  {
    AutomaticPlayer player(device, 1, std::make_unique<engine::SteppedClock>(), [] {
      const auto config = engine::Content::Current().Load<GameConfigDTO>("ZelkorServices/Data/GameConfigDTO");
      // Two tiles make the stage short. It has to happen before the start, which is why it is
      // passed as preparation.
      for (StageConfigDTO& stage : config->level_design.stages) stage.stagePools = {"tiles/Start", "tiles/Station"};
    });
    const auto stages = GetService<StagesService>();
    stages->SetCurrentChapter(stages->ChaptersCount() - 1);
    stages->SetCurrentStage(2);
    stages->MarkActualStageAsShown();
    // Starts from nothing, so that the count below shows the present alone.
    GetService<CurrencyService>()->Set(CurrencyKeys::gems, 0);
    std::string state;
    const auto look = [&] {
      // The old state is compared with the new one that has just replaced it, so a copy is made
      // only when the saved data has changed. The copies are numbered from 0, and kills ends as
      // their count.
      if (std::exchange(state, StateOf(device)) != state) CopyAsKilled(device, killed / std::to_string(kills++));
    };
    SavedTogether::Ended().Add(look);
    player.Depart();
    while (player.Step()) {
      EntityController* train = GetService<EntityService>()->TryGettingPlayerEntity();
      // Set again in every step, as the train may only appear after some frames. Nothing may end
      // this run but victory.
      if (train != nullptr) train->SetParameter(EntityParameters::INDESTRUCTIBLE, 1);
    }
    player.GoHome();
    // Catches what was saved last, after the way home.
    look();
  }
  int wins = 0;
  for (int i = 0; i < kills; ++i) {
    AutomaticPlayer player(killed / std::to_string(i), 1);
    const bool hasWon = GetService<StagesService>()->IsFirstStageInChapter();
    const int stamps = GetService<CurrencyService>()->Get(CurrencyKeys::gems);
    // The division gives 0 below 250 and 1 from 250 to 499. A present that came twice would make 2
    // and fail, as would a victory without it or the other way round.
    EXPECT_EQ(stamps / 250, hasWon) << stamps;
    wins += hasWon;
  }
  // Copies from both sides of the victory are needed, or the comparison above would have shown
  // nothing.
  EXPECT_GT(wins, 0);
  EXPECT_LT(wins, kills);
}

TEST_F(RunTest, WhoComesHomeWithPartsMakesHisTrainStronger) {
  AutomaticPlayer player(device, 1);
  const auto currencies = GetService<CurrencyService>();
  currencies->Set(CurrencyKeys::trainParts, 300);
  StationVisitor visitor;
  int ads = 3;
  EXPECT_GT(visitor.Visit(player.app, ads), 5);
  // The visitor lowers the count that he is given, and here he uses up all three.
  EXPECT_EQ(ads, 0);
  EXPECT_EQ(currencies->Get(CurrencyKeys::keyChestCommon), 0) << "all chests are open";
  const auto equipment = GetService<EquipmentService>();
  EXPECT_GT(equipment->EquippedParametersGroup().Train.GetValue(EquipmentParameterType::Health), 1000);
  EXPECT_FALSE(GetService<TrainRoadService>()->CanAffordCurrentUpgrade());
  EXPECT_GT(visitor.TakeNews(), 5);
  // No ads are left and the parts are spent, so a second visit must find nothing to do.
  EXPECT_EQ(visitor.Visit(player.app, ads), 0) << "nothing is left to buy";
  EXPECT_EQ(player.TakeErrors(), std::vector<std::string>());
}

// Where everybody is, and how he is.
uint64_t Fingerprint() {
  uint64_t print = 0;
  // Works on the bits of each float, so even the smallest deviation changes the print, and the
  // order of the entities matters as well.
  const auto mix = [&](float value) { print = (print ^ std::bit_cast<uint32_t>(value)) * 0x100000001b3; };
  for (EntityController& entity : GetService<EntityService>()->GetControllers()) {
    const engine::Vector3 place = entity.TargetPosition();
    for (const float value : {place.x, place.y, place.z}) mix(value);
    mix(entity.GetParameterValue(EntityParameters::CURRENT_HEALTH));
  }
  return print;
}

TEST_F(RunTest, TheSameSeedMakesTheSameRun) {
  std::vector<uint64_t> first;
  for (const bool isSecond : {false, true}) {
    // The first game has saved its progress here, and the second must begin from the same empty
    // device.
    std::filesystem::remove_all(device);
    AutomaticPlayer player(device, 5);
    player.Depart();
    for (size_t step = 0; step < 2000 && player.Step(); ++step) {
      if (!isSecond) {
        first.push_back(Fingerprint());
      } else {
        // Stops at the first step that differs, which tells where the two runs part.
        ASSERT_EQ(Fingerprint(), first[step]) << "in step " << step;
      }
    }
  }
}

}  // namespace
}  // namespace vantor
