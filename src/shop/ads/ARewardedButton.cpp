#include "shop/ads/ARewardedButton.h"

#include "engine/interface/Button.h"
#include "engine/types/Describe.h"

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

}  // namespace vantor
