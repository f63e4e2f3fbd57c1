#pragma once

#include "core/services/Service.h"
#include "engine/content/DataAsset.h"
#include "shop/mediation/AdMechanism.h"

namespace vantor {

class AdsService;
class AnalyticsService;
class IAdConsent;

// The settings asset "ZelkorServices/Ads/ApplovinMAX".
class ApplovinMAXConfig : public engine::DataAsset {
 public:
  static void Describe(engine::TypeBuilder& type);
  std::string sdkKey;                      // by which the SDK knows the game
  std::string adMobIOSId, adMobAndroidId;  // by which one of its networks does; who packs the game puts them into it
};

// Real ads, by the mediation SDK. The start waits for the SDK no longer than the settings say; ads come whenever it's
// ready.
class ApplovinProvider : public AbstractAdsProvider,
                         public IService,
                         public IServiceWithDependencies,
                         public IServiceTimeoutOverride,
                         public IInitSensitiveService {
 public:
  static void Describe(engine::TypeBuilder& type);

  bool IsReady() const override { return _sdk && _sdk->IsInitialized(); }
  bool IsInterstitialReady() const override { return _interstitialMechanism->IsReady(); }
  bool IsRewardedReady() const override { return _rewardedMechanism->IsReady(); }
  bool IsBannerReady() const override { return _bannerMechanism->IsReady(); }
  bool IsInterstitialIdSetup() const override { return _interstitialMechanism->IsSetup(); }
  bool IsRewardedIdSetup() const override { return _rewardedMechanism->IsSetup(); }
  bool IsBannerIdSetup() const override { return _bannerMechanism->IsSetup(); }
  engine::Task<AdResponse> LoadInterstitial(engine::Ptr<AdLoadingData> data) override {
    return _interstitialMechanism->Load(std::move(data));
  }
  engine::Task<AdResponse> LoadRewarded(engine::Ptr<AdLoadingData> data) override {
    return _rewardedMechanism->Load(std::move(data));
  }
  engine::Task<AdResponse> LoadBanner(engine::Ptr<AdLoadingData> data) override {
    return _bannerMechanism->Load(std::move(data));
  }
  engine::Task<AdResponse> DisplayInterstitial(engine::Ptr<AdDisplayData> data) override {
    return _interstitialMechanism->Display(std::move(data));
  }
  engine::Task<AdResponse> DisplayRewarded(engine::Ptr<AdDisplayData> data) override {
    return _rewardedMechanism->Display(std::move(data));
  }
  engine::Task<AdResponse> DisplayBanner(engine::Ptr<AdDisplayData> data) override {
    return _bannerMechanism->Display(std::move(data));
  }
  engine::Task<AdResponse> HideBanner(engine::Ptr<AdDisplayData> data) override {
    return _bannerMechanism->Hide(std::move(data));
  }
  engine::Ptr<AbstractAdMechanism> GetAdMechanism(AD_TYPE adType) override;

  std::vector<const engine::TypeInfo*> GetDependencyClasses() const override;
  int InitTimeoutDelay() const override { return -1; }
  // What is missing stands in the details of its success.
  engine::Task<ServiceInitializationResponse> AsyncInit() override;
  void ResetService() override;

 private:
  using Issues = std::shared_ptr<std::vector<std::string>>;
  engine::Task<> InitializeInTime(Issues issues);
  engine::Task<> Initialize(Issues issues);
  void CheckFormats(std::vector<std::string>& issues) const;
  void SetupUserId(std::vector<std::string>& issues);
  void SetupMechanisms();
  engine::Task<> InitializeSdk();
  void SetUserConsent();

  engine::Ptr<IMediationSdk> _sdk;
  AdsModuleDto _settings;
  engine::Ref<AdsService> _ads;
  engine::Ref<AnalyticsService> _analytics;
  std::string _userIdConcat;  // that the SDK has; it tells who the player is, and stays out of every log
  engine::Ptr<InterstitialMechanism> _interstitialMechanism;
  engine::Ptr<RewardedMechanism> _rewardedMechanism;
  engine::Ptr<BannerMechanism> _bannerMechanism;
  engine::Subscription _consentChanged;
  engine::Ref<engine::SceneObject> _commands;
};

// Commands of the developer tools.
class ApplovinCommand : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder& type);
  void ShowMediationDebugger() { IMediationSdk::Current()->ShowMediationDebugger(); }
};

}  // namespace vantor
