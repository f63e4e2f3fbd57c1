/*
 * Stands between the game and a provider of ads, and turns wishes for ads into records with an
 * answer. AsyncInit binds the services and fills _shared and the settings; DefineAdProvider then
 * builds a controller for each of the three types and starts the first loads. Until then the
 * controllers are null. A wish that passes its checks goes to the controller of its type through
 * the main thread's executor; a refused one gets a record too, with the reason in its response. A
 * rewarded ad that was cut short is found again through the local cache.
 */
#include "shop/ads/AdsService.h"

#include <algorithm>

#include "backend/online/OnlineCheckerService.h"
#include "configuration/remote/IRemoteSettings.h"
#include "core/async/MainThreadExecutor.h"
#include "core/log/ZelLog.h"
#include "core/services/ServicesManager.h"
#include "engine/base/Waits.h"
#include "engine/types/Describe.h"
#include "framework/analytics/AnalyticsService.h"
#include "framework/storage/DataCacheLocal.h"
#include "framework/time/GameTimerService.h"
#include "inventory/requirements/RequirementsService.h"
#include "inventory/resources/PlayerInventoryService.h"
#include "shop/ads/BannerAdController.h"
#include "shop/ads/DeviceRestrictionController.h"
#include "shop/ads/FullscreenAdControllers.h"
#include "shop/ads/RewardedButtonsAds.h"

namespace vantor {

using namespace engine;

namespace {

constexpr AD_TYPE kValidAdTypes[] = {AD_TYPE::BANNER, AD_TYPE::REWARDED, AD_TYPE::INTERSTITIAL};

// The field RequirementId carries the reason here, so callers read it where they would read the
// requirement that failed.
RequirementValidity Invalid(std::string reason) { return {.RequirementId = std::move(reason)}; }

AdResponse NotReady(AD_TYPE adType) {
  return AdResponse::Failure(400, "SERVICE_NOT_READY",
                             "AdsService not ready or no " + LowerCaseName(adType) + " available");
}

AdResponse PlacementNotFound(const TransactionContext& context) {
  return AdResponse::Failure(500, "PLACEMENT_NOT_FOUND", "Placement not found : " + context.Source());
}

}  // namespace

void AdsService::Describe(TypeBuilder& type) {
  type.Class<AdsService>("Zelkor.Ads.AdsService").Base<IService>().Base<IServiceWithDependencies>();
}

AdsService::AdsService() = default;
AdsService::~AdsService() = default;

// --- start-up ---

std::vector<const TypeInfo*> AdsService::GetDependencyClasses() const {
  auto classes = ServiceTypes<AnalyticsService, DataCacheLocal, GameTimerService, MainThreadExecutor,
                              OnlineCheckerService, PlayerInventoryService, RequirementsService>();
  std::ranges::copy(IRemoteSettings::DependencyClasses(), std::back_inserter(classes));
  return classes;
}

Task<ServiceInitializationResponse> AdsService::AsyncInit() {
  _shared = std::make_unique<AdsDependencies>();
  BindService(_shared->analytics);
  BindService(_shared->dataCacheLocal);
  BindService(_shared->gameTimer);
  BindService(_shared->playerInventory);
  BindService(_shared->requirements);
  BindService(_mainThreadExecutor);
  BindService(_onlineCheckerService);
  _config = AdsConfig::Instance();
  _settings = std::make_shared<const AdsModuleDto>(IRemoteSettings::Get<AdsRemoteSettingsDto>().ads);
  // Kept over a second init, so that whoever subscribed before a reset still hears the events.
  if (!_events) _events = New<AdsEventsController>();
  _shared->settings = _settings;
  _shared->events = _events;
  _shared->adsAnalytics = New<AdsAnalyticsController>(_shared->analytics, _shared->gameTimer, _shared->playerInventory);
  if (!_config || !_config->IsCorrectlyConfigured()) {
    co_return {ServiceStatus::FAILURE, "AdsService is not correctly configured"};
  }
  // Put in place before the device is judged, so buttons on a disabled device still find an
  // interface; IsAdServiceReady stays false there.
  IRewardedAds::Use(New<RewardedButtonsAds>(*this));
  _areAdsDisabled = DeviceRestrictionController::ShouldDisableAds(_settings->Global(), *_shared->analytics);
  if (_areAdsDisabled) co_return {ServiceStatus::SUCCESS, "Disabled on this low tier device"};
  co_return ServiceInitializationResponse::Success;
}

void AdsService::ResetService() {
  // The check is for a reset before AsyncInit has bound the service. The pair has to be the one
  // given to DoWhenOnline, or a late connection would still start loads.
  if (_onlineCheckerService) _onlineCheckerService->CancelDoWhenOnline({this, &AdsService::OnOnlineStatus});
  ForgetProvider();
}

// The controllers are stopped but kept, so Controller still gives them after a reset, and it is
// the null provider that makes the service not ready. DefineAdProvider puts new ones in their
// place.
void AdsService::ForgetProvider() {
  _adsProvider = nullptr;
  for (const AD_TYPE adType : kValidAdTypes) {
    if (AdController* controller = Controller(adType)) controller->Stop();
  }
}

Task<> AdsService::DefineAdProvider(Ptr<AbstractAdsProvider> provider) {
  ForgetProvider();
  _adsProvider = provider;
  // A copy, so these controllers know the provider while _shared stays without one.
  AdsDependencies shared = *_shared;
  shared.provider = provider;
  bannerAdController = New<BannerAdController>(shared);
  interstitialAdController = New<InterstitialAdController>(shared, _config);
  // Comes after the interstitial controller, which it is given for the case that an interstitial
  // takes the place of a rewarded ad.
  rewardedAdController = New<RewardedAdController>(shared, _config, interstitialAdController);
  // Asks the cache directly, as GetLastRewardedData would answer null while the provider isn't
  // ready.
  if (const Ptr<AdDisplayData> unfinished = UnfinishedRewarded()) {
    shared.adsAnalytics->SendAdEvent(*unfinished, AD_ANALYTICS_STATUS::RECOVERABLE);
  }

  const bool canLoad = !provider->NeedsNetwork() || co_await _onlineCheckerService->IsOnline();
  // During the wait for the network's answer another provider may have come, or a reset may have
  // cleared this one; the loads are then no longer this call's business.
  if (_adsProvider != provider) co_return;
  if (canLoad) {
    co_await LoadAdsOnStart();
  } else {
    _onlineCheckerService->DoWhenOnline({this, &AdsService::OnOnlineStatus});
  }
}

void AdsService::OnOnlineStatus() { LoadAdsOnStart().Forget(); }

Task<> AdsService::LoadAdsOnStart() {
  const TransactionContext context("initial_loading");
  std::vector<TaskBase> loads;
  if (HasInterstitials()) loads.push_back(interstitialAdController->LoadAd(context));
  if (HasRewarded()) loads.push_back(rewardedAdController->LoadAd(context));
  if (HasBanner()) loads.push_back(bannerAdController->LoadAd(context));
  const float patience = _settings->Global().splashScreenAdsLoadingTimeoutSeconds;
  // The loads or the time end the wait, whichever comes first. Below 0 there is no wait, and the
  // loads go on without being awaited.
  if (!loads.empty() && patience >= 0) co_await WhenAny(WhenAll(std::move(loads)), Delay(patience));
}

// --- what there is ---

AdController* AdsService::Controller(AD_TYPE adType) const {
  // Gives null for the three valid types before a provider has come, so callers check the
  // readiness or the pointer. NONE leaves the switch and reaches the throw below it.
  switch (adType) {
    case AD_TYPE::REWARDED:
      return rewardedAdController.Get();
    case AD_TYPE::INTERSTITIAL:
      return interstitialAdController.Get();
    case AD_TYPE::BANNER:
      return bannerAdController.Get();
    case AD_TYPE::CROSS_PROMOTION:
      throw NotSupportedError("Cross promotion not supported yet");
    case AD_TYPE::NONE:
      break;
  }
  throw ArgumentOutOfRangeError("adType");
}

bool AdsService::IsAdServiceReady() const { return !_areAdsDisabled && _adsProvider && _adsProvider->IsReady(); }
bool AdsService::IsAdReady(AD_TYPE adType) const { return IsAdServiceReady() && Controller(adType)->IsAdReady(); }
bool AdsService::HasBanner() const { return _adsProvider && _adsProvider->IsBannerIdSetup(); }
bool AdsService::HasInterstitials() const { return _adsProvider && _adsProvider->IsInterstitialIdSetup(); }
bool AdsService::HasRewarded() const { return _adsProvider && _adsProvider->IsRewardedIdSetup(); }

// The order decides which reason is told: the service, the ad, the placement, then its
// requirement. An unknown placement is no refusal by itself, as the format's fallback may take its
// place.
RequirementValidity AdsService::CanDisplay(AD_TYPE adType, std::string_view placementId) const {
  if (!IsAdServiceReady()) return Invalid("ads_service_not_ready");
  if (!Controller(adType)->IsAdReady()) return Invalid("ad_not_ready");
  if (placementId.empty()) return RequirementValidity::DefaultValid;
  const AdsPlacementDto* placement = _settings->TryGetPlacementConfig(adType, placementId);
  if (placement == nullptr) return Invalid("placement_id_not_found_" + std::string(placementId));
  return _shared->requirements->GetValidity(placement->requirementId);
}

// False when the skip is free, as nothing is paid then: with a valid free skip and a price of 3
// tickets that the player has, this gives false and IsSkipped true.
bool AdsService::CanSkip(AD_TYPE adType, std::string_view placementId) const {
  const AdsPlacementDto* placement = _settings->TryGetPlacementConfig(adType, placementId);
  return placement != nullptr && !_shared->FreeSkip(*placement).IsValid && _shared->CanPaySkip(*placement);
}

bool AdsService::IsSkipped(AD_TYPE adType, std::string_view placementId) const {
  const AdsPlacementDto* placement = _settings->TryGetPlacementConfig(adType, placementId);
  return placement != nullptr && (_shared->FreeSkip(*placement).IsValid || _shared->CanPaySkip(*placement));
}

bool AdsService::IsAdPlaying(std::span<const AD_TYPE> excluded) const {
  return std::ranges::any_of(kValidAdTypes, [&](AD_TYPE adType) {
    const AdController* controller = Controller(adType);
    return controller != nullptr && controller->IsAdShowing() && std::ranges::count(excluded, adType) == 0;
  });
}

// --- displays ---

Ptr<AdDisplayData> AdsService::Refusal(AD_TYPE adType, const TransactionContext& context, AdResponse response) const {
  // The record has no placement, since a refusal can come before one is known.
  const auto data = New<AdDisplayData>(adType, context, nullptr, *_shared->gameTimer);
  data->response = std::move(response);
  return data;
}

Ptr<AdDisplayData> AdsService::SendRewardedButtonImpression(const TransactionContext& context) {
  if (!IsAdServiceReady() || !HasRewarded()) {
    ZelLog::Error("Not ready to show rewarded ad");
    return Refusal(AD_TYPE::REWARDED, context, NotReady(AD_TYPE::REWARDED));
  }
  const AdsPlacementDto* placement = _settings->TryGetPlacementConfig(AD_TYPE::REWARDED, context.Source());
  if (placement == nullptr) return Refusal(AD_TYPE::REWARDED, context, PlacementNotFound(context));
  const auto data = New<AdDisplayData>(AD_TYPE::REWARDED, context, placement, *_shared->gameTimer);
  _shared->adsAnalytics->SendAdEvent(*data, AD_ANALYTICS_STATUS::REWARDED_BUTTON_IMPRESSION);
  return data;
}

// A missing record is replaced by a fresh one, whose empty response is filled by the same line
// that overwrites the answer in a caller's record. Even this ready answer goes through RunTask,
// the way that a real ad's takes.
Task<Ptr<AdDisplayData>> AdsService::ShowRewarded(Ptr<AdDisplayData> data) {
  if (_adsProvider) return _mainThreadExecutor->RunTask(rewardedAdController->SafelyDisplayAd(std::move(data)));
  if (!data) data = Refusal(AD_TYPE::REWARDED, TransactionContext(), {});
  data->response = NotReady(AD_TYPE::REWARDED);
  return _mainThreadExecutor->RunTask(Task<Ptr<AdDisplayData>>::From(data));
}

// The placement is checked before the readiness, so an unknown one without a usable fallback gives
// PLACEMENT_NOT_FOUND even when there is no provider. The lookup has to come before the context is
// moved into the record.
Task<Ptr<AdDisplayData>> AdsService::Show(AD_TYPE adType, bool isSetUp, TransactionContext context) {
  const AdsPlacementDto* placement = _settings->TryGetPlacementConfig(adType, context.Source());
  if (placement == nullptr) co_return Refusal(adType, context, PlacementNotFound(context));
  if (!IsAdServiceReady() || !isSetUp) co_return Refusal(adType, context, NotReady(adType));
  const auto data = New<AdDisplayData>(adType, std::move(context), placement, *_shared->gameTimer);
  co_return co_await _mainThreadExecutor->RunTask(Controller(adType)->SafelyDisplayAd(data));
}

Task<Ptr<AdDisplayData>> AdsService::ShowInterstitial(TransactionContext context) {
  return Show(AD_TYPE::INTERSTITIAL, HasInterstitials(), std::move(context));
}

Task<Ptr<AdDisplayData>> AdsService::ShowBanner(TransactionContext context) {
  return Show(AD_TYPE::BANNER, HasBanner(), std::move(context));
}

Task<Ptr<AdDisplayData>> AdsService::HideBanner() {
  if (!IsAdServiceReady() || !HasBanner()) {
    co_return Refusal(AD_TYPE::BANNER, TransactionContext("hide_banner"), NotReady(AD_TYPE::BANNER));
  }
  co_await _mainThreadExecutor->RunTask(bannerAdController->CloseAd());
  co_return nullptr;
}

// --- what was never finished ---

Ptr<AdDisplayData> AdsService::UnfinishedRewarded() const {
  return _shared->dataCacheLocal->GetObject<AdDisplayData>(RewardedAdController::LAST_REWARDED_DATA_CACHE_KEY);
}

Ptr<AdDisplayData> AdsService::GetLastRewardedData() const {
  return IsAdServiceReady() && HasRewarded() ? UnfinishedRewarded() : nullptr;
}

// A second call finds no record and sends nothing, so one ad is reported as recovered once. While
// the service isn't ready nothing is cleared, and the record waits for a later call.
void AdsService::ClearLastRewardedData() {
  const Ptr<AdDisplayData> unfinished = GetLastRewardedData();
  if (!unfinished) return;
  _shared->adsAnalytics->SendAdEvent(*unfinished, AD_ANALYTICS_STATUS::RECOVERED);
  _shared->dataCacheLocal->DeleteKey(RewardedAdController::LAST_REWARDED_DATA_CACHE_KEY);
  _shared->dataCacheLocal->Save();
}

}  // namespace vantor
