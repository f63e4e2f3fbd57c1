#pragma once

#include <optional>

#include "core/services/Service.h"
#include "engine/content/DataAsset.h"
#include "shop/ads/AbstractAdsProvider.h"

namespace vantor {

class AdsService;
class FakeAdsDisplayer;

// The settings asset "ZelkorServices/Ads/FakeAdsProviderSettings". Times are in seconds.
class FakeAdsProviderConfig : public engine::DataAsset {
 public:
  static void Describe(engine::TypeBuilder& type);
  // None, after a word to the log, when there is no such asset or a view is missing.
  static engine::Ptr<FakeAdsProviderConfig> Instance();

  bool rewardedAvailable = true, interstitialAvailable = true, bannerAvailable = true;
  float loadingTime = 1;
  float displayTime = 3;  // until a reward is earned
  engine::Ref<FakeAdsDisplayer> fullScreenView, bannerView;
};

// Ads for a game without an SDK: a card that says so, and no network.
class FakeAdsProvider : public AbstractAdsProvider, public IService, public IServiceWithDependencies {
 public:
  static void Describe(engine::TypeBuilder& type);

  bool IsReady() const override { return true; }
  bool NeedsNetwork() const override { return false; }
  bool IsInterstitialReady() const override { return _config->interstitialAvailable; }
  bool IsRewardedReady() const override { return _config->rewardedAvailable; }
  bool IsBannerReady() const override { return _config->bannerAvailable; }
  bool IsInterstitialIdSetup() const override { return IsInterstitialReady(); }
  bool IsRewardedIdSetup() const override { return IsRewardedReady(); }
  bool IsBannerIdSetup() const override { return IsBannerReady(); }
  engine::Task<AdResponse> LoadInterstitial(engine::Ptr<AdLoadingData> data) override;
  engine::Task<AdResponse> LoadRewarded(engine::Ptr<AdLoadingData> data) override;
  engine::Task<AdResponse> LoadBanner(engine::Ptr<AdLoadingData> data) override;
  // Whoever asks while one is on the screen gets its answer.
  engine::Task<AdResponse> DisplayInterstitial(engine::Ptr<AdDisplayData> data) override;
  engine::Task<AdResponse> DisplayRewarded(engine::Ptr<AdDisplayData> data) override;
  engine::Task<AdResponse> DisplayBanner(engine::Ptr<AdDisplayData> data) override;
  engine::Task<AdResponse> HideBanner(engine::Ptr<AdDisplayData> data) override;
  // They never bring money.
  engine::Ptr<AbstractAdMechanism> GetAdMechanism(AD_TYPE) override { return _editorAdMechanism; }

  float DurationBeforeDisplayingAdCloseButton() const { return _config->displayTime; }
  void CloseFakeAd(AD_TYPE adType, bool succeed, bool reward);

  std::vector<const engine::TypeInfo*> GetDependencyClasses() const override;
  engine::Task<ServiceInitializationResponse> AsyncInit() override;
  void ResetService() override;

 private:
  engine::Task<AdResponse> Load(AD_TYPE adType, bool isAvailable) const;
  engine::Task<AdResponse> DisplayFullScreen(AD_TYPE adType);

  engine::Ptr<FakeAdsProviderConfig> _config;
  engine::Ptr<AbstractAdMechanism> _editorAdMechanism = engine::New<AbstractAdMechanism>();
  std::optional<engine::TaskCompletionSource<AdResponse>> _fullScreenTcs;
  engine::Ref<engine::SceneObject> _bannerObjectRef;
};

}  // namespace vantor
