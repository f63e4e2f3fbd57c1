#pragma once

#include "ui/buttons/ARewardedButtonAny.h"

namespace vantor {

// On a button of the engine, which can't be pressed while there is no ad.
class ARewardedButton : public ARewardedButtonAny {
 public:
  static void Describe(engine::TypeBuilder& type);
  std::string GetRewardedButtonAnalyticSource() const override { return _location; }
  void SetVisibility(bool isVisible) override;

 protected:
  engine::Event<void()>& ButtonClick() override;
};

// One for a shop, which comes with an animation: players have seen the offer when that has ended.
class ShopRewardedButton : public ARewardedButton {
 public:
  static void Describe(engine::TypeBuilder& type);
  void OnWake() override;
  void OnEnable() override {}
  void OnAnimationsCompleted() { ARewardedButton::OnEnable(); }

 protected:
  void OnRewardedAdStarted() override;
  void OnRewardedAdEnded(AD_STATUS status) override;
  void AppendContext(AnalyticsContext& context) const override;
};

}  // namespace vantor
