/*
 * Shows one banner at a time, and hides it or brings it back as its placement's requirement
 * changes. DisplayAd keeps the data in _banner and subscribes, and ShowBanner and HideBanner flip
 * _isDisplaying. A hidden banner stays in _banner until CloseAd drops it, so it can come back.
 */
#include "shop/ads/BannerAdController.h"

#include "inventory/requirements/RequirementsService.h"

namespace vantor {

using namespace engine;

Task<AdResponse> BannerAdController::DisplayAdFromProvider(Ptr<AdDisplayData> data) {
  data->response = co_await shared.provider->DisplayBanner(data);
  shared.events->OnBannerStarted.Raise(data);
  co_return *data->response;
}

Task<> BannerAdController::DisplayAd(Ptr<AdDisplayData> data) {
  if (_isDisplaying) {
    data->response = _banner->response;
    return Task<>::From();
  }
  _validityChanges.Dispose();
  // Set before registering, since the handler reads the requirement's id from _banner.
  _banner = data;
  if (data->placementDto && !data->placementDto->requirementId.empty()) {
    _validityChanges = shared.requirements->RegisterToValidityChange(
        data->placementDto->requirementId, {this, &BannerAdController::OnRequirementValidityChanged});
  }
  return ShowBanner();
}

Task<> BannerAdController::ShowBanner() {
  if (!_banner || _isDisplaying) co_return;
  _isDisplaying = true;
  // CloseAd can empty _banner during the wait, so a copy is held.
  const Ptr<AdDisplayData> banner = _banner;
  // Names the base's version, because this class's own would return at once with _isDisplaying
  // already set.
  co_await AdController::DisplayAd(banner);
  if (banner->Status() != AD_STATUS::SUCCEEDED) _isDisplaying = false;
}

Task<> BannerAdController::HideBanner(std::string closeSource) {
  if (!std::exchange(_isDisplaying, false)) co_return;
  const Ptr<AdDisplayData> banner = _banner;
  co_await shared.provider->HideBanner(banner);
  banner->adContext.AddToAnalyticsContext("close_source", closeSource);
  shared.events->OnBannerClosed.Raise(banner);
}

// Groups tell of their members.
void BannerAdController::OnRequirementValidityChanged(const std::string&, const RequirementValidity&) {
  const RequirementValidity validity = shared.requirements->GetValidity(_banner->placementDto->requirementId);
  (validity.IsValid ? ShowBanner() : HideBanner("requirement_invalid_" + validity.RequirementId)).Forget();
}

Task<> BannerAdController::CloseAd() {
  // Goes first, so that no change of validity shows the banner again during the wait.
  _validityChanges.Dispose();
  co_await HideBanner("close_ad");
  _banner = nullptr;
}

}  // namespace vantor
