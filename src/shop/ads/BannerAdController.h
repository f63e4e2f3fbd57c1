#pragma once

#include "shop/ads/AdController.h"

namespace vantor {

// A strip along the screen's edge, which stays until it's closed. It hides while its placement's requirement doesn't
// hold.
class BannerAdController : public AdController {
 public:
  explicit BannerAdController(AdsDependencies dependencies) : AdController(AD_TYPE::BANNER, std::move(dependencies)) {}

  engine::Task<> CloseAd();
  bool IsProviderAdLoaded() const override { return shared.provider->IsBannerReady(); }

 protected:
  engine::Task<> DisplayAd(engine::Ptr<AdDisplayData> data) override;
  engine::Task<AdResponse> LoadFromProvider(engine::Ptr<AdLoadingData> data) override {
    return shared.provider->LoadBanner(std::move(data));
  }
  engine::Task<AdResponse> DisplayAdFromProvider(engine::Ptr<AdDisplayData> data) override;
  const AdsEventsController::LoadEvent& LoadedEvent() const override { return shared.events->OnBannerLoaded; }

 private:
  engine::Task<> ShowBanner();
  engine::Task<> HideBanner(std::string closeSource);
  void OnRequirementValidityChanged(const std::string& requirementId, const RequirementValidity& validity);

  engine::Subscription _validityChanges;
  engine::Ptr<AdDisplayData> _banner;  // from its display until it's closed, whether or not it can be seen
  bool _isDisplaying = false;
};

}  // namespace vantor
