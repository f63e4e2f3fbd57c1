#pragma once

#include "shop/ads/AdController.h"
#include "shop/ads/AdsConfig.h"

namespace vantor {

// Ads that cover the game. The next one is loaded when one was shown.
class FullscreenAdController : public AdController {
 public:
  FullscreenAdController(AD_TYPE type, AdsDependencies dependencies, engine::Ptr<AdsConfig> config)
      : AdController(type, std::move(dependencies)), config(std::move(config)) {}
  // The one before has been shown.
  engine::Task<> LoadNextAd();

 protected:
  engine::Task<> DisplayAd(engine::Ptr<AdDisplayData> data) override;
  engine::Task<AdResponse> LoadBeforeDisplayIfNeeded(engine::Ptr<AdDisplayData> data) override;

  const engine::Ptr<AdsConfig> config;

 private:
  engine::Task<> CoverWhileLoading(engine::Task<AdResponse> loading);
};

class InterstitialAdController : public FullscreenAdController {
 public:
  InterstitialAdController(AdsDependencies dependencies, engine::Ptr<AdsConfig> config)
      : FullscreenAdController(AD_TYPE::INTERSTITIAL, std::move(dependencies), std::move(config)) {}
  bool IsProviderAdLoaded() const override { return shared.provider->IsInterstitialReady(); }

 protected:
  engine::Task<AdResponse> LoadFromProvider(engine::Ptr<AdLoadingData> data) override {
    return shared.provider->LoadInterstitial(std::move(data));
  }
  engine::Task<AdResponse> DisplayAdFromProvider(engine::Ptr<AdDisplayData> data) override;
  const AdsEventsController::LoadEvent& LoadedEvent() const override { return shared.events->OnInterstitialLoaded; }
};

// Ads that players watch for a reward. An interstitial may take the place of one that isn't there.
class RewardedAdController : public FullscreenAdController {
 public:
  // The display that has brought its money and has not ended; what is found there later was never finished.
  static constexpr const char* LAST_REWARDED_DATA_CACHE_KEY = "AdsService.LastRewarded";

  RewardedAdController(AdsDependencies dependencies, engine::Ptr<AdsConfig> config,
                       engine::Ptr<InterstitialAdController> interstitials)
      : FullscreenAdController(AD_TYPE::REWARDED, std::move(dependencies), std::move(config)),
        _interstitials(std::move(interstitials)) {}

  bool IsAdReady() const override;
  bool IsProviderAdLoaded() const override;
  bool IsOwnAdLoaded() const override { return shared.provider->IsRewardedReady(); }

 protected:
  engine::Task<> DisplayAd(engine::Ptr<AdDisplayData> data) override;
  engine::Ptr<AbstractAdMechanism> GetAdMechanismForDisplay(AdDisplayData& data) override;
  engine::Task<AdResponse> LoadFromProvider(engine::Ptr<AdLoadingData> data) override {
    return shared.provider->LoadRewarded(std::move(data));
  }
  engine::Task<AdResponse> DisplayAdFromProvider(engine::Ptr<AdDisplayData> data) override;
  const AdsEventsController::LoadEvent& LoadedEvent() const override { return shared.events->OnRewardedLoaded; }

 private:
  using ForcedReward = engine::TaskCompletionSource<AdResponse>;
  engine::Task<AdResponse> DisplayOrForceReward(engine::Ptr<AdDisplayData> data, ForcedReward forcedReward);
  engine::Task<> WaitBehindAd(engine::Ptr<AdDisplayData> data, engine::TaskBase ad, ForcedReward forcedReward);
  void OnRewardedVideoPaid(const engine::Ptr<AdDisplayData>& data) const;

  engine::Ptr<InterstitialAdController> _interstitials;
};

}  // namespace vantor
