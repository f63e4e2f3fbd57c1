/*
 * Lets the ad caps start again when an ad has been shown. The two public functions pick the closed
 * event of their ad type from the ads service, and WhenShown passes on only those displays that
 * succeeded. The Describe methods register the three requirement controllers, each with
 * IRequirementController as its base.
 */
#include "shop/ads/AdCappingRequirements.h"

#include "core/services/GetService.h"
#include "engine/types/Describe.h"
#include "shop/ads/AdsEventsController.h"
#include "shop/ads/AdsService.h"

namespace vantor {

namespace {

// A closed event can carry a null record or a display that failed, and neither may restart a cap.
// A record without a response counts as pending, so it doesn't pass either.
engine::Subscription WhenShown(AdsEventsController::DisplayEvent& closed, const engine::Delegate<void()>& action) {
  return closed.Subscribe([action](const engine::Ptr<AdDisplayData>& ad) {
    if (ad && ad->Status() == AD_STATUS::SUCCEEDED) action();
  });
}

}  // namespace

// The service is looked up when the subscription is made, so it must be there by then.
engine::Subscription WhenInterstitialShown(const engine::Delegate<void()>& action) {
  return WhenShown(GetService<AdsService>()->Events().OnInterstitialClosed, action);
}
engine::Subscription WhenRewardedShown(const engine::Delegate<void()>& action) {
  return WhenShown(GetService<AdsService>()->Events().OnRewardedClosed, action);
}

void CalendarInterstitialRequirementController::Describe(engine::TypeBuilder& type) {
  type.Class<CalendarInterstitialRequirementController>(
          "Zelkor.Ads.Requirements.CalendarInterstitialRequirementController")
      .Base<IRequirementController>();
}

void PlaytimeSinceInterstitialRequirementController::Describe(engine::TypeBuilder& type) {
  type.Class<PlaytimeSinceInterstitialRequirementController>(
          "Zelkor.Ads.Requirements.PlaytimeSinceInterstitialRequirementController")
      .Base<IRequirementController>();
}

void GameCountInterstitialRequirementController::Describe(engine::TypeBuilder& type) {
  type.Class<GameCountInterstitialRequirementController>(
          "Zelkor.Ads.Requirements.GameCountInterstitialRequirementController")
      .Base<IRequirementController>();
}

}  // namespace vantor
