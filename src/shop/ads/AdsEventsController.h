#pragma once

#include "engine/base/Event.h"
#include "shop/ads/AdActionData.h"

namespace vantor {

// Where others hear of ads.
class AdsEventsController : public engine::Shared {
 public:
  using LoadEvent = engine::Event<void(const engine::Ptr<AdLoadingData>&)>;
  using DisplayEvent = engine::Event<void(const engine::Ptr<AdDisplayData>&)>;

  // A load has ended, with an ad or without. Started: it's about to be shown. Closed: it isn't shown any more; of
  // rewarded ones also when an interstitial took their place.
  LoadEvent OnInterstitialLoaded;
  DisplayEvent OnInterstitialStarted, OnInterstitialClosed;
  LoadEvent OnRewardedLoaded;
  DisplayEvent OnRewardedStarted, OnRewardedClosed;
  LoadEvent OnBannerLoaded;
  DisplayEvent OnBannerStarted, OnBannerClosed;

  DisplayEvent OnPaidDisplayEvent;  // the record's response has what it brought
};

}  // namespace vantor
