/*
 * Answers ad requests with made-up results and simple views instead of a real ad SDK. AsyncInit
 * reads the settings into _config and offers the provider to AdsService, and it has to succeed
 * before an ad is asked for. Loads wait for the configured time and answer from the availability
 * flags. A full-screen display opens a view and waits on _fullScreenTcs until CloseFakeAd
 * completes it, while a banner stays behind _bannerObjectRef until it is hidden or the service is
 * reset.
 */
#include "shop/ads/FakeAdsProvider.h"

#include "core/log/ZelLog.h"
#include "core/services/ConfigGetter.h"
#include "core/services/GetService.h"
#include "core/services/ServicesManager.h"
#include "engine/base/Waits.h"
#include "engine/scene/Scene.h"
#include "engine/types/Describe.h"
#include "shop/ads/AdsService.h"
#include "shop/ads/FakeAdsDisplayer.h"

namespace vantor {

using namespace engine;

namespace {

AdResponse Shown(AD_TYPE adType, bool reward = false) {
  return {
      .status = AD_STATUS::SUCCEEDED, .shouldGiveReward = reward, .adFormat = LowerCaseName(adType), .currency = "USD"};
}

std::string NameOf(AD_TYPE adType) {
  // A text such as REWARDED becomes Rewarded. It must not be empty, since substr(1) throws on an
  // empty string.
  const std::string name = EnumText(adType);
  return name.substr(0, 1) + LowerCased(name.substr(1));
}

AdResponse Misconfigured() { return AdResponse::Failure(400, "AD_MISCONFIGURED", "Ad is not configured correctly."); }

Ref<FakeAdsDisplayer> Open(const FakeAdsDisplayer& view) {
  const Ref<FakeAdsDisplayer> displayer = SceneObject::Instantiate(view);
  SceneWorld::Current().KeepForever(displayer->Owner());
  return displayer;
}

}  // namespace

void FakeAdsProviderConfig::Describe(TypeBuilder& type) {
  type.Class<FakeAdsProviderConfig>("Zelkor.Ads.FakeAdsProviderConfig")
      .Base<DataAsset>()
      .Field("rewardedAvailable", &FakeAdsProviderConfig::rewardedAvailable)
      .Field("interstitialAvailable", &FakeAdsProviderConfig::interstitialAvailable)
      .Field("bannerAvailable", &FakeAdsProviderConfig::bannerAvailable)
      .Field("loadingTime", &FakeAdsProviderConfig::loadingTime)
      .Field("displayTime", &FakeAdsProviderConfig::displayTime)
      .Field("fullScreenView", &FakeAdsProviderConfig::fullScreenView)
      .Option("Required")
      .Field("bannerView", &FakeAdsProviderConfig::bannerView)
      .Option("Required");
}

Ptr<FakeAdsProviderConfig> FakeAdsProviderConfig::Instance() {
  auto config =
      ConfigGetter::GetConfigOrCreateInEditor<FakeAdsProviderConfig>("ZelkorServices/Ads", "FakeAdsProviderSettings");
  // Without settings this gives null with no message from here, and AsyncInit then logs its own.
  // Settings that lack either view are refused too.
  if (!config || (config->bannerView && config->fullScreenView)) return config;
  ZelLog::Error("Missing prefabs for Banner View or FullScreen View on the FakeAdsProviderConfig");
  return {};
}

// --- the service ---

void FakeAdsProvider::Describe(TypeBuilder& type) {
  type.Class<FakeAdsProvider>("Zelkor.Ads.FakeAdsProvider").Base<IService>().Base<IServiceWithDependencies>();
}

std::vector<const TypeInfo*> FakeAdsProvider::GetDependencyClasses() const { return ServiceTypes<AdsService>(); }

Task<ServiceInitializationResponse> FakeAdsProvider::AsyncInit() {
  _config = FakeAdsProviderConfig::Instance();
  if (!_config) {
    ZelLog::Error(
        "AdsService initialization stopped : NO ADS MOCKUP FOUND, IMPORT IT FROM THE SAMPLES AND SET IT UP IN YOUR ADS "
        "CONFIG CORRECTLY :)");
    co_return ServiceInitializationResponse::Failure;
  }
  // AdsService can be fetched here because GetDependencyClasses names it. Nobody waits for the
  // registration, so success can be reported before it has ended.
  GetService<AdsService>()->DefineAdProvider(this).Forget();
  co_return ServiceInitializationResponse::Success;
}

void FakeAdsProvider::ResetService() {
  // Whoever still waits for a full-screen ad gets a DISPLAY_FAILED answer, and DisplayFullScreen
  // then removes the view. Without an open ad this does nothing.
  CloseFakeAd(AD_TYPE::REWARDED, false, false);
  if (_bannerObjectRef) Destroy(_bannerObjectRef);
}

// --- ads ---

Task<AdResponse> FakeAdsProvider::Load(AD_TYPE adType, bool isAvailable) const {
  // The caller has read the flag before this wait, so a setting changed meanwhile counts from the
  // next load. Zero or less answers without waiting.
  if (_config->loadingTime > 0) co_await RealSeconds(_config->loadingTime);
  if (isAvailable) co_return Shown(adType);
  co_return AdResponse::Failure(500, "NOT_LOADED", NameOf(adType) + " ad not loaded yet.");
}

Task<AdResponse> FakeAdsProvider::LoadInterstitial(Ptr<AdLoadingData>) {
  return Load(AD_TYPE::INTERSTITIAL, IsInterstitialReady());
}
Task<AdResponse> FakeAdsProvider::LoadRewarded(Ptr<AdLoadingData>) {
  return Load(AD_TYPE::REWARDED, IsRewardedReady());
}
Task<AdResponse> FakeAdsProvider::LoadBanner(Ptr<AdLoadingData>) { return Load(AD_TYPE::BANNER, IsBannerReady()); }

Task<AdResponse> FakeAdsProvider::DisplayInterstitial(Ptr<AdDisplayData>) {
  return DisplayFullScreen(AD_TYPE::INTERSTITIAL);
}
Task<AdResponse> FakeAdsProvider::DisplayRewarded(Ptr<AdDisplayData>) { return DisplayFullScreen(AD_TYPE::REWARDED); }

Task<AdResponse> FakeAdsProvider::DisplayFullScreen(AD_TYPE adType) {
  if (_fullScreenTcs) co_return co_await _fullScreenTcs->GetTask();
  if (!_config->fullScreenView) co_return Misconfigured();
  // The source exists before the view opens, so a second request finds it above and shares the
  // answer, and a view that closes during Init has something to complete.
  const Task<AdResponse> closed = _fullScreenTcs.emplace().GetTask();
  const Ref<FakeAdsDisplayer> view = Open(*_config->fullScreenView);
  view->Init(adType);
  co_await Settled(closed);
  if (view) Destroy(Ref<SceneObject>(&view->Owner()));
  co_return closed.Result();
}

void FakeAdsProvider::CloseFakeAd(AD_TYPE adType, bool succeed, bool reward) {
  // Taking the source out first makes a second close do nothing and lets a new ad begin as soon as
  // the old answer is set.
  const auto closed = std::exchange(_fullScreenTcs, std::nullopt);
  if (!closed) return;
  if (adType != AD_TYPE::REWARDED && adType != AD_TYPE::INTERSTITIAL) {
    closed->SetResult(AdResponse::Failure(400, "UNKNOWN_AD_FORMAT", "Closed ad for unknown ad format."));
  } else if (succeed) {
    // An interstitial closed with reward set to true still answers with shouldGiveReward false.
    closed->SetResult(Shown(adType, reward && adType == AD_TYPE::REWARDED));
  } else {
    closed->SetResult(AdResponse::Failure(500, "DISPLAY_FAILED", NameOf(adType) + " ad failed to display."));
  }
}

Task<AdResponse> FakeAdsProvider::DisplayBanner(Ptr<AdDisplayData>) {
  if (!_bannerObjectRef) {
    if (!_config->bannerView) co_return Misconfigured();
    const Ref<FakeAdsDisplayer> view = Open(*_config->bannerView);
    view->Init(AD_TYPE::BANNER);
    _bannerObjectRef = &view->Owner();
  }
  co_return Shown(AD_TYPE::BANNER);
}

Task<AdResponse> FakeAdsProvider::HideBanner(Ptr<AdDisplayData>) {
  // Emptying the reference lets the next DisplayBanner open a new view. Hiding with no banner
  // succeeds too.
  if (_bannerObjectRef) Destroy(std::exchange(_bannerObjectRef, nullptr));
  co_return Shown(AD_TYPE::BANNER);
}

}  // namespace vantor
