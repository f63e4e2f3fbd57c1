#pragma once

#include "engine/base/Cancellation.h"
#include "inventory/requirements/RequirementValidity.h"
#include "shop/ads/AbstractAdsProvider.h"
#include "shop/ads/AdsAnalyticsController.h"
#include "shop/ads/AdsEventsController.h"

namespace vantor {

class AnalyticsService;
class DataCacheLocal;
class ExponentialBackOffAsync;
class RequirementsService;
enum class AsyncResult;

// What the controllers of all types share.
struct AdsDependencies {
  engine::Ptr<AdsAnalyticsController> adsAnalytics;
  engine::Ptr<AdsEventsController> events;
  engine::Ref<AnalyticsService> analytics;
  engine::Ref<DataCacheLocal> dataCacheLocal;
  engine::Ref<GameTimerService> gameTimer;
  engine::Ref<PlayerInventoryService> playerInventory;
  engine::Ref<RequirementsService> requirements;
  std::shared_ptr<const AdsModuleDto> settings;
  engine::Ptr<AbstractAdsProvider> provider;

  // The two ways round an ad. Who has both doesn't pay.
  RequirementValidity FreeSkip(const AdsPlacementDto& placement) const;
  bool CanPaySkip(const AdsPlacementDto& placement) const;
};

// Loads the ads of one type, again and again until there is one, and shows them one at a time. All answers come as
// responses in the records; nothing throws.
class AdController : public engine::Shared {
 public:
  AdController(AD_TYPE type, AdsDependencies dependencies);
  ~AdController() override;

  // Begins anew when a load is under way, which ends as failed.
  engine::Task<engine::Ptr<AdLoadingData>> LoadAd(TransactionContext context);
  virtual bool IsAdReady() const;
  // An ad of this type is loaded, or one that may take its place.
  virtual bool IsProviderAdLoaded() const = 0;
  virtual bool IsOwnAdLoaded() const { return IsProviderAdLoaded(); }

  // The way of every display: skipped for free or for a price where the placement allows that, and else shown. While
  // another one runs, that one's record is the answer, and the given one is never shown.
  engine::Task<engine::Ptr<AdDisplayData>> SafelyDisplayAd(engine::Ptr<AdDisplayData> data);
  bool IsAdShowing() const { return _isAdShowing; }
  // Loads nothing any more, for its provider is about to go.
  void Stop();

 protected:
  virtual engine::Task<> DisplayAd(engine::Ptr<AdDisplayData> data);
  // Ends with a failure, or with anything else when there is an ad to show.
  virtual engine::Task<AdResponse> LoadBeforeDisplayIfNeeded(engine::Ptr<AdDisplayData> data);
  virtual engine::Ptr<AbstractAdMechanism> GetAdMechanismForDisplay(AdDisplayData& data);
  virtual engine::Task<AdResponse> LoadFromProvider(engine::Ptr<AdLoadingData> data) = 0;
  virtual engine::Task<AdResponse> DisplayAdFromProvider(engine::Ptr<AdDisplayData> data) = 0;
  virtual const AdsEventsController::LoadEvent& LoadedEvent() const = 0;

  void SendAnalyticsEvent(const AdActionData& data, AD_ANALYTICS_STATUS status) const {
    shared.adsAnalytics->SendAdEvent(data, status);
  }
  void Finish(AdActionData& data, AdResponse response, AD_ANALYTICS_STATUS status) const;
  bool FallsToInterstitial() const { return shared.settings->Global().enableFallingToInterstitial; }

  const AD_TYPE type;
  const AdsDependencies shared;
  engine::Ptr<AdLoadingData> currentLoadingData;  // of the latest load
  engine::Ptr<AdDisplayData> currentDisplayData;  // of the display under way

 private:
  engine::Task<AsyncResult> AttemptToLoadAd(int attempt, engine::CancellationToken token);
  bool TrySkip(AdDisplayData& data) const;
  RequirementValidity ShouldDisplay(const AdDisplayData& data) const;
  bool CanLoadNow() const;
  void Count(const AdDisplayData& data) const;
  engine::Subscription HoldAnalytics() const;

  engine::Ptr<ExponentialBackOffAsync> _loadingBackOff;
  bool _isAdShowing = false, _isStopped = false;
};

}  // namespace vantor
