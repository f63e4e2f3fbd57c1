/*
 * Runs ads that cover the game: it blocks touches during a display, puts a screen over a load that
 * isn't over within a frame, and loads the next ad afterwards. A rewarded display races the
 * provider's answer against a forced reward, which the player can claim on a waiting screen. The
 * AdDisplayData record passes through these steps and carries the response and the choice of
 * falling back to an interstitial.
 */
#include "shop/ads/FullscreenAdControllers.h"

#include "core/log/ZelLog.h"
#include "engine/base/Waits.h"
#include "engine/scene/Scene.h"
#include "framework/storage/DataCacheLocal.h"
#include "shop/ads/AdScreens.h"
#include "ui/components/TouchShield.h"

namespace vantor {

using namespace engine;

namespace {

constexpr double kPauseBeforeNextLoad = 0.1, kBeforeWaitingScreen = 2, kToReadThatThereIsNone = 2;

// Lies over the game until the result goes, whatever scenes come meanwhile.
template <class Screen>
std::pair<Ref<Screen>, Subscription> Cover(const Screen& prefab) {
  const Ref<Screen> screen = SceneObject::Instantiate(prefab);
  SceneWorld::Current().KeepForever(screen->Owner());
  // The end of the returned Subscription destroys the screen, so the caller has to keep it in a
  // variable. The screen may already be gone by then.
  return {screen, Subscription([object = Ref<SceneObject>(&screen->Owner())] {
            if (object) Destroy(object);
          })};
}

}  // namespace

Task<> FullscreenAdController::DisplayAd(Ptr<AdDisplayData> data) {
  const Subscription noTouches = ShieldFromTouches();
  co_await AdController::DisplayAd(data);
  if (data->ShouldReloadAd()) LoadNextAd().Forget();
}

Task<> FullscreenAdController::LoadNextAd() {
  currentLoadingData = nullptr;
  co_await RealSeconds(kPauseBeforeNextLoad);
  co_await LoadAd(TransactionContext("load_after_display"));
}

Task<AdResponse> FullscreenAdController::LoadBeforeDisplayIfNeeded(Ptr<AdDisplayData> data) {
  Task<AdResponse> loading = AdController::LoadBeforeDisplayIfNeeded(std::move(data));
  // The cover watches the same task that the caller gets, so its notice doesn't hold up the
  // answer.
  CoverWhileLoading(loading).Forget();
  return loading;
}

// Who has asked for an ad is told when there is none.
Task<> FullscreenAdController::CoverWhileLoading(Task<AdResponse> loading) {
  // A failed rewarded load never counts as over. Even when it fails within the first frame, the
  // screen opens, Settled has nothing to wait for and TellNone stays for 2 seconds. A failed
  // interstitial ends without a word.
  const auto isOver = [&] {
    return loading.IsCompleted() && (type != AD_TYPE::REWARDED || loading.Result().status != AD_STATUS::FAILED);
  };
  co_await NextFrame();
  if (isOver()) co_return;
  const auto [screen, cover] = Cover(*config->loadingScreenPrefab);
  co_await Settled(loading);
  if (isOver()) co_return;
  screen->TellNone();
  co_await RealSeconds(kToReadThatThereIsNone);
}

Task<AdResponse> InterstitialAdController::DisplayAdFromProvider(Ptr<AdDisplayData> data) {
  shared.events->OnInterstitialStarted.Raise(data);
  data->response = co_await shared.provider->DisplayInterstitial(data);
  shared.events->OnInterstitialClosed.Raise(data);
  co_return *data->response;
}

// --- rewarded ads ---

bool RewardedAdController::IsAdReady() const {
  return AdController::IsAdReady() || (FallsToInterstitial() && _interstitials->IsAdReady());
}

bool RewardedAdController::IsProviderAdLoaded() const {
  return IsOwnAdLoaded() || (FallsToInterstitial() && _interstitials->IsProviderAdLoaded());
}

Ptr<AbstractAdMechanism> RewardedAdController::GetAdMechanismForDisplay(AdDisplayData& data) {
  // Sets the flag that DisplayOrForceReward and DisplayAd read later, so this has to run before
  // the provider is asked for an ad.
  data.isFallbackToInterstitial = FallsToInterstitial() && !shared.provider->IsRewardedReady();
  return shared.provider->GetAdMechanism(data.isFallbackToInterstitial ? AD_TYPE::INTERSTITIAL : AD_TYPE::REWARDED);
}

Task<> RewardedAdController::DisplayAd(Ptr<AdDisplayData> data) {
  co_await FullscreenAdController::DisplayAd(data);
  // A fallback has used up the interstitial, so that one needs a new load besides the rewarded one
  // that the base class has started.
  if (data->isFallbackToInterstitial && data->ShouldReloadAd()) _interstitials->LoadNextAd().Forget();
  if (data->Status() != AD_STATUS::SUCCEEDED) co_return;
  SendAnalyticsEvent(*data,
                     data->ShouldGiveReward() ? AD_ANALYTICS_STATUS::GOT_REWARD_FOR : AD_ANALYTICS_STATUS::SKIPPED);
}

Task<AdResponse> RewardedAdController::DisplayAdFromProvider(Ptr<AdDisplayData> data) {
  // Both coroutines below get copies of this source. A click in WaitBehindAd must end the wait in
  // DisplayOrForceReward, so copies have to share one state.
  const ForcedReward forcedReward;
  const Task<AdResponse> ad = DisplayOrForceReward(data, forcedReward);
  WaitBehindAd(data, ad, forcedReward).Forget();
  // An error becomes a failure response, so the cached record is still removed and the closing
  // event still raised.
  try {
    data->response = co_await ad;
  } catch (...) {
    ZelLog::Exception(std::current_exception());
    data->response = AdResponse::Failure(500, "INTERNAL_ERROR", MessageOf(std::current_exception()));
  }
  if (shared.dataCacheLocal->DeleteKey(LAST_REWARDED_DATA_CACHE_KEY)) shared.dataCacheLocal->Save();
  shared.events->OnRewardedClosed.Raise(data);
  co_return *data->response;
}

Task<AdResponse> RewardedAdController::DisplayOrForceReward(Ptr<AdDisplayData> data, ForcedReward forcedReward) {
  shared.events->OnRewardedStarted.Raise(data);
  // Subscribed before the display starts, so an early payment isn't missed. The subscription ends
  // with this coroutine, also after a forced reward.
  const Subscription paid = GetAdMechanismForDisplay(*data)->OnAdPaid.Subscribe(
      [this, data](const AdResponse&) { OnRewardedVideoPaid(data); });
  const Task<AdResponse> display = data->isFallbackToInterstitial ? shared.provider->DisplayInterstitial(data)
                                                                  : shared.provider->DisplayRewarded(data);
  if (co_await WhenAny(display, forcedReward.GetTask()) == 0) co_return display.Result();
  data->response = forcedReward.GetTask().Result();
  SendAnalyticsEvent(*data, AD_ANALYTICS_STATUS::FORCED_REWARD_FOR);
  co_return *data->response;
}

Task<> RewardedAdController::WaitBehindAd(Ptr<AdDisplayData> data, TaskBase ad, ForcedReward forcedReward) {
  co_await WhenAny({ad, Delay(kBeforeWaitingScreen)});
  if (ad.IsCompleted()) co_return;
  const auto [screen, cover] = Cover(*config->rewardWaitingScreenPrefab);
  const Subscription forced = screen->OnGetRewardClicked.Subscribe([forcedReward] {
    forcedReward.TrySetResult(AdResponse::Success(300, "FORCED_REWARD", "Player clicked on force reward button"));
  });
  screen->Init(shared.adsAnalytics, data).Forget();
  co_await Settled(ad);
}

// The response that came with it is in the record.
void RewardedAdController::OnRewardedVideoPaid(const Ptr<AdDisplayData>& data) const {
  shared.dataCacheLocal->SetObject(LAST_REWARDED_DATA_CACHE_KEY, data);
  // Saved at once, so the record is still there if the game stops before the ad is closed.
  shared.dataCacheLocal->Save();
}

}  // namespace vantor
