#include "shop/ads/AdCappingRequirements.h"

#include "core/services/GetService.h"
#include "engine/types/Describe.h"
#include "shop/ads/AdsEventsController.h"
#include "shop/ads/AdsService.h"

namespace vantor {

namespace {

AdsEventsController& AdEvents() { return GetService<AdsService>()->Events(); }

template <class Action>
engine::Subscription WhenShown(AdsEventsController::DisplayEvent& closed, Action action) {
  return closed.Subscribe([action](const engine::Ptr<AdDisplayData>& ad) {
    if (ad && ad->Status() == AD_STATUS::SUCCEEDED) action();
  });
}

template <class Controller>
std::vector<engine::Subscription> CountAds(Controller* controller) {
  const auto count = [controller] { controller->OnNewOccurence(); };
  std::vector<engine::Subscription> ads;
  ads.push_back(WhenShown(AdEvents().OnInterstitialClosed, count));
  ads.push_back(WhenShown(AdEvents().OnRewardedClosed, count));
  return ads;
}

}  // namespace

void CalendarInterstitialRequirementController::Describe(engine::TypeBuilder& type) {
  type.Class<CalendarInterstitialRequirementController>(
          "Zelkor.Ads.Requirements.CalendarInterstitialRequirementController")
      .Base<IRequirementController>();
}

void CalendarInterstitialRequirementController::OnDependenciesInitialized() {
  ACalendarDurationRequirementController::OnDependenciesInitialized();
  _ads = CountAds(this);
}

void CalendarInterstitialRequirementController::Dispose() {
  _ads.clear();
  ACalendarDurationRequirementController::Dispose();
}

void PlaytimeSinceInterstitialRequirementController::Describe(engine::TypeBuilder& type) {
  type.Class<PlaytimeSinceInterstitialRequirementController>(
          "Zelkor.Ads.Requirements.PlaytimeSinceInterstitialRequirementController")
      .Base<IRequirementController>();
}

void PlaytimeSinceInterstitialRequirementController::OnDependenciesInitialized() {
  APlaytimeDurationRequirementController::OnDependenciesInitialized();
  _ads = CountAds(this);
}

void PlaytimeSinceInterstitialRequirementController::Dispose() {
  _ads.clear();
  APlaytimeDurationRequirementController::Dispose();
}

void GameCountInterstitialRequirementController::Describe(engine::TypeBuilder& type) {
  type.Class<GameCountInterstitialRequirementController>(
          "Zelkor.Ads.Requirements.GameCountInterstitialRequirementController")
      .Base<IRequirementController>();
}

void GameCountInterstitialRequirementController::OnDependenciesInitialized() {
  AGameCounterRequirementController::OnDependenciesInitialized();
  _interstitials = WhenShown(AdEvents().OnInterstitialClosed, [this] { ResetCounter(); });
}

void GameCountInterstitialRequirementController::Dispose() {
  _interstitials.Dispose();
  AGameCounterRequirementController::Dispose();
}

}  // namespace vantor
