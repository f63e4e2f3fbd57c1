/*
 * Runs the provider together with AdsService against a simulated SDK and a simulated clock. Each
 * test sets the SDK's script or delay, starts the provider with Begin, lets time pass and checks
 * how a watched ad was answered. The tests cover what the SDK is told, late or failing starts,
 * rewards, reloading, banners and restarts. The last one mixes all kinds of trouble at random and
 * checks that no ad is paid without being earned.
 */
#include "shop/mediation/ApplovinProvider.h"

#include <gtest/gtest.h>

#include "backend/identity/DeviceIdService.h"
#include "backend/identity/SharedDataService.h"
#include "backend/identity/ZelLogin.h"
#include "backend/online/LinkFormatterService.h"
#include "engine/base/Random.h"
#include "engine/scene/Scene.h"
#include "engine/types/Describe.h"
#include "framework/startup/IConsentQuestion.h"
#include "framework/storage/SavedTogether.h"
#include "session/identity/AnalyticsUserIdService.h"
#include "shop/ads/AdScreens.h"
#include "shop/ads/AdsAnalyticsController.h"
#include "shop/ads/AdsEventsController.h"
#include "shop/ads/Testing.h"
#include "shop/mediation/IAdConsent.h"
#include "shop/mediation/Testing.h"

namespace vantor {
namespace {

using namespace engine;

// The banner is enabled without an id, which gives the issue that the first test expects. With a
// splash timeout of 0 the provider's patience is the init timeout alone. Falling to an
// interstitial is off, so a failed rewarded ad stays a failure, and the placement pauses time, so
// a hold left behind can be seen.
constexpr const char* kDocument = R"({"ads": {
  "global": {"enableFallingToInterstitial": false, "splashScreenAdsLoadingTimeoutSeconds": 0},
  "formats": [{"adType": "rewarded", "isEnabled": true, "androidId": "video", "fallbackPlacementId": "any"},
              {"adType": "interstitial", "isEnabled": true, "androidId": "page", "fallbackPlacementId": "any"},
              {"adType": "banner", "isEnabled": true}],
  "placements": [{"placementId": "any", "shouldPauseTimeScale": true}]
}})";

// What a player has allowed.
class TestConsent : public Shared, public IService, public IAdConsent {
 public:
  static void Describe(TypeBuilder& type) { type.Class<TestConsent>().Base<IService>(); }
  Task<ServiceInitializationResponse> AsyncInit() override { co_return ServiceInitializationResponse::Success; }
  void ResetService() override {}
  bool AllowsAds(std::string_view) const override { return allows; }
  Event<void()>& AdConsentChanged() override { return changed; }
  // A change is noticed only when changed is raised after it.
  bool allows = false;
  Event<void()> changed;
};

// What the player is asked at his first start.
class TestQuestion : public Shared, public IService, public IConsentQuestion {
 public:
  static void Describe(TypeBuilder& type) { type.Class<TestQuestion>().Base<IService>(); }
  Task<ServiceInitializationResponse> AsyncInit() override {
    // The service stays in its start until the test sets the answer.
    co_await answered.GetTask();
    co_return ServiceInitializationResponse::Success;
  }
  void ResetService() override {}
  bool IsOpen() const override { return !answered.GetTask().IsCompleted(); }
  TaskCompletionSource<> answered;
};

// The SDK is simulated, and so is its network.
class OfflineProvider : public ApplovinProvider {
 public:
  static void Describe(TypeBuilder& type) { type.Class<OfflineProvider>().Base<ApplovinProvider>(); }
  bool NeedsNetwork() const override { return false; }
};

// The constructor puts the simulated SDK in place and serves what SetupUserId asks for, but leaves
// the provider to Begin, so a test can still change the SDK or add services that Initialize looks
// up.
struct ApplovinProviderTest : testing::Test {
  ApplovinProviderTest() {
    IMediationSdk::Use(sdk);
    Serve<LinkFormatterService>(test);
    Serve<SharedDataService>(test);
    Serve<DeviceIdService>(test);
    Serve<ZelLogin>(test);
    Serve<AnalyticsUserIdService>(test);
  }

  // Returns the details of the start, which are the provider's issues joined by commas.
  std::string Begin() {
    provider = Serve<OfflineProvider>(test);
    return ServicesManager::Instance().FindWrapper(TypeInfoOf<OfflineProvider>())->Stats().response.details;
  }
  // The whole game starts again.
  void Restart() {
    provider->ResetService();
    ads.ResetService();
    // AdsService has to be up again first, because the provider registers with it at the end of
    // its own start.
    test.Await(ads.AsyncInit());
    test.Await(provider->AsyncInit());
  }
  Task<AD_STATUS> Watch() {
    IRewardedAds& buttons = *IRewardedAds::Current();
    return buttons.ShowRewarded(buttons.SendRewardedButtonImpression("any", {}));
  }
  // Nothing that an ad holds is left.
  void ExpectQuiet() {
    // 1 is normal speed; an ad that pauses the game brings it down to 0.
    EXPECT_EQ(Time().slowestHold, 1);
    EXPECT_FALSE(SceneWorld::Current().FindByName("TouchShield"));
    EXPECT_FALSE(ads.IsAdPlaying());
  }

  AdsGame game{kDocument};
  TestApp& test = game.test;
  AdsService& ads = *game.ads;
  const Ptr<SimulatedSdk> sdk = New<SimulatedSdk>();
  Ref<ApplovinProvider> provider;
};

TEST_F(ApplovinProviderTest, TellsWhatIsMissingAndWhoThePlayerIsToTheSdkAlone) {
  // Served before Begin, since Initialize looks for a consent service just once.
  const Ref<TestConsent> consent = Serve<TestConsent>(test);
  const std::string issues = Begin();
  EXPECT_TRUE(issues.starts_with("Banner Id is missing, ")) << issues;
  EXPECT_EQ(issues.find("TIMEOUT"), std::string::npos);
  // The user id, the data options and the consent, in this order.
  ASSERT_EQ(sdk->calls.size(), 3u) << issues;
  const std::string user = sdk->calls[0].substr(5);
  // Six parts make five separators.
  EXPECT_EQ(std::ranges::count(user, '|'), 5);
  EXPECT_FALSE(test.Logged(user));
  EXPECT_EQ(sdk->calls[1] + ", " + sdk->calls[2], "LDU, no consent");
  consent->allows = true;
  consent->changed.Raise();
  EXPECT_EQ(sdk->calls[3] + ", " + sdk->calls[4], "all data, consent");
  Restart();
  // Still one after the restart, as the provider remembers the text it sent.
  EXPECT_EQ(std::ranges::count(sdk->calls, "user " + user), 1);
}

TEST_F(ApplovinProviderTest, BeginsWhenThePlayerHasAnswered) {
  ServicesManager& services = ServicesManager::Instance();
  const auto question = New<TestQuestion>();
  const auto wrapper = New<ServiceWrapper>(TypeInfoOf<TestQuestion>(), Ptr<IService>(question));
  // Has to be registered before GetDependencyClasses is called, which collects the implementers of
  // IConsentQuestion.
  services.RegisterService(TypeInfoOf<TestQuestion>(), wrapper);
  wrapper->InitializeService(-1).Forget();
  const auto ready = services.WaitForServices(New<OfflineProvider>()->GetDependencyClasses());
  test.Seconds(60);
  EXPECT_FALSE(ready.IsCompleted());
  question->answered.SetResult();
  test.Frames(2);
  EXPECT_TRUE(ready.IsCompleted());
}

TEST_F(ApplovinProviderTest, ASlowSdkHoldsUpNobodyAndBringsItsAdsLater) {
  // Longer than the provider's patience, so Begin returns while the SDK is still starting.
  sdk->initializeDelay = 5;
  // The timeout is noted after the missing ids, hence at the end.
  EXPECT_TRUE(Begin().ends_with("SDK_INIT_TIMEOUT"));
  EXPECT_FALSE(ads.IsAdServiceReady());
  test.Seconds(5);
  // The abandoned Initialize has run to its end meanwhile and registered the provider, and an ad
  // has been loaded.
  EXPECT_TRUE(ads.IsAdReady(AD_TYPE::REWARDED));
}

TEST_F(ApplovinProviderTest, WithoutTheSdkTheGameGoesOnWithoutAds) {
  // Takes the place of the fixture's SDK, so Initialize finds none and throws.
  IMediationSdk::Use({});
  EXPECT_NE(Begin().find("AppLovin MAX failed to initialize, we just won't display ads."), std::string::npos);
  EXPECT_FALSE(ads.IsAdServiceReady());
}

// The reward time counts from the end of the ad, which here lasts 5 seconds unless told otherwise.
// A reward at -1 is answered at the end, after 5; one at 1 after 6. One at 4 misses the 3 seconds
// of grace, so the answer is a failure after 5 + 3 = 8, the same as with no reward. 30 seconds on
// screen exceed kLongEnough and pay without a reward from the SDK.
TEST_F(ApplovinProviderTest, EachAnswerOfTheSdkPaysOnceOrNotAtAll) {
  Begin();
  test.Seconds(1);
  const struct {
    const char* what;
    AdScript script;
    AD_STATUS status;
    double seconds;  // until the answer
  } cases[] = {
      {"rewarded before its end", {.reward = -1}, AD_STATUS::SUCCEEDED, 5},
      {"rewarded shortly after it", {.reward = 1}, AD_STATUS::SUCCEEDED, 6},
      {"rewarded too late", {.reward = 4}, AD_STATUS::FAILED, 8},
      {"never rewarded", {}, AD_STATUS::FAILED, 8},
      {"long enough", {.secondsOnScreen = 30}, AD_STATUS::SUCCEEDED, 30},
      {"everything told twice", {.closings = 2, .reward = 0.5, .rewards = 2}, AD_STATUS::SUCCEEDED, 5.5},
      {"not shown", {.displayError = -4205}, AD_STATUS::FAILED, 0},
  };
  for (const auto& [what, script, status, seconds] : cases) {
    sdk->script = script;
    ASSERT_TRUE(ads.IsAdReady(AD_TYPE::REWARDED)) << what;
    // Real time, because game time stands still during the ad.
    const double begin = App::Current().Clock().RealTime();
    EXPECT_EQ(test.Await(Watch()), status) << what;
    EXPECT_NEAR(App::Current().Clock().RealTime() - begin, seconds, 0.5) << what;
    test.Frames(2);
    ExpectQuiet();
    // Lets the reward that came too late arrive before the next case, and the next ad load.
    test.Seconds(6);
  }
  // Seven cases less the one that was not shown; an ad without a reward counts as displayed too.
  EXPECT_EQ(game.inventory->GetQuantity("ads_displayed.rewarded"), 6);
}

TEST_F(ApplovinProviderTest, AnAdWhoseEndIsNeverToldSpoilsNoOther) {
  Begin();
  test.Seconds(1);
  sdk->script.closings = 0;
  const auto endless = Watch();
  test.Seconds(10);
  // The end is never told, so the player's click on the waiting screen has to finish the display,
  // and it pays.
  SceneWorld::Current().FindFirst<WaitingForRewardScreenScript>()->OnGetRewardClick();
  EXPECT_EQ(test.Await(endless), AD_STATUS::SUCCEEDED);
  test.Seconds(1);
  sdk->script = {.reward = 0};
  const auto next = Watch();
  test.Seconds(6);
  // 6 seconds are enough for the 5 of this ad, if nothing of the endless one stands in its way.
  EXPECT_TRUE(next.IsCompleted() && next.Result() == AD_STATUS::SUCCEEDED);
}

TEST_F(ApplovinProviderTest, WithoutAFillItAsksAgainAndLessAndLessOften) {
  // Set before Begin, so that the very first loads fail.
  sdk->script.loadError = 204;
  Begin();
  std::vector<std::string> reasons;
  ads.Events().OnRewardedLoaded.Add(
      [&](const Ptr<AdLoadingData>& load) { reasons.push_back(load->response->errorMessage); });
  test.Seconds(10);
  EXPECT_FALSE(ads.IsAdReady(AD_TYPE::REWARDED));
  const auto failures = game.TakeEvents("sdk_load_failed");
  EXPECT_GE(std::ranges::count(failures, ','), 6) << "both formats";
  sdk->script.loadError = 0;
  // Long enough for the next attempt to fall into it, although the pauses between attempts have
  // grown.
  test.Seconds(10);
  EXPECT_TRUE(ads.IsAdReady(AD_TYPE::REWARDED));
}

TEST_F(ApplovinProviderTest, AnAdThatHasExpiredIsLoadedAnew) {
  Begin();
  test.Seconds(1);
  // The expired ad has to be replaced within the same request, so the player still gets his video.
  sdk->Expire(AD_TYPE::REWARDED);
  sdk->script.reward = 0;
  EXPECT_EQ(test.Await(Watch()), AD_STATUS::SUCCEEDED);
}

TEST_F(ApplovinProviderTest, ABannerComesAndGoesAsOftenAsItIsWanted) {
  const auto analytics = New<SdkAdsAnalyticsController>("test", game.analytics);
  // Built directly, because the banner in the settings has no id.
  const auto banner = New<BannerMechanism>("strip", BannerPosition::TOP, sdk, analytics);
  const auto display = New<AdDisplayData>();
  EXPECT_EQ(test.Await(banner->Display(display)).errorCodeName, "AD_NOT_READY");
  EXPECT_EQ(test.Await(banner->Load(New<AdLoadingData>())).status, AD_STATUS::SUCCEEDED);
  EXPECT_EQ(test.Await(banner->Load(New<AdLoadingData>())).errorCodeName, "ALREADY_LOADED");
  // One load serves all three rounds: hiding doesn't use the banner up.
  for (int i = 0; i < 3; ++i) {
    EXPECT_EQ(test.Await(banner->Display(display)).status, AD_STATUS::SUCCEEDED);
    EXPECT_EQ(test.Await(banner->Hide(display)).status, AD_STATUS::SUCCEEDED);
  }
  const auto none = New<BannerMechanism>("", BannerPosition::TOP, sdk, analytics);
  EXPECT_EQ(test.Await(none->Display(display)).errorCodeName, "AD_ID_NULL");
  // Hiding succeeds even without an id.
  EXPECT_EQ(test.Await(none->Hide(display)).status, AD_STATUS::SUCCEEDED);
}

TEST_F(ApplovinProviderTest, AResetEndsTheAdAndWhatItHolds) {
  Begin();
  test.Seconds(1);
  const auto ad = Watch();
  test.Seconds(1);
  // The ad is on screen and holds the time.
  EXPECT_EQ(Time().slowestHold, 0);
  Restart();
  EXPECT_EQ(test.Await(ad), AD_STATUS::FAILED);
  test.Frames(2);
  ExpectQuiet();
  // Goes past the moment when the SDK tells the end of the ad that was cut off, which must not
  // disturb the new mechanisms.
  test.Seconds(7);
  sdk->script.reward = 0;
  EXPECT_EQ(test.Await(Watch()), AD_STATUS::SUCCEEDED);
}

TEST_F(ApplovinProviderTest, WhateverHappensNothingStaysHeldAndNothingIsPaidUnearned) {
  Begin();
  const SavedTogether onlyAtTheEnd;  // the disk would take most of the time
  // A fixed seed, so a failure can be repeated.
  Random random(33);
  const auto chance = [&](int one) { return random.Range(0, one) == 0; };
  int paid = 0, shown = 0, forced = 0;
  // Plays the player who gives up waiting. Each click may pay an ad that the SDK never rewarded,
  // so it is counted for the limit below.
  const auto stopWaiting = [&forced] {
    const auto screen = SceneWorld::Current().FindFirst<WaitingForRewardScreenScript>();
    if (!screen) return;
    ++forced;
    screen->OnGetRewardClick();
  };
  for (int step = 0; step < 100'000; ++step) {
    if (chance(20)) {
      // Most ads are short, and about one in five may run up to 30 seconds and so pass
      // kLongEnough. Ends and rewards may be told twice, and an end sometimes not at all.
      sdk->script = {.loadDelay = random.Range(0, 20) / 10.0,
                     .loadError = chance(5) ? 204 : 0,
                     .displayError = chance(10) ? -4205 : 0,
                     .secondsOnScreen = random.Range(0, chance(5) ? 300 : 30) / 10.0,
                     .closings = chance(20) ? 0 : random.Range(1, 3),
                     .rewards = random.Range(1, 3)};
      // From 2 seconds before the end to 6 after it, so on both sides of the grace period.
      // Otherwise the ad is never rewarded.
      if (!chance(3)) sdk->script.reward = random.Range(-20, 60) / 10.0;
    }
    if (chance(40) && ads.IsAdReady(AD_TYPE::REWARDED)) {
      ++shown;
      const Task<AD_STATUS> ad = Watch();
      // Counts whenever the answer comes, which may be many steps later or through a restart.
      ad.OnDone([&paid, ad] { paid += ad.Result() == AD_STATUS::SUCCEEDED ? 1 : 0; });
    }
    if (chance(80) && ads.IsAdReady(AD_TYPE::INTERSTITIAL)) ads.ShowInterstitial(TransactionContext("any")).Forget();
    if (chance(400)) sdk->Expire(AD_TYPE::REWARDED);
    if (chance(1000)) stopWaiting();
    if (chance(2000)) Restart();
    // Time moves in about one step of ten, so several of the actions above can fall into the same
    // frame.
    if (chance(10)) test.Frames();
  }
  // Makes sure that the limit below isn't met merely because hardly any ad was paid.
  EXPECT_GT(paid, 100) << "of " << shown;
  // The rule of the whole test: each payment needs a reward that was earned or a click on the
  // waiting screen.
  EXPECT_LE(paid, sdk->earned + forced);
  sdk->script = {};
  // 100 seconds without new trouble, for open ads to end and failed loads to be tried again. Ads
  // whose end is never told need the click.
  for (int i = 0; i < 20; ++i) {
    test.Seconds(5);
    stopWaiting();
  }
  EXPECT_TRUE(ads.IsAdReady(AD_TYPE::REWARDED)) << "whatever was before";
  Restart();
  test.Seconds(1);
  ExpectQuiet();
}

}  // namespace
}  // namespace vantor
