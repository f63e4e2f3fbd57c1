/*
 * Runs the ads service in a test game and checks what a wish for an ad answers, what it leaves
 * behind and which events it sends. TestProvider plays the provider: loads and displays of a type
 * answer at once, or wait for a source that the test completes. The fixture builds the game from
 * kDocument without a provider; a test calls Define, or DefineAdProvider itself, when it needs
 * ads. Time moves through test.Frames and test.Seconds, so waits in the service pass when the test
 * lets them. Some tests at the end do without the service and cover safe areas, device limits and
 * the placement lookup.
 */
#include "shop/ads/AdsService.h"

#include <gtest/gtest.h>

#include "backend/online/Testing.h"
#include "engine/interface/Button.h"
#include "engine/scene/Scene.h"
#include "engine/system/Device.h"
#include "shop/ads/ARewardedButton.h"
#include "shop/ads/AbstractAdsProvider.h"
#include "shop/ads/AdScreens.h"
#include "shop/ads/AdsEventsController.h"
#include "shop/ads/BannerSafeAreaContainer.h"
#include "shop/ads/DeviceRestrictionController.h"
#include "shop/ads/FakeAdsDisplayer.h"
#include "shop/ads/FakeAdsProvider.h"
#include "shop/ads/FullscreenAdControllers.h"
#include "shop/ads/InventoryAdsCountPatch.h"
#include "shop/ads/SafeAreaCanvas.h"
#include "shop/ads/Testing.h"

namespace vantor {
namespace {

using namespace engine;

// The tests lean on these settings: a missing rewarded ad isn't replaced by an interstitial, and
// the start doesn't wait for the first loads. A rewarded or interstitial wish with an unknown
// placement lands on "plain", while a banner's finds nothing, as "nowhere" isn't in the list. The
// requirements always, never and switch come from the fixture.
constexpr const char* kDocument = R"({
  "requirements": {"requirements": [{"requirementId": "rested", "requirementType": "calendar_time_since_last_ad",
                                     "comparator": ">=", "duration": {"unit": "days", "quantity": 1}}]},
  "ads": {
    "global": {"enableFallingToInterstitial": false, "splashScreenAdsLoadingTimeoutSeconds": -1, "bannerPosition": "bottom"},
    "formats": [{"adType": "interstitial", "fallbackPlacementId": "plain"}, {"adType": "rewarded", "fallbackPlacementId": "plain"},
                {"adType": "banner", "fallbackPlacementId": "nowhere"}],
    "placements": [
      {"placementId": "plain"}, {"placementId": "paused", "shouldPauseTimeScale": true},
      {"placementId": "closed", "requirementId": "never"}, {"placementId": "strip", "requirementId": "switch"},
      {"placementId": "spared", "requirementId": "never", "freeSkipRequirementId": "always"},
      {"placementId": "free", "freeSkipRequirementId": "always", "skipPrice": {"resourceId": "tickets", "quantity": 3}},
      {"placementId": "priced", "freeSkipRequirementId": "never", "skipPrice": {"resourceId": "tickets", "quantity": 3}},
      {"placementId": "wrong", "skipPrice": {"resourceId": "tickets", "quantity": -3}},
      {"placementId": "unread", "skipPrice": {"resourceId": "tickets", "quantity": "3"}}
    ]
  }
})";

// Ads that come and end as the test wants.
class TestProvider : public AbstractAdsProvider {
 public:
  // isReady is what the provider claims; no load or display changes it, so a test sets it itself.
  struct Format {
    bool isSetUp = true, isReady = true;
    int loads = 0, displays = 0, hidden = 0;
    std::optional<TaskCompletionSource<AdResponse>> load, display;  // none: at once
  };
  static Task<AdResponse> Answer(std::optional<TaskCompletionSource<AdResponse>>& wait) {
    return wait ? wait->GetTask() : Task<AdResponse>::From(AdResponse::DefaultSuccessResponse);
  }
  // The call is counted before the answer is made, so one that is still waiting counts too.
  Task<AdResponse> Load(Format& format) { return ++format.loads, Answer(format.load); }
  Task<AdResponse> Display(Format& format) { return ++format.displays, Answer(format.display); }

  bool IsReady() const override { return true; }
  bool NeedsNetwork() const override { return needsNetwork; }
  bool IsInterstitialReady() const override { return interstitial.isReady; }
  bool IsRewardedReady() const override { return rewarded.isReady; }
  bool IsBannerReady() const override { return banner.isReady; }
  bool IsInterstitialIdSetup() const override { return interstitial.isSetUp; }
  bool IsRewardedIdSetup() const override { return rewarded.isSetUp; }
  bool IsBannerIdSetup() const override { return banner.isSetUp; }
  Task<AdResponse> LoadInterstitial(Ptr<AdLoadingData>) override { return Load(interstitial); }
  Task<AdResponse> LoadRewarded(Ptr<AdLoadingData>) override { return Load(rewarded); }
  Task<AdResponse> LoadBanner(Ptr<AdLoadingData>) override { return Load(banner); }
  Task<AdResponse> DisplayInterstitial(Ptr<AdDisplayData>) override { return Display(interstitial); }
  Task<AdResponse> DisplayRewarded(Ptr<AdDisplayData>) override { return Display(rewarded); }
  Task<AdResponse> DisplayBanner(Ptr<AdDisplayData>) override { return Display(banner); }
  Task<AdResponse> HideBanner(Ptr<AdDisplayData>) override {
    ++banner.hidden;
    return Task<AdResponse>::From(AdResponse::DefaultSuccessResponse);
  }
  // The types share one mechanism, on which a test raises OnAdPaid in the middle of a display.
  Ptr<AbstractAdMechanism> GetAdMechanism(AD_TYPE) override { return mechanism; }

  Format interstitial, rewarded, banner;
  bool needsNetwork = false;
  Ptr<AbstractAdMechanism> mechanism = New<AbstractAdMechanism>();
};

struct AdsServiceTest : testing::Test {
  AdsServiceTest() {
    // 1 fulfils a requirement and 0 doesn't. Injecting the same id again changes its value, which
    // the banner test uses to turn "switch".
    game.requirements->InjectRequirement(StaticRequirementDto("always", 1));
    game.requirements->InjectRequirement(StaticRequirementDto("never", 0));
    game.requirements->InjectRequirement(StaticRequirementDto("switch", 1));
  }

  // The second is for the first loads, which the start doesn't await here. Taking the events with
  // an empty filter clears those of the start; a test that needs them must call DefineAdProvider
  // itself.
  void Define() {
    test.Await(ads.DefineAdProvider(provider));
    test.Seconds(1);
    game.TakeEvents("");
  }
  Ptr<AdDisplayData> Impress(const char* placement) {
    return ads.SendRewardedButtonImpression(TransactionContext(placement));
  }
  // "SUCCEEDED reward 0 "
  static std::string Text(const AdDisplayData& data) {
    // Needs a record with a response. After a plain success the name of the error code is empty,
    // so the text ends in a space.
    return EnumText(data.Status()) + (data.ShouldGiveReward() ? " reward " : " ") +
           std::to_string(data.response->errorCode) + " " + data.response->errorCodeName;
  }
  template <class Screen>
  static size_t Count() {
    return SceneWorld::Current().FindAll<Screen>().size();
  }
  // 0 while an ad holds the game's time, 1 when nothing does.
  static float TimeScale() { return Time().slowestHold; }

  AdsGame game{kDocument};
  TestApp& test = game.test;
  AdsService& ads = *game.ads;
  const Ptr<TestProvider> provider = New<TestProvider>();
};

TEST_F(AdsServiceTest, WithoutAProviderThereAreNoAdsAndEachWishIsAnswered) {
  EXPECT_FALSE(ads.IsAdReady(AD_TYPE::REWARDED));
  EXPECT_FALSE(IRewardedAds::Current()->IsAdReady("plain"));
  EXPECT_EQ(ads.CanDisplay(AD_TYPE::REWARDED, "plain").RequirementId, "ads_service_not_ready");
  const Ptr<AdDisplayData> impression = Impress("plain");
  EXPECT_EQ(Text(*impression), "FAILED 400 SERVICE_NOT_READY");
  EXPECT_TRUE(test.Logged("Not ready to show rewarded ad"));
  EXPECT_EQ(Text(*test.Await(ads.ShowRewarded(impression))), "FAILED 400 SERVICE_NOT_READY");
  EXPECT_EQ(Text(*test.Await(ads.ShowRewarded(nullptr))), "FAILED 400 SERVICE_NOT_READY");
  EXPECT_EQ(Text(*test.Await(ads.ShowInterstitial(TransactionContext("plain")))), "FAILED 400 SERVICE_NOT_READY");
  // The placement has to be a known one: the banner's fallback isn't in the list, so an unknown id
  // would give PLACEMENT_NOT_FOUND before the readiness is asked.
  EXPECT_EQ(Text(*test.Await(ads.ShowBanner(TransactionContext("plain")))), "FAILED 400 SERVICE_NOT_READY");
  EXPECT_EQ(Text(*test.Await(ads.HideBanner())), "FAILED 400 SERVICE_NOT_READY");
  EXPECT_FALSE(ads.IsAdPlaying());
}

// Holds one rewarded ad open and wishes for a second meanwhile. The second wish counts as spam on
// the first record and gets that record as its answer, so its caller can compare and see that the
// reward isn't his.
TEST_F(AdsServiceTest, ARewardedAdIsPaidOnceAndItsPauseAndItsRecordGoWithIt) {
  Define();
  EXPECT_TRUE(ads.CanDisplay(AD_TYPE::REWARDED, "").IsValid);
  EXPECT_FALSE(ads.CanDisplay(AD_TYPE::REWARDED, "closed").IsValid);
  provider->rewarded.display.emplace();
  const Ptr<AdDisplayData> first = Impress("paused"), second = Impress("plain");
  const auto ad = ads.ShowRewarded(first), spam = ads.ShowRewarded(second);
  test.Frames(2);
  EXPECT_EQ(TimeScale(), 0);
  EXPECT_TRUE(ads.IsAdPlaying());
  EXPECT_FALSE(ads.IsAdPlaying(std::array{AD_TYPE::REWARDED}));
  // Paid while the ad is still open: from here its record is in the cache, and it has to be gone
  // once the ad has ended.
  provider->mechanism->OnAdPaid.Raise({.status = AD_STATUS::SUCCEEDED, .revenue = 0.01, .currency = "USD"});
  EXPECT_EQ(ads.GetLastRewardedData()->response->revenue, 0.01);
  // The waiting screen comes some time after the payment: not yet here, but within the next 2.1
  // seconds.
  EXPECT_EQ(Count<WaitingForRewardScreenScript>(), 0u);
  test.Seconds(2.1);
  EXPECT_EQ(Count<WaitingForRewardScreenScript>(), 1u);

  provider->rewarded.display->SetResult(AdResponse::DefaultSuccessResponse);
  EXPECT_EQ(test.Await(ad), first);
  EXPECT_EQ(test.Await(spam), first) << "there was no other ad";
  EXPECT_EQ(Text(*first), "SUCCEEDED reward 0 ");
  EXPECT_EQ(first->nbSpams, 1);
  EXPECT_EQ(provider->rewarded.displays, 1);
  EXPECT_EQ(TimeScale(), 1);
  EXPECT_FALSE(ads.GetLastRewardedData());
  EXPECT_EQ(game.inventory->GetQuantity("ads_displayed.rewarded"), 1);
  // Two offers give two impressions, but the chain from request to start runs once. The second
  // wish adds just the spamming event, after the start, as the first ad was already open.
  EXPECT_EQ(
      game.TakeEvents("display_rewarded"),
      "rewarded_button_impression_display_rewarded, rewarded_button_impression_display_rewarded, "
      "request_display_rewarded, should_display_rewarded, ready_display_rewarded, start_display_rewarded, "
      "spamming_display_rewarded, paid_display_rewarded, display_waiting_for_reward_popup_while_display_rewarded, "
      "success_display_rewarded, got_reward_for_display_rewarded, close_waiting_reward_popup_for_display_rewarded");
  EXPECT_EQ(Count<WaitingForRewardScreenScript>(), 0u);
  test.Seconds(1);
  EXPECT_EQ(provider->rewarded.loads, 2) << "the next one";
}

// The cases run in order in one game and share its state: tickets, readiness and an open load stay
// as the last case left them, so moving one can change those after it. begin runs before the
// offer; during runs two frames after the wish, while a held display or load is still open.
TEST_F(AdsServiceTest, EachWayOfADisplayHasItsAnswer) {
  provider->interstitial.isSetUp = false;
  Define();
  // The tickets go like this: "free" begins with 2 and takes the free skip, whatever its price of
  // 3. "priced" can't be paid with 2 and shows the ad. "wrong" has a price of -3, which
  // HasSkipPrice turns away. "priced" with 3 pays them, which leaves the 0 checked at the end.
  const struct {
    const char *placement, *answer;
    std::function<void()> begin, during = [] {};
  } cases[] = {
      {"plain", "SUCCEEDED reward 0 ", [] {}},
      {"unknown", "SUCCEEDED reward 0 ", [] {}},
      {"closed", "FAILED 400 REQUIREMENT_NOT_VALID", [] {}},
      {"free", "SUCCEEDED reward 300 FREE_SKIP", [&] { game.inventory->SetQuantity("tickets", 2); }},
      {"priced", "SUCCEEDED reward 0 ", [] {}},
      {"wrong", "SUCCEEDED reward 0 ", [] {}},
      {"unread", "SUCCEEDED reward 0 ", [] {}},
      {"priced", "SUCCEEDED reward 300 PAID_SKIP", [&] { game.inventory->SetQuantity("tickets", 3); }},
      {"plain", "SUCCEEDED 0 ", [&] { provider->rewarded.display.emplace(); },
       [&] { provider->rewarded.display->SetResult({.status = AD_STATUS::SUCCEEDED}); }},
      {"plain", "FAILED 500 INTERNAL_ERROR", [&] { provider->rewarded.display.emplace(); },
       [&] { provider->rewarded.display->SetError(std::make_exception_ptr(FormatError("broken"))); }},
      {"plain", "SUCCEEDED reward 300 FORCED_REWARD", [&] { provider->rewarded.display.emplace(); },
       [&] {
         // The waiting screen has to be there before its button can be pressed. The display never
         // gets a result in this case, so the reward comes from the click.
         test.Seconds(3);
         SceneWorld::Current().FindFirst<WaitingForRewardScreenScript>()->OnGetRewardClick();
       }},
      {"plain", "FAILED 500 LOAD_BEFORE_DISPLAY_TIMED_OUT",
       [&] {
         // The ad isn't there and its load stays open, so the loading screen waits until its time
         // runs out. isReady stays false for the next case, which depends on it.
         provider->rewarded.isReady = false;
         provider->rewarded.load.emplace();
       },
       [&] {
         test.Seconds(1);
         EXPECT_EQ(Count<LoadingScreenScript>(), 1u);
       }},
      {"plain", "SUCCEEDED reward 0 ", [&] { provider->rewarded.load.emplace(); },
       [&] {
         provider->rewarded.isReady = true;
         provider->rewarded.load->SetResult(AdResponse::DefaultSuccessResponse);
       }},
      {"plain", "FAILED 500 NOT_LOADED_WONT_LOAD",
       [&] {
         // Offline with a provider that needs the network: the answer is that nothing is loaded
         // and nothing will be.
         provider->rewarded.isReady = false;
         provider->needsNetwork = true;
         Device::Current().reachability = [] { return NetworkReachability::NotReachable; };
       }},
  };
  for (const auto& [placement, answer, begin, during] : cases) {
    // Cleared first, as the forced reward leaves its display open and the next case would wait on
    // it.
    provider->rewarded.display.reset();
    begin();
    const Ptr<AdDisplayData> impression = Impress(placement);
    const auto ad = ads.ShowRewarded(impression);
    test.Frames(2);
    during();
    EXPECT_EQ(Text(*test.Await(ad)), answer) << placement;
    test.Frames(2);
    EXPECT_FALSE(ads.IsAdPlaying());
    EXPECT_EQ(TimeScale(), 1);
    EXPECT_EQ(Count<WaitingForRewardScreenScript>(), 0u) << answer;
    // LOAD is in the names of the two answers for an ad that never came. After those the loading
    // screen stays a while: it is still there after two frames and gone 2.5 seconds later.
    const bool foundNone = std::string_view(answer).find("LOAD") != std::string_view::npos;
    EXPECT_EQ(Count<LoadingScreenScript>(), foundNone ? 1u : 0u) << answer;
    test.Seconds(2.5);
    EXPECT_EQ(Count<LoadingScreenScript>(), 0u);
  }
  EXPECT_EQ(game.inventory->GetQuantity("tickets"), 0);
}

TEST_F(AdsServiceTest, ButtonsArePaidOnlyForTheirOwnAdAndOnlyWhenItWasEarned) {
  Define();
  IRewardedAds& buttons = *IRewardedAds::Current();
  // Subscribed after Define, so the first load isn't counted; the 1 below is the load that follows
  // the display.
  int loaded = 0, closed = 0;
  buttons.OnAdLoaded.Add([&] { ++loaded; });
  buttons.OnAdClosed.Add([&] { ++closed; });
  EXPECT_TRUE(buttons.IsAdReady("plain"));
  EXPECT_FALSE(buttons.IsAdReady("closed")) << "its requirement would refuse the ad";
  // The requirement of "spared" is never fulfilled, but its free skip is valid, so no ad would be
  // shown.
  EXPECT_TRUE(buttons.IsAdReady("spared")) << "there is none to refuse";
  // Both buttons wish while one display is open. The reward belongs to the first one's record, so
  // the second button has to report FAILED although the ad succeeded.
  provider->rewarded.display.emplace();
  const auto first = buttons.ShowRewarded(buttons.SendRewardedButtonImpression("plain", {}));
  const auto second = buttons.ShowRewarded(buttons.SendRewardedButtonImpression("plain", {}));
  provider->rewarded.display->SetResult(AdResponse::DefaultSuccessResponse);
  EXPECT_EQ(test.Await(first), AD_STATUS::SUCCEEDED);
  EXPECT_EQ(test.Await(second), AD_STATUS::FAILED);
  // The provider still claims to be ready here, but the ad is used up until another load has
  // ended.
  EXPECT_FALSE(buttons.IsAdReady("plain")) << "until the next one is there";
  test.Seconds(1);
  EXPECT_TRUE(buttons.IsAdReady("plain"));
  EXPECT_EQ(loaded, 1);
  EXPECT_EQ(closed, 1);

  // The source has its result before the wish, so the display ends at once. A bare SUCCEEDED
  // brings no reward, and the button reports that as FAILED.
  provider->rewarded.display.emplace().SetResult({.status = AD_STATUS::SUCCEEDED});
  EXPECT_EQ(test.Await(buttons.ShowRewarded(buttons.SendRewardedButtonImpression("plain", {}))), AD_STATUS::FAILED)
      << "closed early";
}

// The settings have no global part, so the default holds and falling to an interstitial is on. The
// provider has no rewarded ad throughout, yet IsAdReady says yes because of the interstitial.
TEST(FallingToInterstitialTest, AnInterstitialTakesThePlaceOfARewardedAdThatIsNotThere) {
  AdsGame game(R"({"ads": {"placements": [{"placementId": "plain"}]}})");
  AdsService& ads = *game.ads;
  const auto provider = New<TestProvider>();
  provider->rewarded.isReady = false;
  game.test.Await(ads.DefineAdProvider(provider));
  game.test.Seconds(1);
  EXPECT_TRUE(ads.IsAdReady(AD_TYPE::REWARDED));
  int ended = 0;
  ads.Events().OnRewardedClosed.Add([&](const Ptr<AdDisplayData>&) { ++ended; });
  // The ad closes as a rewarded one, so this listener fails the test if it is called.
  ads.Events().OnInterstitialClosed.Add([&](const Ptr<AdDisplayData>&) { ADD_FAILURE(); });
  const auto ad = game.test.Await(ads.ShowRewarded(ads.SendRewardedButtonImpression(TransactionContext("plain"))));
  EXPECT_TRUE(ad->ShouldGiveReward());
  EXPECT_TRUE(ad->isFallbackToInterstitial);
  EXPECT_EQ(provider->interstitial.displays, 1);
  EXPECT_EQ(provider->rewarded.displays, 0);
  EXPECT_EQ(ended, 1);
  EXPECT_EQ(game.inventory->GetQuantity("ads_displayed.rewarded"), 1);
  EXPECT_FALSE(ads.IsAdReady(AD_TYPE::REWARDED)) << "until the next one is there";
  game.test.Seconds(1);
  EXPECT_TRUE(ads.IsAdReady(AD_TYPE::REWARDED));
  // One load at the start and one after the display.
  EXPECT_EQ(provider->interstitial.loads, 2);
  // With neither type ready there is nothing to fall to, and the wish fails.
  provider->interstitial.isReady = false;
  game.test.Seconds(1);
  EXPECT_EQ(game.test.Await(ads.ShowRewarded(ads.SendRewardedButtonImpression(TransactionContext("plain"))))->Status(),
            AD_STATUS::FAILED);
}

// The offer names "Shop" as its source, which the settings don't know, so the fallback "plain"
// serves it. Without a provider the button can't be pressed; after the animation has ended, the
// impression is sent and the button works.
TEST_F(AdsServiceTest, AnOfferCountsAsSeenWhenItsAnimationHasEnded) {
  const auto object = SceneObject::CreateRect("Offer");
  auto& offer = object->Add<ShopRewardedButton>();
  std::vector<AD_STATUS> ended;
  offer.AdEnded.Add([&](AD_STATUS status) { ended.push_back(status); });
  offer.SetRewardedButtonInteractability();
  EXPECT_FALSE(object->Get<Button>()->IsInteractable());
  Define();
  EXPECT_EQ(game.TakeEvents("impression"), "");
  offer.OnAnimationsCompleted();
  test.Frames();
  EXPECT_NE(game.events.back()->GetParametersString().find("{source:Shop}"), std::string::npos);
  EXPECT_EQ(game.TakeEvents("impression"), "rewarded_button_impression_display_rewarded");
  EXPECT_TRUE(object->Get<Button>()->IsInteractable());
  object->Get<Button>()->Click();
  test.Seconds(1);
  EXPECT_EQ(ended, std::vector{AD_STATUS::SUCCEEDED});
}

TEST_F(AdsServiceTest, ABannerComesOnceAndFollowsItsRequirement) {
  Define();
  int closed = 0;
  ads.Events().OnBannerClosed.Add([&](const Ptr<AdDisplayData>& data) {
    // The two closings differ in their source: the first comes from the requirement, the second
    // from HideBanner.
    ++closed;
    EXPECT_EQ(data->adContext.AnalyticsContext()["close_source"],
              closed == 1 ? "requirement_invalid_switch" : "close_ad");
  });
  // The two frames let the service take in the new value.
  const auto turn = [&](int value) {
    game.requirements->InjectRequirement(StaticRequirementDto("switch", value));
    test.Frames(2);
  };
  EXPECT_EQ(Text(*test.Await(ads.ShowBanner(TransactionContext("strip")))), "SUCCEEDED reward 0 ");
  // A second wish while the banner shows succeeds too, but it displays nothing new and isn't
  // counted as seen.
  EXPECT_EQ(Text(*test.Await(ads.ShowBanner(TransactionContext("strip")))), "SUCCEEDED reward 0 ");
  EXPECT_EQ(provider->banner.displays, 1);
  EXPECT_EQ(game.inventory->GetQuantity("ads_displayed.banner"), 1);
  turn(0);
  EXPECT_EQ(provider->banner.hidden, 1);
  turn(1);
  EXPECT_EQ(provider->banner.displays, 2);
  // Hidden by the game and not by its requirement, the banner must not come back when the switch
  // goes off and on: displays stays 2, and there is no third closing.
  test.Await(ads.HideBanner());
  turn(0);
  turn(1);
  EXPECT_EQ(provider->banner.displays, 2);
  EXPECT_EQ(closed, 2);
}

TEST_F(AdsServiceTest, AResetEndsTheLoadingAndTheNextProviderBeginsAnew) {
  provider->rewarded.isReady = false;
  Define();
  EXPECT_FALSE(ads.IsAdReady(AD_TYPE::REWARDED) && provider->rewarded.loads == 0);
  ads.ResetService();
  // Counted after the reset. The 200 seconds are well over the longest wait of 60 between two
  // loads, so a repeat that was still planned would show.
  const int loads = provider->rewarded.loads;
  test.Seconds(200);
  EXPECT_EQ(provider->rewarded.loads, loads);
  // The same provider can be defined again, as the service builds new controllers for it.
  provider->rewarded.isReady = true;
  Define();
  EXPECT_TRUE(ads.IsAdReady(AD_TYPE::REWARDED));
}

TEST_F(AdsServiceTest, AnAdThatComesAfterTheProviderHasSaidNoIsOffered) {
  // The first load fails at once although the provider claims to be ready. With the source gone a
  // later load succeeds, and the default first wait of 0.5 seconds fits into the second below.
  provider->rewarded.load.emplace().SetResult(AdResponse::Failure(500, "NO_FILL", "No fill"));
  ads.DefineAdProvider(provider).Forget();
  provider->rewarded.load.reset();
  test.Seconds(1);
  EXPECT_TRUE(ads.IsAdReady(AD_TYPE::REWARDED));
}

TEST_F(AdsServiceTest, OfflineTheFirstAdsWaitForTheNetwork) {
  provider->needsNetwork = true;
  Define();
  EXPECT_FALSE(ads.IsAdReady(AD_TYPE::REWARDED));
  // The loads were put off until the game is online. The loop lets up to 1000 seconds pass, as it
  // matters that the ad comes and not when, and ends as soon as one is ready.
  ScriptedServer server;
  ConnectTo(server);
  for (int i = 0; i < 1000 && !ads.IsAdReady(AD_TYPE::REWARDED); ++i) test.Seconds(1);
  EXPECT_TRUE(ads.IsAdReady(AD_TYPE::REWARDED));
}

TEST_F(AdsServiceTest, AnAdThatTheEndOfTheGameCutShortIsFoundAtTheNextStart) {
  const auto unfinished = New<AdDisplayData>();
  unfinished->type = AD_TYPE::REWARDED;
  unfinished->response = AdResponse{.revenue = 0.5};
  game.local->SetObject(RewardedAdController::LAST_REWARDED_DATA_CACHE_KEY, unfinished);
  game.local->Save();
  // Saved and then dropped from the cache, so the record has to be read from storage as after a
  // real start.
  game.local->ClearCachedKeys({RewardedAdController::LAST_REWARDED_DATA_CACHE_KEY});
  // Define would take the recoverable event away before it is checked, so the provider is set
  // directly.
  test.Await(ads.DefineAdProvider(provider));
  EXPECT_EQ(ads.GetLastRewardedData()->response->revenue, 0.5);
  ads.ClearLastRewardedData();
  // Finds no record any more and must add no second event.
  ads.ClearLastRewardedData();
  EXPECT_EQ(game.TakeEvents("recover"), "recoverable_display_rewarded, recovered_display_rewarded");
}

TEST_F(AdsServiceTest, TheCardEarnsItsRewardWhenItsLampsAreOut) {
  const Ref<FakeAdsProvider> cards = Serve<FakeAdsProvider>(test);
  test.Seconds(1.5);
  const auto card = [] { return SceneWorld::Current().FindFirst<FakeAdsDisplayer>(); };
  // The placement "paused" holds the game's time, so the card has to go on counting while the
  // scale is 0.
  const auto show = [&](double seconds) {
    const auto ad = ads.ShowRewarded(Impress("paused"));
    test.Seconds(seconds);
    EXPECT_EQ(TimeScale(), 0);
    return ad;
  };
  // Closed after 1.5 seconds the card brings no reward, closed after 2.5 it does: the lamps go out
  // in between.
  auto ad = show(1.5);
  card()->CloseAd();
  EXPECT_EQ(Text(*test.Await(ad)), "SUCCEEDED 0 ");
  test.Seconds(1.5);
  ad = show(2.5);
  card()->CloseAd();
  EXPECT_EQ(Text(*test.Await(ad)), "SUCCEEDED reward 0 ");
  test.Seconds(1.5);
  ad = show(2.5);
  // The provider goes away under an open card: the wish has to end with a failure, the card has to
  // leave and the time has to run again.
  cards->ResetService();
  EXPECT_EQ(Text(*test.Await(ad)), "FAILED 500 DISPLAY_FAILED");
  test.Frames();
  EXPECT_FALSE(card());
  EXPECT_EQ(TimeScale(), 1);
}

TEST_F(AdsServiceTest, RequirementsCountSinceTheLastAdThatWasShown) {
  Define();
  // One game is finished before the ads, so the counter stands at 1 and its return to 0 can be
  // seen.
  game.counters->FinishGame(true);
  const GamePlayCounter* games = game.counters->TryGetCounter("interstitials");
  ASSERT_NE(games, nullptr);
  // Refused, so it doesn't count as an ad and "rested" stays valid. The rewarded ad after it ends
  // that but leaves the interstitials' counter at 1; the interstitial sets it to 0.
  test.Await(ads.ShowRewarded(Impress("closed")));
  EXPECT_TRUE(game.IsValid("rested"));
  test.Await(ads.ShowRewarded(Impress("plain")));
  EXPECT_FALSE(game.IsValid("rested"));
  EXPECT_EQ(games->NbGamesPlayed(), 1);
  test.Await(ads.ShowInterstitial(TransactionContext("plain")));
  EXPECT_EQ(games->NbGamesPlayed(), 0);
}

TEST_F(AdsServiceTest, OldCountsMoveIntoTheInventoryOnce) {
  // The patch names just the rewarded count and passes over the banner's zero. Its second run
  // finds nothing to move, so the inventory holds 12 and not 24.
  game.store->SetDictionary<AD_TYPE, int>(
      InventoryAdsCountPatch::CACHE_KEY,
      std::make_shared<OrderedMap<AD_TYPE, int>>(
          std::initializer_list<std::pair<const AD_TYPE, int>>{{AD_TYPE::REWARDED, 12}, {AD_TYPE::BANNER, 0}}),
      false);
  PlayerInventory inventory;
  const auto patch = New<InventoryAdsCountPatch>();
  EXPECT_EQ(patch->ApplyPatch(inventory, *game.store, *game.local), std::vector<std::string>{"ads_displayed.rewarded"});
  EXPECT_EQ(patch->ApplyPatch(inventory, *game.store, *game.local), std::vector<std::string>{});
  EXPECT_EQ(inventory.GetQuantity("ads_displayed.rewarded"), 12);
}

TEST_F(AdsServiceTest, TheBannerHasItsRoom) {
  Screen& screen = Device::Current().screen;
  screen.dpi = 420;
  screen.SetSize(1080, 1920);
  const auto object = SceneObject::CreateRect("Page");
  auto& container = object->Add<BannerSafeAreaContainer>();
  // Without a provider there is no banner to make room for, so the whole height is free.
  EXPECT_EQ(container.GetSafeArea().height, 1920);
  Define();
  // The settings put the banner at the bottom, so the area begins at 168 and 1920 - 168 = 1752
  // remain.
  EXPECT_EQ(container.GetSafeArea().y, 168);
  EXPECT_EQ(container.GetSafeArea().height, 1920 - 168);
  screen.dpi = 200;
  screen.SetSize(1536, 2048);
  EXPECT_EQ(BannerSafeAreaContainer::BannerHeight(), 189);
}

TEST(SafeAreaCanvasTest, FollowsTheScreenAndTellsOfItsTurns) {
  TestApp test;
  Screen& screen = Device::Current().screen;
  screen.SetSize(1000, 2000);
  const auto page = SceneObject::CreateRect("Page");
  const auto area = SceneObject::CreateRect("SafeArea", &page->Transform());
  area->RectTransform()->SetSizeDelta({0, 0});
  page->Add<SafeAreaCanvas>();
  SafeAreaCanvas::ScreenWatch& watch = SafeAreaCanvas::Watch();
  int turned = 0, resized = 0;
  watch.onOrientationChange.Add([&] { ++turned; });
  watch.onResolutionChange.Add([&] { ++resized; });
  // Of a height of 2000, 100 are cut off at the low end and 1800 remain: the anchor comes to 100 /
  // 2000 = 0.05 and the size to 1800 / 2000 = 0.9.
  screen.safeArea = {0, 100, 1000, 1800};
  test.Frames();
  EXPECT_FLOAT_EQ(area->RectTransform()->AnchorMin().y, 0.05f);
  EXPECT_FLOAT_EQ(SafeAreaCanvas::GetSafeAreaSize().y, SafeAreaCanvas::GetCanvasSize().y * 0.9f);
  screen.SetSize(2000, 1000);
  test.Frames();
  EXPECT_TRUE(watch.isLandscape);
  EXPECT_EQ(area->RectTransform()->AnchorMin().y, 0);
  // Still wider than high, so this is a new resolution and not a turn. The turn before it raised
  // just the other event, and both counts end at 1.
  screen.width = 1800;
  test.Frames();
  EXPECT_EQ(turned, 1);
  EXPECT_EQ(resized, 1);
}

// Memory and system count together: 1400 is too low even on Linux, while 1800 is too low with
// API-28 and 3000 isn't. API-23 is too old even with 3000. Where the text doesn't end in an
// Android API number, as with "(PPR1)" behind it, 1800 passes.
TEST(DeviceRestrictionTest, SmallOrOldDevicesAreTooLowForAds) {
  const struct {
    int memory;
    const char* system;
    bool isTooLow;
  } cases[] = {{1400, "Linux", true},
               {1800, "Android OS 9 / API-28", true},
               {3000, "Android OS 9 / API-28", false},
               {3000, "Android OS 6 / API-23", true},
               {1800, "Android OS 9 / API-28 (PPR1)", false},
               {1800, "Android", false},
               {1800, "Linux 5-10", false}};
  TestApp test;
  for (const auto& [memory, system, isTooLow] : cases) {
    Device::Current().memory = memory;
    Device::Current().operatingSystem = system;
    EXPECT_EQ(DeviceRestrictionController::IsDeviceTooLowForAds(), isTooLow) << memory << " " << system;
  }
}

// Two formats are for rewarded ads, as upper and lower case don't matter, and the later one brings
// the fallback "b". Of the two placements "a" the later wins, with the requirement "new". The last
// placement has no id, so an empty wish must not find it but go to the fallback.
TEST(AdsModuleDtoTest, APlacementIsFoundByItsIdOrAsTheFallback) {
  TestApp test;
  const auto settings = FromJson<AdsModuleDto>(R"({
    "global": {"bannerPosition": "middle"},
    "formats": [{"adType": "rewarded"}, {"adType": "Rewarded", "fallbackPlacementId": "b"}, {"adType": "video"},
                {"adType": "interstitial", "fallbackPlacementId": "x"}],
    "placements": [{"placementId": "a", "requirementId": "old"}, {"placementId": "a", "requirementId": "new"}, {"placementId": "b"}, {}]
  })");
  EXPECT_TRUE(test.Logged("Failed parsing banner position: middle"));
  EXPECT_TRUE(test.Logged("Failed parsing ad type: video"));
  EXPECT_EQ(settings.TryGetPlacementConfig(AD_TYPE::BANNER, "a")->requirementId, "new");
  EXPECT_EQ(settings.TryGetPlacementConfig(AD_TYPE::REWARDED, "")->placementId, "b");
  EXPECT_EQ(settings.TryGetPlacementConfig(AD_TYPE::INTERSTITIAL, "c"), nullptr);
  EXPECT_TRUE(test.Logged("Fallback placement id not found: x"));
  EXPECT_EQ(settings.TryGetPlacementConfig(AD_TYPE::BANNER, "c"), nullptr);
  EXPECT_TRUE(test.Logged("Ad format not found for ad type: BANNER"));
  // No banner format was read, so the struct's own default is answered.
  EXPECT_EQ(settings.FormatOrDefault(AD_TYPE::BANNER).timeoutDelayInSeconds, 10);
}

}  // namespace
}  // namespace vantor
