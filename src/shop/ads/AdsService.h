#pragma once

#include <span>

#include "core/services/Service.h"
#include "inventory/requirements/RequirementValidity.h"
#include "shop/ads/AdActionData.h"

namespace vantor {

class AbstractAdsProvider;
class AdController;
class AdsConfig;
class AdsEventsController;
class BannerAdController;
class InterstitialAdController;
class MainThreadExecutor;
class OnlineCheckerService;
class RewardedAdController;
struct AdsDependencies;

// Shows ads. What offers one to the player tells first that it can be seen, and shows the ad when he wants it:
//
//   _impression = _ads->SendRewardedButtonImpression(TransactionContext("shop"));
//   ...
//   const auto ad = co_await _ads->ShowRewarded(_impression);
//   if (ad == _impression && ad->ShouldGiveReward()) Pay();
//
// Until a provider has come there are no ads.
class AdsService : public engine::Shared,
                   public IService,
                   public IServiceWithDependencies,
                   public IServiceTimeoutOverride {
 public:
  static void Describe(engine::TypeBuilder& type);
  AdsService();
  ~AdsService() override;

  const AdsModuleDto& Settings() const { return *_settings; }
  AdsEventsController& Events() const { return *_events; }

  bool IsAdServiceReady() const;
  bool IsAdReady(AD_TYPE adType) const;
  bool HasBanner() const;
  bool HasInterstitials() const;
  bool HasRewarded() const;
  // Whether an ad can be shown there now; without a placement, whether there is one.
  RequirementValidity CanDisplay(AD_TYPE adType, std::string_view placementId) const;
  // Whether the player would pay for not seeing it.
  bool CanSkip(AD_TYPE adType, std::string_view placementId) const;
  // Whether he wouldn't see it, for free or for a price. No requirement for the display limits that.
  bool IsSkipped(AD_TYPE adType, std::string_view placementId) const;

  // The source of the transaction names the placement. It never answers none.
  engine::Ptr<AdDisplayData> SendRewardedButtonImpression(const TransactionContext& context);
  // The answer comes in a later frame, whatever happened. When an ad runs already it is that one's record, whose reward
  // is somebody else's.
  engine::Task<engine::Ptr<AdDisplayData>> ShowRewarded(engine::Ptr<AdDisplayData> data);
  engine::Task<engine::Ptr<AdDisplayData>> ShowInterstitial(TransactionContext context);
  engine::Task<engine::Ptr<AdDisplayData>> ShowBanner(TransactionContext context);
  // None, or the reason why not.
  engine::Task<engine::Ptr<AdDisplayData>> HideBanner();

  // A rewarded ad that was paid for and never ended, since the application did.
  engine::Ptr<AdDisplayData> GetLastRewardedData() const;
  void ClearLastRewardedData();
  bool IsAdPlaying(std::span<const AD_TYPE> excluded = {}) const;

  // By the provider, when it can be used. Ends when the first ads are there, if the settings say that the start waits.
  engine::Task<> DefineAdProvider(engine::Ptr<AbstractAdsProvider> provider);
  const engine::Ptr<AbstractAdsProvider>& Provider() const { return _adsProvider; }

  std::vector<const engine::TypeInfo*> GetDependencyClasses() const override;
  int InitTimeoutDelay() const override { return -1; }
  engine::Task<ServiceInitializationResponse> AsyncInit() override;
  void ResetService() override;

 private:
  AdController* Controller(AD_TYPE adType) const;
  engine::Task<> LoadAdsOnStart();
  void OnOnlineStatus();
  void ForgetProvider();
  engine::Ptr<AdDisplayData> UnfinishedRewarded() const;
  engine::Task<engine::Ptr<AdDisplayData>> Show(AD_TYPE adType, bool isSetUp, TransactionContext context);
  engine::Ptr<AdDisplayData> Refusal(AD_TYPE adType, const TransactionContext& context, AdResponse response) const;

  std::unique_ptr<AdsDependencies> _shared;
  engine::Ref<MainThreadExecutor> _mainThreadExecutor;
  engine::Ref<OnlineCheckerService> _onlineCheckerService;
  engine::Ptr<AdsConfig> _config;
  std::shared_ptr<const AdsModuleDto> _settings;
  engine::Ptr<AdsEventsController> _events;
  engine::Ptr<AbstractAdsProvider> _adsProvider;
  engine::Ptr<BannerAdController> bannerAdController;
  engine::Ptr<InterstitialAdController> interstitialAdController;
  engine::Ptr<RewardedAdController> rewardedAdController;
  bool _areAdsDisabled = false;
};

}  // namespace vantor
