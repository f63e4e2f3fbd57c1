/*
 * Ties rewarded ads to an engine button: clicks come from its onClick, and visibility decides only
 * whether it can be pressed. The shop's variant holds back the enabling of its base class until
 * OnAnimationsCompleted is called.
 */
#include "shop/ads/ARewardedButton.h"

#include "engine/base/LogConsole.h"
#include "engine/interface/Button.h"
#include "engine/types/Describe.h"
#include "framework/analytics/AnalyticsContext.h"

namespace vantor {

void ARewardedButton::Describe(engine::TypeBuilder& type) {
  type.Class<ARewardedButton>("Zelkor.Ads.ARewardedButton").Base<ARewardedButtonAny>().Requires<engine::Button>();
}

engine::Event<void()>& ARewardedButton::ButtonClick() { return Get<engine::Button>()->onClick; }
void ARewardedButton::SetVisibility(bool isVisible) { Get<engine::Button>()->SetInteractable(isVisible); }

void ShopRewardedButton::Describe(engine::TypeBuilder& type) {
  type.Class<ShopRewardedButton>("Zelkor.Ads.ShopRewardedButton")
      .Base<ARewardedButton>()
      .Operation("OnAnimationsCompleted", &ShopRewardedButton::OnAnimationsCompleted);
}

void ShopRewardedButton::OnWake() {
  ARewardedButton::OnWake();
  // After the base's OnWake, so that nothing set there can replace it;
  // GetRewardedButtonAnalyticSource returns it.
  _location = "Shop";
}

void ShopRewardedButton::OnRewardedAdStarted() { engine::LogInfo("OnRewardedAdStarted"); }
void ShopRewardedButton::OnRewardedAdEnded(AD_STATUS) { engine::LogInfo("OnRewardedAdEnded"); }
void ShopRewardedButton::AppendContext(AnalyticsContext& context) const {
  context.AddParameter("custom-key", "custom-value");
}

}  // namespace vantor
