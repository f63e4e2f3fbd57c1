/*
 * Turns the callbacks of a mediation SDK into tasks that callers can wait for. Load and Display
 * put a source into _loadTcs or _displayTcs and then call the SDK, and the callbacks subscribed in
 * Listen complete it and report the step to analytics. RewardedMechanism adds the decision whether
 * a reward is due. BannerMechanism counts a banner as displayed once it appears and keeps a
 * separate source for hiding. Dispose ends waits that are still open with a PROVIDER_RESET
 * failure.
 */
#include "shop/mediation/AdMechanism.h"

#include "engine/base/App.h"
#include "engine/base/Format.h"
#include "engine/base/Waits.h"
#include "shop/ads/AdsAnalyticsController.h"

namespace vantor {

using namespace engine;

namespace {

std::string MessageOf(const IMediationSdk::ErrorInfo& error) {
  // Known codes get a fixed text, whatever message the SDK sent along.
  switch (error.code) {
    case 204:
      return "No fill";
    case -5001:
      return "Ad failed to load";
    case -4205:
      return "Ad failed to display";
    case -1009:
      return "No network";
    case -1001:
      return "Network timeout";
    case -1000:
      return "Network error";
    case -24:
      return "Attempt to show an not loaded yet";
    case -23:
      return "An ad is already being shown";
    default:
      return error.message;
  }
}

}  // namespace

AdMechanism::AdMechanism(AD_TYPE adType, std::string adId, Ptr<IMediationSdk> sdk,
                         Ptr<SdkAdsAnalyticsController> sdkAnalytics)
    : _adType(adType), _adId(std::move(adId)), _sdk(std::move(sdk)), _sdkAnalytics(std::move(sdkAnalytics)) {
  // The callbacks hold a bare this, so the object must stay where it is until Dispose.
  Listen();
}

AdResponse AdMechanism::Response(AD_STATUS status, const AdInfo* ad, const ErrorInfo* error, bool shouldGiveReward,
                                 const RewardDecision& decision) {
  const AdInfo known = ad != nullptr ? *ad : AdInfo();
  AdResponse response{.status = status,
                      .shouldGiveReward = shouldGiveReward,
                      .adUnitIdentifier = known.adUnitIdentifier,
                      .adFormat = known.adFormat,
                      .mediationName = "AppLovin",
                      .networkName = known.networkName,
                      .networkPlacement = known.networkPlacement,
                      .placement = known.placement,
                      .creativeIdentifier = known.creativeIdentifier,
                      .revenue = known.revenue,
                      .currency = "USD",
                      .errorCode = 500};
  // Code 204 with the name NO_FILL gives "[204] NO_FILL", and with an empty name "[204] 204".
  // Without an error this stays "[-1] ", so status is what tells the outcome.
  response.errorCodeName = Format("[{0}] ", error != nullptr ? error->code : -1);
  if (error != nullptr) {
    response.errorCodeName += !error->codeName.empty() ? error->codeName : std::to_string(error->code);
    response.errorMessage = MessageOf(*error);
  }
  // The waterfall of the error comes before that of the ad.
  if (const auto& waterfall = error != nullptr && error->waterfall ? error->waterfall : known.waterfall) {
    response.details.Add({{"waterfall_info_name", waterfall->name},
                          {"waterfall_info_test_name", waterfall->testName},
                          {"waterfall_info_latency_millis", waterfall->latencyMillis}});
  }
  response.details.Add({{"elapsed_time", decision.elapsedTime},
                        {"has_reward_task", decision.hasRewardTask},
                        {"got_reward_callback", decision.gotRewardCallback}});
  return response;
}

AdResponse AdMechanism::Disposed() {
  return AdResponse::Failure(500, "PROVIDER_RESET", "The provider of this ad was reset.");
}

void AdMechanism::Report(std::string_view step, const AdActionData* data, const AdResponse& response) const {
  _sdkAnalytics->Send(step, data, &response);
}

void AdMechanism::Listen() {
  IMediationSdk::Callbacks& sdk = _sdk->Of(_adType);
  _callbacks.push_back(sdk.OnLoaded.Subscribe([this](const AdInfo& ad) {
    const AdResponse response = Success(ad);
    // The source stays in place after success. Load replaces it once the ad is no longer ready,
    // and Display clears it.
    if (_loadTcs) _loadTcs->TrySetResult(response);
    Report("load_success", _currentLoadingData.Get(), response);
  }));
  _callbacks.push_back(sdk.OnLoadFailed.Subscribe([this](const ErrorInfo& error) {
    const AdResponse response = Response(AD_STATUS::FAILED, nullptr, &error, false);
    // Both members are emptied before the waiter is told, so a retry from there starts a new load.
    // The values taken out still serve the report.
    const auto load = std::exchange(_loadTcs, std::nullopt);
    const auto data = std::exchange(_currentLoadingData, nullptr);
    if (load) load->TrySetResult(response);
    Report("load_failed", data.Get(), response);
  }));
  _callbacks.push_back(sdk.OnDisplayed.Subscribe([this](const AdInfo& ad) {
    OnDisplayed(ad);
    Report("display_started", _currentDisplayData.Get(), Success(ad));
  }));
  _callbacks.push_back(sdk.OnDisplayFailed.Subscribe([this](const AdInfo& ad, const ErrorInfo& error) {
    const AdResponse response = Response(AD_STATUS::FAILED, &ad, &error, false);
    if (const auto display = std::exchange(_displayTcs, std::nullopt)) display->TrySetResult(response);
    Report("display_failed", _currentDisplayData.Get(), response);
  }));
  _callbacks.push_back(sdk.OnClicked.Subscribe([this](const AdInfo& ad) {
    Clicked.Raise();
    Report("display_clicked", _currentDisplayData.Get(), Success(ad));
  }));
  _callbacks.push_back(sdk.OnRevenuePaid.Subscribe([this](const AdInfo& ad) {
    const AdResponse response = Success(ad);
    OnAdPaid.Raise(response);
    Report("display_paid", _currentDisplayData.Get(), response);
  }));
  _callbacks.push_back(sdk.OnHidden.Subscribe([this](const AdInfo& ad) { Dismiss(ad).Forget(); }));
}

void AdMechanism::Dispose() {
  // The callbacks go first, so the SDK can't reach the sources through them while the waits are
  // being ended.
  _callbacks.clear();
  if (const auto load = std::exchange(_loadTcs, std::nullopt)) load->TrySetResult(Disposed());
  if (const auto display = std::exchange(_displayTcs, std::nullopt)) display->TrySetResult(Disposed());
}

Task<AdResponse> AdMechanism::Load(Ptr<AdLoadingData> data) {
  if (!IsSetup()) return Task<AdResponse>::From(AdResponse::Failure(400, "AD_ID_NULL", "Ad Id is null"));
  if (IsReady()) return Task<AdResponse>::From(AdResponse::Success(300, "ALREADY_LOADED", "Ad already loaded."));
  // What was loaded once and isn't ready any more has expired.
  if (_loadTcs && !_loadTcs->IsCompleted()) return _loadTcs->GetTask();
  // The source has to be there before the SDK is called, as a callback may come during the call. A
  // failure then empties _loadTcs, which is why the task is held in a local.
  const Task<AdResponse> load = _loadTcs.emplace().GetTask();
  _currentLoadingData = data;
  Report("load_triggered", data.Get(), AdResponse::PendingResponse);
  LoadAdFromSdk();
  return load;
}

Task<AdResponse> AdMechanism::Display(Ptr<AdDisplayData> data) {
  if (!IsSetup()) return Task<AdResponse>::From(AdResponse::Failure(400, "AD_ID_NULL", "Ad Id is null"));
  if (!IsReady()) return Task<AdResponse>::From(AdResponse::Failure(500, "AD_NOT_READY", "Ad is not ready"));
  // A banner keeps its completed source until Hide takes it, so a repeated request gets the first
  // answer.
  if (_displayTcs && _adType == AD_TYPE::BANNER) return _displayTcs->GetTask();
  // Another ad has been loaded since, so the one before is over, and the SDK has never told its end.
  if (const auto forgotten = std::exchange(_displayTcs, std::nullopt)) {
    forgotten->TrySetResult(AdResponse::Failure(500, "DISPLAY_FAILED", "The end of the ad was never told."));
  }
  // Showing uses up the loaded ad, so the next Load must not join the source of this one.
  _loadTcs.reset();
  const Task<AdResponse> display = _displayTcs.emplace().GetTask();
  _currentDisplayData = data;
  Report("display_triggered", data.Get(), AdResponse::PendingResponse);
  DisplayFromSdk();
  return display;
}

// The SDK may tell the end twice, and the next display may have begun meanwhile: each end is that of one display.
Task<> AdMechanism::Dismiss(AdInfo ad) {
  // Copies are taken before the wait, because a new Display may replace both members while
  // OnDismissed is waiting.
  const std::optional<Source> display = _displayTcs;
  const Ptr<AdDisplayData> data = _currentDisplayData;
  const AdResponse response = co_await OnDismissed(std::move(ad));
  Report("display_success", data.Get(), response);
  if (!display) co_return;
  // The slot is cleared just when it still belongs to this display. If display B has begun while A
  // waited for its reward, B's source stays, and A has already been failed by Display, so setting
  // its result changes nothing.
  if (_displayTcs && _displayTcs->GetTask() == display->GetTask()) _displayTcs.reset();
  display->TrySetResult(response);
}

Task<AdResponse> AdMechanism::OnDismissed(AdInfo ad) { return Task<AdResponse>::From(Success(ad)); }

// --- rewarded ads ---

RewardedMechanism::RewardedMechanism(std::string adId, float delayToRewardUser, Ptr<IMediationSdk> sdk,
                                     Ptr<SdkAdsAnalyticsController> sdkAnalytics)
    : AdMechanism(AD_TYPE::REWARDED, std::move(adId), std::move(sdk), std::move(sdkAnalytics)),
      _delayToRewardUser(delayToRewardUser),
      _rewarded(_sdk->Of(_adType).OnRewarded.Subscribe(this, &RewardedMechanism::OnRewardedEvent)) {}

void RewardedMechanism::Dispose() {
  _rewarded.Dispose();
  AdMechanism::Dispose();
  _shouldRewardTcs.reset();
}

void RewardedMechanism::DisplayFromSdk() {
  // A fresh source and start time come before the SDK call, so a reward callback or an end during
  // that call finds those of this display.
  _shouldRewardTcs.emplace();
  startedAt = App::Current().Clock().RealTime();
  AdMechanism::DisplayFromSdk();
}

void RewardedMechanism::OnRewardedEvent(const AdInfo& ad) {
  const AdResponse response = Success(ad);
  // This ends just the wait for the reward. The display itself ends with OnHidden.
  if (_shouldRewardTcs) _shouldRewardTcs->TrySetResult(response);
  Report("display_rewarded", CurrentDisplay().Get(), response);
}

Task<AdResponse> RewardedMechanism::OnDismissed(AdInfo ad) {
  // Without a source there is no display to measure, so the reward is given and -1 stands for the
  // time.
  if (!_shouldRewardTcs) co_return Response(AD_STATUS::SUCCEEDED, &ad, nullptr, true, {.elapsedTime = -1});
  const Task<AdResponse> reward = _shouldRewardTcs->GetTask();
  const auto elapsed = static_cast<float>(App::Current().Clock().RealTime() - startedAt);
  const bool isLongEnough = elapsed >= kLongEnough;
  const AdResponse answer =
      Response(AD_STATUS::SUCCEEDED, &ad, nullptr, isLongEnough,
               {.elapsedTime = elapsed, .hasRewardTask = true, .gotRewardCallback = reward.IsCompleted()});
  // A display of at least kLongEnough earns the reward without the callback. A shorter one waits
  // up to _delayToRewardUser for it and ends with shouldGiveReward false when it doesn't come.
  if (isLongEnough) co_return answer;
  if (co_await WhenAny(reward, Delay(_delayToRewardUser)) == 0) co_return reward.Result();
  co_return answer;
}

// --- banners ---

void BannerMechanism::LoadAdFromSdk() {
  // A position other than TOP becomes BOTTOM.
  _sdk->CreateBanner(_adId, _position == BannerPosition::TOP ? BannerPosition::TOP : BannerPosition::BOTTOM,
                     {1, 1, 1, 1});
  _isReady = true;
}

void BannerMechanism::DisplayFromSdk() {
  // Hide can start anew after this. Until then repeated calls share one answer.
  _hideTcs.reset();
  AdMechanism::DisplayFromSdk();
}

void BannerMechanism::OnDisplayed(const AdInfo& ad) {
  if (_displayTcs) _displayTcs->TrySetResult(Success(ad));
  AdMechanism::OnDisplayed(ad);
}

Task<AdResponse> BannerMechanism::Hide(Ptr<AdDisplayData>) {
  if (_hideTcs) return _hideTcs->GetTask();
  const Task<AdResponse> hidden = _hideTcs.emplace().GetTask();
  // Frees the slot, so the banner can be displayed again. A banner that has appeared has already
  // completed its source, and the failure then changes nothing.
  if (const auto display = std::exchange(_displayTcs, std::nullopt)) {
    display->TrySetResult(AdResponse::Failure(500, "DISPLAY_FAILED", "The banner was hidden before it came."));
  }
  // Without an id the SDK isn't called, so OnDismissed completes the source here. Otherwise
  // OnHidden does so by way of Dismiss.
  if (!IsSetup()) return OnDismissed({});
  _sdk->HideBanner(_adId);
  return hidden;
}

Task<AdResponse> BannerMechanism::OnDismissed(AdInfo ad) {
  const AdResponse response = Success(ad);
  if (_hideTcs) _hideTcs->TrySetResult(response);
  return Task<AdResponse>::From(response);
}

void BannerMechanism::Dispose() {
  AdMechanism::Dispose();
  // A hide that was already answered keeps its result, and one still waiting learns of the reset.
  if (_hideTcs) _hideTcs->TrySetResult(Disposed());
}

}  // namespace vantor
