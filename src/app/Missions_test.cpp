// The missions as a player has them. The pictures are saved where tests keep theirs, as missions_*.png.
#include "app/StationTesting.h"
#include "configuration/game/GameConfigService.h"
#include "engine/interface/Image.h"
#include "framework/startup/ServicesInitializer.h"
#include "inventory/resources/PlayerInventoryService.h"
#include "inventory/resources/ResourceKeys.h"
#include "loadout/road/TrainRoadService.h"
#include "meta/missions/MissionsHolderView.h"
#include "progress/daily/MissionsService.h"
#include "progress/rewards/CurrencyService.h"
#include "ui/buttons/DebugButton.h"

namespace vantor {
namespace {

using namespace engine;

// The tests change the economy that the running game uses and then reset the missions, so that new
// ones are drawn from it. The order matters: a change after the reset isn't drawn.
class MissionsTest : public StationTest {
 protected:
  // That in use.
  static EconomyConfigDTO& Economy() {
    // The service hands it out as const. Writing through the reference changes the very object the
    // game reads, with no restart.
    return const_cast<GameConfigDTO&>(Get<GameConfigService>()->GameConfig()).economy;
  }
  // Two missions that any run completes, and others of which none does.
  void DrawMissions() {
    auto& missions = Economy().missions;
    missions = {{.id = "run", .category = "hard", .type = "PlayXStages", .completionAmount = 1},
                {.id = "other", .category = "medium", .type = "PlayXStages", .completionAmount = 1},
                {.id = "ads", .category = "medium", .type = "WatchRewardedVideo", .completionAmount = 3},
                {.id = "chapter", .category = "easy", .type = "FinishChapter", .completionAmount = 2},
                {.id = "friends", .category = "easy", .type = "FinishChapter", .completionAmount = 4}};
    for (MissionConfigDTO& mission : missions) {
      // Chapters 1 to 9 keep the missions open to the new player of these tests.
      mission.minChapter = 1;
      mission.maxChapter = 9;
      mission.description = "Do what " + mission.id + " says.";
    }
    Get<MissionsService>()->DebugResetWeekly();
  }
};

TEST_F(MissionsTest, ARunCompletesThemAndTheirPointsBringRewards) {
  GiveUp();
  Tap("Missions");
  test.Seconds(0.3);
  EXPECT_TRUE(Shows("Opens at road step 1."));
  TakePicture("missions_locked");
  Get<PlayerInventoryService>()->SetQuantity(ResourceKeys::trainRoadProgress, 20);
  DrawMissions();
  // Leaves the locked message time to go. There must be no mark yet, since the missions are
  // freshly drawn.
  test.Seconds(3);
  EXPECT_FALSE(HasElement("Missions/Mark"));

  Tap("Depart");
  AwaitRun();
  Win();
  test.Seconds(1);
  EXPECT_TRUE(HasElement("Missions/Mark"));
  TakePicture("missions_station");
  const auto currencies = Get<CurrencyService>();
  // Read after the run, so that what the run itself pays isn't taken for a mission reward.
  const int parts = currencies->Get(CurrencyKeys::trainParts), stamps = currencies->Get(CurrencyKeys::gems),
            keys = currencies->Get(CurrencyKeys::keyChestCommon);
  Tap("Missions");
  AwaitContext(EGameContext::MISSIONS);
  test.Seconds(1);
  EXPECT_TRUE(Shows("0/3"));
  TakePicture("missions_popup");

  Tap("Claim");
  Tap("Claim");
  // Two missions are complete, so this tap must change nothing: the points stay at the 70 of the
  // first two.
  Tap("Claim");  // there is no third one
  test.Seconds(1);
  EXPECT_TRUE(Shows("70"));
  TakePicture("missions_claimed");
  Tap("Reward");  // the first milestone claims all three
  test.Seconds(3);
  TakePicture("missions_reward");
  // The exact sums show that one tap paid all three milestones, and none of them twice.
  EXPECT_EQ(currencies->Get(CurrencyKeys::trainParts), parts + 20);
  EXPECT_EQ(currencies->Get(CurrencyKeys::gems), stamps + 5);
  EXPECT_EQ(currencies->Get(CurrencyKeys::keyChestCommon), keys + 1);

  // The condition itself does the work: as long as the station isn't back, each call touches
  // beside the panel for one frame and asks again. So it doesn't matter how many touches the
  // rewards need.
  Await(
      [&] {
        if (Get<GameContextService>()->GetContext() == EGameContext::META) return true;
        const Vector2 beside{540, 30};
        Input::Current().PressPointer(0, beside);
        test.Frames();
        Input::Current().ReleasePointer(0, beside);
        return false;
      },
      "the way back");
  test.Seconds(1);
  EXPECT_TRUE(Shows(std::to_string(parts + 20)));
  EXPECT_TRUE(Shows(std::to_string(stamps + 5)));
  EXPECT_FALSE(HasElement("Missions/Mark"));
}

TEST_F(MissionsTest, WhoComesToTheStationHasLoggedIn) {
  Get<PlayerInventoryService>()->SetQuantity(ResourceKeys::trainRoadProgress, 20);
  Economy().missions = {{.id = "login",
                         .category = "easy",
                         .type = "LogInToGame",
                         .minChapter = 1,
                         .maxChapter = 1,
                         .completionAmount = 1}};
  // Without milestones, only the mission itself can be ready to claim.
  Economy().missionRewards.clear();
  Get<MissionsService>()->DebugResetDaily();
  // The game is running, but still in its first run. The login counts only on arrival at the
  // station.
  EXPECT_FALSE(Get<MissionsService>()->HasMissionsReadyToClaim());
  GiveUp();
  EXPECT_TRUE(Get<MissionsService>()->HasMissionsReadyToClaim());
  // The economy in use is replaced when the game begins anew, so the mission also has to be in the
  // configuration it is built from.
  config->economy.missions = Economy().missions;
  // One whole day in seconds, 86400, without waiting for it.
  static_cast<SteppedClock&>(test.app.Clock()).Advance(24 * 3600);
  AwaitElement("Good morning");
  test.Seconds(1);
  Tap("Good morning");
  // One retry means that the services were set up again within the same process.
  Await([] { return ServicesInitializer::Instance()->Stats().RetryCount() == 1; }, "the new day");
  AwaitElement("Play");
  test.Seconds(1);
  EXPECT_TRUE(Get<MissionsService>()->HasMissionsReadyToClaim()) << "the game has begun anew without a start";
}

TEST_F(MissionsTest, TestersCompleteThemAndGoAlongTheRoadWithOneTouch) {
  GiveUp();
  DebugButton::ShowAll(true);
  Tap("Road");
  test.Seconds(1);
  Tap("Next step");
  // The missions open at road step 1, so the tap on them below depends on this.
  Await([] { return Get<TrainRoadService>()->GetCurrentUpgradeIndex() == 1; }, "the step");
  test.Seconds(3);
  Tap("Station");
  Tap("Missions");
  AwaitContext(EGameContext::MISSIONS);
  test.Seconds(1);
  Tap("Done");
  EXPECT_TRUE(Get<MissionsService>()->HasMissionsReadyToClaim());
}

TEST_F(MissionsTest, TheBarsLeadFromMilestoneToMilestone) {
  GiveUp();
  const auto inventory = Get<PlayerInventoryService>();
  inventory->SetQuantity(ResourceKeys::trainRoadProgress, 20);
  Economy().missionRewards = {{"a", "daily", 10, "dailyMilestone1"},
                              {"b", "daily", 30, "dailyMilestone1"},
                              {"c", "daily", 60, "dailyMilestone1"},
                              {"d", "weekly", 50, "dailyMilestone1"}};
  const auto open = [&] {
    Tap("Missions");
    AwaitContext(EGameContext::MISSIONS);
    test.Seconds(1);
  };
  // Paths begin two levels above the holder, where the tracks lie beside the list of missions.
  const auto element = [](std::string_view path) {
    return Find<MissionsHolderView>().Transform().Parent()->Parent()->Find(path)->Owner().RectTransform();
  };
  // The name of the resource is put together from the track, as in dailyMissionPoints. The bar
  // moves to its new place, hence the wait before reading it.
  const auto fill = [&](std::string_view track, int points) {
    inventory->SetQuantity(std::string(track) + "MissionPoints", points);
    test.Seconds(0.6);
    return element(track == "daily" ? "Today/Fill" : "Week/Fill")->Get<Image>()->FillAmount();
  };
  open();
  // Each of the three milestones takes a third of the bar, however far apart their points are. 5
  // is half of the way to 10, so 1/6; 20 is half of the way from 10 to 30, so 1/3 + 1/6 = 0.5.
  // Beyond the last one the bar stays full.
  for (const auto& [points, part] : {std::pair{5, 1 / 6.0f}, {10, 1 / 3.0f}, {20, 0.5f}, {30, 2 / 3.0f}, {99, 1.0f}}) {
    EXPECT_FLOAT_EQ(fill("daily", points), part) << points;
  }
  EXPECT_FLOAT_EQ(fill("weekly", 20), 0.4f);
  const auto bar = element("Today/Fill"),
             last = element("Today/Milestones")->Children()[2]->Find("Reward")->Owner().RectTransform();
  // The end of the bar has to meet the third reward on the screen, or the fills above would point
  // beside their milestones.
  EXPECT_NEAR(bar->TransformPoint({bar->Rect().MaxX(), 0, 0}).x, last->Position().x, 1);
  Tap("Close");
  AwaitContext(EGameContext::META);
  // With 99 points the three daily milestones are reached, while 20 of 50 isn't enough for the
  // weekly one.
  EXPECT_TRUE(Shows("3")) << "on the button";
  std::erase_if(Economy().missionRewards, [](const auto& reward) { return reward.type == "weekly"; });
  open();
  // A track without milestones stays empty, whatever the points are.
  EXPECT_EQ(fill("weekly", 30), 0);
  // Opening must not add the rows a second time.
  EXPECT_EQ(Find<MissionsHolderView>().Transform().ChildCount(), 5) << "also when it is opened again";

  Tap("Close");
  AwaitContext(EGameContext::META);
  for (MissionCategoriesConfigDTO& category : Economy().missionCategories) category.missionAmount = 3;
  // The new amounts take effect only with a fresh draw, which makes nine rows out of five.
  Get<MissionsService>()->DebugResetDaily();
  open();
  EXPECT_EQ(Find<MissionsHolderView>().Transform().ChildCount(), 9);
  Tap("Close");  // it is still on the screen
}

}  // namespace
}  // namespace vantor
