/*
 * Runs the service in a simulated game with its own settings and a clock that the tests move.
 * Milestones fills the settings, listens to analytics and then starts the service; what is sent
 * gathers in one string as "token=name;". The tests act on the service, on ad events or on time,
 * and read that string with Take. They cover order and repetition, the status of ads, minutes
 * across a reset, and a restart from files copied in mid-run.
 */
#include "analytics/game/ConversionEventsService.h"

#include <gtest/gtest.h>

#include "core/services/GetService.h"
#include "engine/system/Testing.h"
#include "engine/types/Records.h"
#include "framework/analytics/AnalyticsService.h"
#include "framework/storage/KilledProcess.h"
#include "session/tracker/Testing.h"
#include "shop/ads/AdsEventsController.h"
#include "shop/ads/Testing.h"

namespace vantor {
namespace {

// Out of order on purpose, with threshold 5 listed twice and "hats" twice, so that sorting, the
// first of equals and the last of equal names all show. The interstitial has no Android key.
constexpr const char* kMilestones = R"({
  "MinutesReached": [{"Threshold": 2, "AndroidKey": "m2"}, {"Threshold": 1, "AndroidKey": "m1"}],
  "RewardedVideosSeen": [{"Threshold": 1, "AndroidKey": "r1", "EventName": "first"}, {"Threshold": 3, "AndroidKey": "r3"}],
  "InterstitialsSeen": [{"Threshold": 1, "iOSKey": "i1"}],
  "LevelsReached": [{"Threshold": 5, "AndroidKey": "l5"}, {"Threshold": 4, "AndroidKey": "l4"},
                    {"Threshold": 5, "AndroidKey": "twice"}, {"Threshold": 2, "AndroidKey": "l2"}],
  "CustomEvents": [{"Name": "played_15min", "AndroidKey": "c"}, {"Name": "mute"}],
  "CustomThresholdEvents": [{"_context": "hats"}, {"_context": "hats", "_events": [{"Threshold": 2, "AndroidKey": "h2"}]}]
})";

struct Milestones : AdsGame {
  Milestones() : AdsGame("{}") {
    // The order counts: the settings are filled in and the listener added before the service
    // starts, so that it sees these milestones and nothing it sends is missed.
    ServeSession(test);
    engine::RecordFromJson(engine::TypeInfoOf<ConversionEventsConfig>(), ConversionEventsConfig::Instance().Get(),
                           kMilestones);
    analytics->OnConversionEvent.Add([this](const engine::Ptr<ConversionEvent>& event) {
      sent += event->AdjustEventToken() + "=" + event->EventName() + ";";
    });
    service = Serve<ConversionEventsService>(test);
  }
  void Close(AdsEventsController::DisplayEvent& closed, AD_STATUS status) {
    const auto ad = engine::New<AdDisplayData>();
    ad->response.emplace().status = status;
    closed.Raise(ad);
  }
  // Empties the string as well, so each check sees just what came since the one before.
  std::string Take() { return std::exchange(sent, {}); }

  std::string sent;
  engine::Ref<ConversionEventsService> service;
};

TEST(ConversionEventsTest, EachMilestoneIsToldOnceInItsOrder) {
  Milestones game;
  game.service->TriggerLevelReached(3);
  EXPECT_EQ(game.Take(), "l2=level reached_2;");
  // From 3 to 7 both 4 and 5 are passed. They come in ascending order although 5 is listed first,
  // and the second entry for 5, "twice", stays silent.
  game.service->TriggerLevelReached(7);
  EXPECT_EQ(game.Take(), "l4=level reached_4;l5=level reached_5;");
  // Lower than the stored 7, so nothing is sent, and the value checked below is still 7.
  game.service->TriggerLevelReached(5);
  EXPECT_EQ(game.Take(), "");
  EXPECT_EQ(GetService<DataCacheLocal>()->GetInt(ConversionEventsService::LEVEL_REACHED_KEY), 7);

  game.service->TriggerCustomThresholdEvent("hats", 2);
  EXPECT_EQ(game.Take(), "h2=hats_2;");
  game.service->TriggerCustomThresholdEvent("shoes", 2);
  EXPECT_TRUE(game.test.Logged("a custom threshold event with context shoes"));

  // A repeated name is sent again, as custom events have no counter. "mute" has no key, and the
  // last two match no event that may be sent.
  for (const char* name : {"played_15min", "played_15min", "mute", "nothing", ""}) {
    game.service->TriggerCustomByName(name);
  }
  EXPECT_EQ(game.Take(), "c=played_15min;c=played_15min;");
}

TEST(ConversionEventsTest, OnlyAdsThatWereSeenCount) {
  Milestones game;
  AdsEventsController& ads = game.ads->Events();
  // Two of the four succeed, so both counters reach 2. That passes the first rewarded threshold
  // but not the one at 3, and the interstitial has no key to be sent with.
  for (const AD_STATUS status : {AD_STATUS::FAILED, AD_STATUS::SUCCEEDED, AD_STATUS::SUCCEEDED, AD_STATUS::PENDING}) {
    game.Close(ads.OnRewardedClosed, status);
    game.Close(ads.OnInterstitialClosed, status);
  }
  EXPECT_EQ(game.Take(), "r1=first;");
  game.Close(ads.OnRewardedClosed, AD_STATUS::SUCCEEDED);
  EXPECT_EQ(game.Take(), "r3=RV seen_3;");
  game.service->ResetService();
  // After the reset the service no longer listens, so the count stays at 3 instead of becoming 4.
  game.Close(ads.OnRewardedClosed, AD_STATUS::SUCCEEDED);
  EXPECT_EQ(GetService<DataCacheLocal>()->GetInt(ConversionEventsService::REWARDED_SEEN_KEY), 3);
}

TEST(ConversionEventsTest, MinutesOfPlayAreToldWhenTheyAreOver) {
  Milestones game;
  game.test.Seconds(55);
  EXPECT_EQ(game.Take(), "");
  // 65 seconds in all, past the first minute.
  game.test.Seconds(10);
  EXPECT_EQ(game.Take(), "m1=Minutes played_1;");
  game.service->ResetService();
  game.test.Seconds(60);
  EXPECT_EQ(game.Take(), "");
  // The play time went on to 125 seconds while the service was off, so the second minute is told
  // at once, and the first isn't repeated.
  game.test.Await(game.service->AsyncInit());
  EXPECT_EQ(game.Take(), "m2=Minutes played_2;");
}

TEST(ConversionEventsTest, WhatWasToldBeforeAKillIsntToldAgain) {
  const engine::TestFolder killed;
  {
    Milestones game;
    game.test.Seconds(70);
    game.service->TriggerLevelReached(3);
    EXPECT_EQ(game.Take(), "m1=Minutes played_1;l2=level reached_2;");
    // Copied while the game still runs, so nothing that its destructor might save gets into the
    // copy.
    CopyAsKilled(game.path, killed);
  }
  const AdsFolder folder;
  std::filesystem::remove_all(folder.path);
  std::filesystem::rename(killed, folder.path);
  Milestones game;
  // Level 3 was stored although just threshold 2 was sent, so only 4 is new.
  game.service->TriggerLevelReached(4);
  // Even with the 70 seconds from before this makes 110, short of the 120 for m2, and m1 was told
  // already.
  game.test.Seconds(40);
  EXPECT_EQ(game.Take(), "l4=level reached_4;");
}

}  // namespace
}  // namespace vantor
