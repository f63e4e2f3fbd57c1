/*
 * Runs the missions service through whole starts of the game, on folders that outlive each start
 * and with a clock that has a local time of its own. The tests claim everything on day after day,
 * set the clock wrong, copy the folder in the middle of claims and read the time left. What was
 * paid is compared with what the configuration promises, with currencies and events turned into
 * text. A Game has to be gone before the next one starts on its folder, as a start reads what the
 * last one stored.
 */
#include "progress/daily/MissionsService.h"

#include <gtest/gtest.h>

#include "configuration/game/GameConfigDTO.h"
#include "configuration/game/GameConfigService.h"
#include "engine/base/Format.h"
#include "engine/content/ContentChecks.h"
#include "engine/system/Testing.h"
#include "framework/events/ApplicationEvents.h"
#include "framework/storage/KilledProcess.h"
#include "inventory/requirements/Testing.h"
#include "inventory/resources/PlayerInventoryService.h"
#include "inventory/resources/ResourceKeys.h"
#include "progress/chapters/StagesService.h"
#include "progress/missions/AnalyticsMissionEvents.h"
#include "progress/missions/AnalyticsTournamentUpdateEvent.h"
#include "progress/missions/MissionInfo.h"
#include "progress/rewards/CurrencyService.h"
#include "progress/rewards/RewardHelper.h"
#include "progress/rewards/RewardService.h"
#include "ui/buttons/AnalyticsScreenEvents.h"

namespace vantor {
namespace {

using namespace std::chrono_literals;
using engine::UtcTime;
using std::chrono::days;
using Keys = ResourceKeys;

// In 2025, March 17 is a Monday, so a day number divisible by 7 starts a week in these tests.
constexpr UtcTime kMonday = std::chrono::sys_days(std::chrono::year(2025) / 3 / 17);

// An hour east of UTC, and two from the second Sunday to the third.
class Device : public engine::SteppedClock {
 public:
  // Tests give local time, but the stepped clock wants UTC. To find the offset, the time is first
  // taken as one hour ahead: noon on the second Sunday is tried as 11:00 UTC, where the offset is
  // 2h, so the clock starts at 10:00 UTC.
  explicit Device(UtcTime localNow) : SteppedClock(localNow - OffsetAt(localNow - 1h)) {}
  std::chrono::seconds UtcOffset(UtcTime at) const override { return OffsetAt(at); }

 private:
  static std::chrono::seconds OffsetAt(UtcTime at) {
    // The bounds are in UTC: the change comes on the second Sunday at 1:00 UTC, when local clocks
    // go from 2:00 to 3:00, and is undone a week later.
    return at >= kMonday + days(13) + 1h && at < kMonday + days(20) + 1h ? 2h : 1h;
  }
};

// The requirement is met from the start, so progress counts at once; the other settings are the
// shipped ones.
constexpr const char* kDocument =
    R"({"requirements": {"requirements": [{"requirementId": "missions_button", "requirementType": "static", "value": 1}]}})";

// A start of the game, with the shipped configuration unless the document says otherwise.
struct Game : RequirementsGame {
  Game(const std::filesystem::path& folder, UtcTime localNow, std::string document = kDocument)
      : RequirementsGame(folder, std::make_unique<Device>(localNow), std::move(document)) {
    bus = Serve<EventDispatcherService>(test);
    inventory = Serve<PlayerInventoryService>(test);
    economy = &Serve<GameConfigService>(test)->GameConfig().economy;
    Serve<CurrencyService>(test);
    rewards = Serve<RewardService>(test);
    RewardHelper::SetPopup([this](const Reward&) { ++popups; });
    Serve<StagesService>(test);
    // The listeners have to be there before MissionsService is served, since its initialization
    // raises the start events.
    bus->AddListener<AnalyticsMissionStartEvent>([this](const auto& event) {
      events += engine::Format("start {0} {1};", event.missionConfig.id, event.indexId);
    });
    bus->AddListener<AnalyticsTournamentUpdateEvent>(
        [this](const auto& event) { events += event._stepName + " " + event._missionGoal + ";"; });
    missions = Serve<MissionsService>(test);
    Begin();
  }

  void CompleteMissions() const {
    for (const auto& mission : missions->GetActiveMissions()) {
      // Progress goes by type, so missions that share one also get each other's amounts; more than
      // the goal does no harm here.
      missions->AddProgress(mission->Type(), mission->CompletionAmount(), {});
    }
  }
  void ClaimMissions() const {
    for (const auto& mission : missions->GetActiveMissions()) missions->ClaimMission(mission->Id());
  }
  void ClaimMilestones() const {
    missions->ClaimRewards(missions->GetActiveRewardsByType(Keys::dailyMissionType, Keys::dailyMissionPoints));
    missions->ClaimRewards(missions->GetActiveRewardsByType(Keys::weeklyMissionType, Keys::weeklyMissionPoints));
  }
  std::string Missions() const {
    std::string text;
    for (const auto& mission : missions->GetActiveMissions()) {
      // A claimed mission is written with 0, whatever its own amount says.
      const int amount = mission->Claimed() ? 0 : mission->Amount();
      text += engine::Format("{0} {1} {2};", mission->Id(), engine::EnumText(mission->Status()), amount);
    }
    return text;
  }
  // All that a track gives, so often.
  Reward WholeTrack(std::string_view type, int times) const {
    Reward sum;
    for (const MissionRewardConfigDTO& row : economy->missionRewards) {
      // value() throws if a milestone names no known reward, so this also asks that the shipped
      // rows have theirs.
      if (row.type == type) sum.Merge(rewards->GetReward(row.rewardId).value() * static_cast<float>(times));
    }
    return sum;
  }
  static std::string Owned() {
    constexpr RewardGroup kCurrencies[] = {RewardGroup::Currency};
    return Sorted(RewardHelper::PlayerStateToReward(kCurrencies));
  }
  static std::string Sorted(const Reward& reward) {
    std::vector<std::string> lines;
    for (const auto& resource : reward.Resources()) lines.push_back(resource->ToString());
    // The order of resources depends on how rewards were merged; sorted, equal sums give equal
    // texts.
    std::ranges::sort(lines);
    std::string text;
    for (const std::string& line : lines) text += line + ";";
    return text;
  }

  engine::Ref<EventDispatcherService> bus;
  engine::Ref<PlayerInventoryService> inventory;
  engine::Ref<RewardService> rewards;
  engine::Ref<MissionsService> missions;
  const EconomyConfigDTO* economy;
  std::string events;
  int popups = 0;
};

class MissionsServiceTest : public testing::Test {
 protected:
  const engine::TestFolder folder;
};

// He comes at any hour of the day, and does all that there is to do, over two changes of the hour.
TEST_F(MissionsServiceTest, EachDayAndEachWeekPaysOnce) {
  // The gaps between visits vary widely: nearly 48 hours from day 0 to day 1, but only two and a
  // half from 23:59:59 on day 1 to 2:30 on day 2. The calendar has to decide, not the time that
  // has passed.
  constexpr std::chrono::seconds kHours[] = {1s, 24h - 1s, 2h + 30min, 12h, 3h, 23h};
  for (int day = 0; day < 15; ++day) {
    SCOPED_TRACE(day);
    const UtcTime morning = kMonday + days(day);
    std::string set;
    {
      const Game game(folder, morning + kHours[day % std::size(kHours)]);
      EXPECT_EQ(game.inventory->GetQuantity(Keys::dailyMissionPoints), 0);
      // Weekly points are empty on days 0, 7 and 14 and must have lasted on the others.
      EXPECT_EQ(game.inventory->GetQuantity(Keys::weeklyMissionPoints) == 0, day % 7 == 0);
      game.CompleteMissions();
      game.ClaimMissions();
      // The second round of claims must change nothing; the sums below would show it.
      game.ClaimMissions();
      game.ClaimMilestones();
      game.ClaimMilestones();
      set = game.Missions();
      // On the last day of a week all that was ever paid is added up: on day 13 that is 14 daily
      // tracks and 2 weekly ones.
      if (day % 7 == 6) {
        EXPECT_EQ(Game::Owned(), Game::Sorted(game.WholeTrack(Keys::dailyMissionType, day + 1) +
                                              game.WholeTrack(Keys::weeklyMissionType, (day + 1) / 7)));
      }
    }
    // Again on that day, and with a device that was set back by one.
    for (const UtcTime again : {morning + 24h - 1s, morning - 24h + 12h}) {
      const Game game(folder, again);
      // Noon of the day before sees a stored date one day ahead, and on a Monday also a stored
      // week that is one ahead. Both are within the tolerance, so the claimed set stays and
      // nothing can be earned again.
      EXPECT_EQ(game.Missions(), set);
      const std::string owned = Game::Owned();
      game.CompleteMissions();
      game.ClaimMissions();
      game.ClaimMilestones();
      EXPECT_EQ(Game::Owned(), owned);
    }
  }
}

TEST_F(MissionsServiceTest, ADateFromAClockThatWasSetWrongDoesntLast) {
  {
    // A temporary, gone at the end of the statement; it leaves dates some 27 years ahead in the
    // folder.
    Game(folder, kMonday + days(10'000));
  }
  const Game game(folder, kMonday + days(1));
  // The far dates count as over, so the start replaces them with its own Tuesday and the Monday
  // before it.
  EXPECT_EQ(game.inventory->GetQuantity(MissionsService::LastDailyRequestKey), 20250318);
  EXPECT_EQ(game.inventory->GetQuantity(MissionsService::LastWeeklyRequestKey), 20250317);
}

// A kill at any change that a claim makes.
TEST_F(MissionsServiceTest, WhatIsClaimedIsPaidAfterAKillAtAnyMoment) {
  int copies = 0;
  const auto copyPath = [&](int copy) { return folder / std::to_string(copy); };
  {
    const Game game(folder / "player", kMonday);
    game.CompleteMissions();
    // Each change of an item, also one in the middle of a claim, copies the folder as a kill at
    // that moment would leave it. The subscription has to be kept, or the copying would stop.
    const engine::Subscription changes =
        game.inventory->RegisterToAnyItemChange(engine::Delegate<void(const InventoryTransactionData&)>(
            [&](const InventoryTransactionData&) { CopyAsKilled(folder / "player", copyPath(copies++)); }));
    for (const auto& mission : game.missions->GetActiveMissions()) {
      game.missions->ClaimMission(mission->Id());
      // Milestones are claimed after each mission, so the copies catch many states between nothing
      // and everything claimed.
      game.ClaimMilestones();
    }
  }
  // Without copies the loop below would check nothing and still pass.
  EXPECT_GT(copies, 20);
  for (int copy = 0; copy < copies; ++copy) {
    // The same day as before, so the start restores the set instead of drawing a new one.
    const Game game(copyPath(copy), kMonday);
    int points = 0;
    for (const auto& mission : game.missions->GetActiveMissions()) {
      // Each claimed mission adds its points to both tracks, and milestones don't use them up, so
      // both totals must equal this sum.
      if (mission->Claimed()) points += mission->GetRewardAmount();
    }
    Reward received;
    for (const MissionRewardConfigDTO& row : game.economy->missionRewards) {
      // The marks tell what should have been paid, and the currencies must agree: neither a mark
      // without its reward nor a reward without its mark.
      if (game.missions->IsRewardClaimed(row.id)) received.Merge(game.rewards->GetReward(row.rewardId).value());
    }
    ASSERT_EQ(game.inventory->GetQuantity(Keys::dailyMissionPoints), points) << copy;
    ASSERT_EQ(game.inventory->GetQuantity(Keys::weeklyMissionPoints), points) << copy;
    ASSERT_EQ(Game::Owned(), Game::Sorted(received)) << copy;
  }
}

// A new player is in chapter 1, so category a has only ads and runs open and both are drawn,
// whatever the random choice; b has no missions at all. One claim brings 10 points, which reaches
// lost and first but not second. The reward of lost doesn't exist, while those of the other two
// come from the shipped configuration.
constexpr const char* kSmall = R"({
  "requirements": {"requirements": [{"requirementId": "missions_button", "requirementType": "inventory",
                                     "key": "trainRoadProgress", "comparator": ">=", "value": 20}]},
  "economy": {
    "missionCategories": [{"id": "a", "missionAmount": 2, "rewardAmount": 10}, {"id": "b", "missionAmount": 1}],
    "missions": [
      {"id": "later", "category": "a", "type": "FinishChapter", "minChapter": 2, "maxChapter": 9, "completionAmount": 1},
      {"id": "ads", "category": "a", "type": "WatchRewardedVideo", "minChapter": 1, "maxChapter": 1, "completionAmount": 2},
      {"id": "runs", "category": "a", "type": "PlayXStages", "minChapter": 1, "maxChapter": 1, "completionAmount": 3}],
    "missionRewards": [
      {"id": "lost", "type": "daily", "requiredPoints": 10, "rewardId": "nowhere"},
      {"id": "first", "type": "daily", "requiredPoints": 10, "rewardId": "dailyMilestone1"},
      {"id": "second", "type": "daily", "requiredPoints": 20, "rewardId": "dailyMilestone2"}]}})";

TEST_F(MissionsServiceTest, ProgressCountsOnceTheMissionsAreOpenAndOutlastsAStart) {
  {
    Game game(folder, kMonday, kSmall);
    EXPECT_EQ(game.Missions(), "ads InProgress 0;runs InProgress 0;");
    EXPECT_NE(game.events.find("start ads"), std::string::npos);
    game.bus->Raise(RewardedButtonPressedAnalyticsEvent());
    // The requirement asks for 20 and isn't met yet, so the press is not counted, not even for
    // later.
    EXPECT_EQ(game.Missions(), "ads InProgress 0;runs InProgress 0;");
    // Meets the requirement while the game runs, which the service learns through its
    // registration.
    game.inventory->SetQuantity(Keys::trainRoadProgress, 20);
    game.bus->Raise(RewardedButtonPressedAnalyticsEvent());
    game.missions->AddProgress("PlayXStages", 1, {});
    // Stores the progress so far, one for each mission; the next start must find exactly that.
    game.bus->Raise(OnApplicationPauseEvent{true});
    game.missions->AddProgress("PlayXStages", 1, {});  // killed before it is saved
  }
  Game game(folder, kMonday + 5h, kSmall);
  EXPECT_EQ(game.Missions(), "ads InProgress 1;runs InProgress 1;");
  // Restored missions raise their start event again, but no tournament event, which would have
  // left its own text here.
  EXPECT_EQ(game.events, "start ads 0;start runs 1;");
  std::string updates;
  const engine::Subscription listening = game.missions->RegisterOnMissionsUpdated(
      MissionsService::Listener([&](const std::string& change) { updates += change + ";"; }));
  // 1 and 5 exceed the goal of 3; one call gives one notice.
  game.missions->AddProgress("PlayXStages", 5, {});
  EXPECT_TRUE(game.missions->HasMissionsReadyToClaim());
  game.missions->ClaimMission("runs");
  EXPECT_EQ(game.Missions(), "ads InProgress 1;runs Claimed 0;");
  game.missions->ClaimMission("nowhere");

  // What has no reward keeps nobody from the others, and isn't lost.
  const auto milestones = game.missions->GetActiveRewardsByType(Keys::dailyMissionType, Keys::dailyMissionPoints);
  // In the order of the configuration: lost, then first.
  ASSERT_EQ(milestones.size(), 2u);
  // first is listed twice and must be paid once, and lost, ahead of it, must not keep it from
  // being paid.
  game.missions->ClaimRewards({milestones[0], milestones[1], milestones[1]});
  EXPECT_FALSE(game.missions->IsRewardClaimed("lost"));
  EXPECT_EQ(Game::Owned(), Game::Sorted(game.rewards->GetReward("dailyMilestone1").value()));
  EXPECT_TRUE(game.test.Logged("nowhere", engine::LogKind::Error));
  game.missions->ClaimReward(*milestones[1]);
  // The batch showed one popup, and claiming first again showed none, though it still gave its
  // notice.
  EXPECT_EQ(game.popups, 1);
  // One runs from the progress and one from the claim, then a notice for each later call, even
  // where nothing changed.
  EXPECT_EQ(updates, "runs;runs;nowhere;rewards_claimed_batch;reward_claimed:first;");
}

TEST_F(MissionsServiceTest, TheTimeLeftIsThatOnTheDevice) {
  const auto left = [&](UtcTime localNow) {
    const Game game(folder, localNow);
    return game.missions->GetDailyTimeLeft() + " " + game.missions->GetWeeklyTimeLeft();
  };
  EXPECT_EQ(left(kMonday), "1d 7d");
  // On Sunday the day and the week end at the same midnight.
  EXPECT_EQ(left(kMonday + days(6) + 18h), "6h 6h");
  EXPECT_EQ(left(kMonday + days(13)), "23h 23h") << "the clocks are set an hour ahead at two";
  {
    // Day 26 is a Saturday, so two hours later it is Sunday: the day of the missions is over, but
    // their week isn't.
    Game game(folder, kMonday + days(26) + 23h);  // who plays on after midnight has the old missions until he leaves
    game.Pass(2h);
    // Shows 22h59m rather than 23h because the clock stands slightly past one and part units are
    // dropped.
    EXPECT_EQ(game.missions->GetDailyTimeLeft() + " " + game.missions->GetWeeklyTimeLeft(), "0s 22h59m");
    game.Pass(24h);
    // Now it is Monday, and the week is over as well.
    EXPECT_EQ(game.missions->GetDailyTimeLeft() + " " + game.missions->GetWeeklyTimeLeft(), "0s 0s");
  }
  for (const auto& [seconds, text] : std::map<int64_t, std::string>{
           {0, "0s"}, {59, "59s"}, {3600, "1h"}, {86'460, "1d1m"}, {90'061, "1d1h"}, {-5, "0s"}}) {
    EXPECT_EQ(MissionsService::FormatDuration(seconds), text);
  }
}

TEST_F(MissionsServiceTest, TheContentCheckFindsIdsThatAreStoredTwice) {
  const Game game(folder, kMonday);
  const auto config = engine::New<GameConfigDTO>();
  // Ids of missions and milestones are keys of the same store. good is used by one of each, and
  // currentStage is where the player's stage is kept, so both must be reported; better is used
  // once.
  config->economy.missions = {{.id = "good", .type = "FinishChapter"}, {.id = "currentStage", .type = "FinishChapter"}};
  config->economy.missionRewards = {{.id = "good"}, {.id = "better"}};
  std::string told;
  engine::ContentChecks::Current().Run(*config, [&](std::string message) { told += message; });
  // The comma ends the id, so a longer id that merely begins alike wouldn't match.
  EXPECT_NE(told.find("stored as good,"), std::string::npos);
  EXPECT_NE(told.find("stored as currentStage,"), std::string::npos);
  EXPECT_EQ(told.find("stored as better,"), std::string::npos);
}

}  // namespace
}  // namespace vantor
