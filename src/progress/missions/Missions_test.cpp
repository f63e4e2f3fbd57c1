/*
 * Tests the way of a mission from report to reward, the tracker's search for its service, and the
 * content check for missions. Each test starts its own game in a temporary folder, with
 * TestMissions in place of the real service where one is needed.
 */
#include <gtest/gtest.h>

#include "engine/content/ContentChecks.h"
#include "engine/system/Testing.h"
#include "progress/missions/AnalyticsTournamentUpdateEvent.h"
#include "progress/missions/MissionController.h"
#include "progress/missions/MissionTracker.h"
#include "progress/missions/Testing.h"

namespace vantor {
namespace {

// One mission that counts only gems, needs 500 of them and pays the 10 points of its category.
constexpr const char* kDocument = R"({"economy": {
  "missionCategories": [{"id": "easy", "rewardAmount": 10}],
  "missions": [{"id": "spend", "category": "easy", "type": "SpendCurrency", "parameters": ["gems"],
                "completionAmount": 500}]}})";

struct MissionsTest : testing::Test {
  engine::TestFolder folder;
};

TEST_F(MissionsTest, CountWhatFitsAndPayOnceForTheDayAndTheWeek) {
  ProgressGame game(folder, kDocument);
  const auto missions = Serve<TestMissions>(game.test);
  const auto info = engine::New<MissionInfo>(game.config->economy.missions[0]);
  // The controller shares this info with the test, which can therefore look at the amount and save
  // it.
  MissionController mission(info, *missions);
  std::string collected;
  game.bus->AddListener<AnalyticsTournamentUpdateEvent>([&](const AnalyticsTournamentUpdateEvent& event) {
    collected += event._stepName + " " + event._status + " " + event._missionId;
  });
  info->MarkAsInProgress();

  mission.AddProgress(400, "gems");
  // Not among the parameters, so it adds nothing. The next report names no parameter and counts:
  // 400 + 99 = 499, one short of the goal.
  mission.AddProgress(400, "trainParts");
  mission.AddProgress(99, "");
  EXPECT_EQ(info->Amount(), 499);
  // Not ready yet, so this must pay nothing.
  mission.ClaimReward();
  EXPECT_EQ(game.inventory->GetQuantity("dailyMissionPoints"), 0);
  EXPECT_EQ(game.inventory->GetQuantity("missionsspend_progress"), 0) << "in memory until it is saved";
  info->SaveProgress();
  EXPECT_EQ(game.inventory->GetQuantity("missionsspend_progress"), 499);
  EXPECT_EQ(game.inventory->GetQuantity("spend"), 1);

  // 499 plus the largest int has to stay at that limit.
  mission.AddProgress(std::numeric_limits<int>::max(), "gems");
  EXPECT_TRUE(mission.IsReadyToClaim()) << "progress doesn't wrap around";
  mission.ClaimReward();
  // Brings the amount in memory back to 500, so only the claimed status prevents a second payment.
  mission.AddProgress(500, "gems");
  mission.ClaimReward();
  EXPECT_EQ(game.inventory->GetQuantity("dailyMissionPoints"), 10);
  EXPECT_EQ(game.inventory->GetQuantity("weeklyMissionPoints"), 10);
  EXPECT_EQ(game.inventory->GetQuantity("missionsspend_progress"), 0);
  EXPECT_EQ(collected, "collect SUCCESS SpendCurrency_500_07/03/2024");
  // The new amount has set the flag again, so this save writes the status too. A new info then has
  // to read it back as claimed.
  info->ResetProgress();
  info->SaveProgress();
  EXPECT_EQ(engine::New<MissionInfo>(info->MissionConfig())->Status(), MissionStatus::Claimed);
}

TEST_F(MissionsTest, ReportsReachTheServiceOnceItIsThereAndALoginCountsOnce) {
  ProgressGame game(folder);
  const MissionTracker tracker("DefeatEntities");
  // Nothing implements the missions interface yet, so this report is lost and doesn't appear in
  // the result.
  tracker.AddProgress(1, "nib");
  const auto missions = Serve<TestMissions>(game.test);
  tracker.AddProgress(2, "nib");
  engine::SceneObject::Create("A")->Add<LoginMissionTracker>();
  engine::SceneObject::Create("B")->Add<LoginMissionTracker>();
  // The second login component adds nothing. The gap before the last semicolon is the empty
  // parameter of the login.
  EXPECT_EQ(missions->Take(), "DefeatEntities 2 nib;LogInToGame 1 ;");
}

TEST_F(MissionsTest, TheContentCheckFindsMissionsThatNobodyOrEverybodyCompletes) {
  ProgressGame game(folder, "{}");
  const auto config = engine::New<GameConfigDTO>();
  // "burn" has a type that isn't reported, and "gift" sets no completion amount. "good" has
  // neither problem.
  config->economy.missions = {{.id = "good", .type = "FinishChapter", .completionAmount = 1},
                              {.id = "burn", .type = "FireDamage", .completionAmount = 1},
                              {.id = "gift", .type = "FinishChapter"}};
  std::string told;
  engine::ContentChecks::Current().Run(*config, [&](std::string message) { told += message; });
  EXPECT_NE(told.find("Nobody could complete burn"), std::string::npos);
  EXPECT_NE(told.find("nothing to do for gift"), std::string::npos);
  // Searches all messages together, so no check may mention this id for any reason.
  EXPECT_EQ(told.find("good"), std::string::npos);
}

}  // namespace
}  // namespace vantor
