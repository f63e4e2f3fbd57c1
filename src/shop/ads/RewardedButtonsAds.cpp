/*
 * Connects rewarded buttons to AdsService: it passes on load and close events, answers whether an
 * ad can be shown at a location, and turns a finished display into a plain success or failure.
 */
#include "shop/ads/RewardedButtonsAds.h"

#include "shop/ads/AdsEventsController.h"
#include "shop/ads/AdsService.h"
#include "shop/ads/IAdContext.h"

namespace vantor {

using namespace engine;

RewardedButtonsAds::RewardedButtonsAds(AdsService& ads) : _ads(&ads) {
  AdsEventsController& events = ads.Events();
  const auto loaded = [this](const Ptr<AdLoadingData>&) { OnAdLoaded.Raise(); };
  const auto closed = [this](const Ptr<AdDisplayData>&) { OnAdClosed.Raise(); };
  _events.push_back(events.OnRewardedLoaded.Subscribe(loaded));
  _events.push_back(events.OnRewardedClosed.Subscribe(closed));
  // Interstitials matter to rewarded buttons just when they may stand in for a rewarded ad. The
  // setting is read once, here.
  if (!ads.Settings().Global().enableFallingToInterstitial) return;
  _events.push_back(events.OnInterstitialLoaded.Subscribe(loaded));
  _events.push_back(events.OnInterstitialClosed.Subscribe(closed));
}

bool RewardedButtonsAds::IsAdReady(const std::string& location) const {
  // A location that is skipped counts as ready too, provided the ad itself is ready.
  return _ads && (_ads->CanDisplay(AD_TYPE::REWARDED, location).IsValid ||
                  (_ads->IsAdReady(AD_TYPE::REWARDED) && _ads->IsSkipped(AD_TYPE::REWARDED, location)));
}

Ptr<AdDisplayData> RewardedButtonsAds::SendRewardedButtonImpression(const std::string& location,
                                                                    const AnalyticsContext& context) {
  AnalyticsContext parameters = context;
  IAdContext::AddTo(parameters);
  return _ads->SendRewardedButtonImpression(TransactionContext(location, {}, {}, std::move(parameters)));
}

// An ad that somebody else has begun pays only him.
Task<AD_STATUS> RewardedButtonsAds::ShowRewarded(Ptr<AdDisplayData> data) {
  const Task<Ptr<AdDisplayData>> ad = _ads->ShowRewarded(data);
  co_await Settled(ad);
  // Settled lets a failed task through to this test, where it ends as FAILED before Result is
  // touched.
  const bool isEarned = ad.IsCompletedSuccessfully() && ad.Result() == data && data->ShouldGiveReward();
  co_return isEarned ? AD_STATUS::SUCCEEDED : AD_STATUS::FAILED;
}

}  // namespace vantor
