#pragma once

#include "shop/ads/AdActionData.h"

namespace vantor {

// What a provider has for each type of ads.
class AbstractAdMechanism : public engine::Shared {
 public:
  engine::Event<void(const AdResponse&)> OnAdPaid;  // what an ad brought, while it's shown
};

// Where ads come from. A provider is a service, which hands itself to AdsService::DefineAdProvider when it can be used;
// nothing is asked of it before. One that is reset fails the ad that it shows: every display ends.
class AbstractAdsProvider : public engine::Shared {
 public:
  virtual bool IsReady() const = 0;
  virtual bool NeedsNetwork() const { return true; }

  // An ad is loaded and can be shown now. It is so when a load has succeeded.
  virtual bool IsInterstitialReady() const = 0;
  virtual bool IsRewardedReady() const = 0;
  virtual bool IsBannerReady() const = 0;
  // It has such ads at all.
  virtual bool IsInterstitialIdSetup() const = 0;
  virtual bool IsRewardedIdSetup() const = 0;
  virtual bool IsBannerIdSetup() const = 0;

  // One attempt.
  virtual engine::Task<AdResponse> LoadInterstitial(engine::Ptr<AdLoadingData> data) = 0;
  virtual engine::Task<AdResponse> LoadRewarded(engine::Ptr<AdLoadingData> data) = 0;
  virtual engine::Task<AdResponse> LoadBanner(engine::Ptr<AdLoadingData> data) = 0;

  // These end when the ad was closed; shouldGiveReward tells whether the player has earned his reward.
  virtual engine::Task<AdResponse> DisplayInterstitial(engine::Ptr<AdDisplayData> data) = 0;
  virtual engine::Task<AdResponse> DisplayRewarded(engine::Ptr<AdDisplayData> data) = 0;
  // These end when it came and went.
  virtual engine::Task<AdResponse> DisplayBanner(engine::Ptr<AdDisplayData> data) = 0;
  virtual engine::Task<AdResponse> HideBanner(engine::Ptr<AdDisplayData> data) = 0;

  virtual engine::Ptr<AbstractAdMechanism> GetAdMechanism(AD_TYPE adType) = 0;
};

}  // namespace vantor
