#pragma once

#include "ui/buttons/ARewardedButtonAny.h"

namespace vantor {

// On a button of the engine, which can't be pressed while there is no ad.
class ARewardedButton : public ARewardedButtonAny {
 public:
  static void Describe(engine::TypeBuilder& type);
  void SetVisibility(bool isVisible) override;

 protected:
  engine::Event<void()>& ButtonClick() override;
};

// One that comes with an animation: players have seen the offer when that has ended.
class ShopRewardedButton : public ARewardedButton {
 public:
  static void Describe(engine::TypeBuilder& type);
  void OnEnable() override {}
  void OnAnimationsCompleted() { ARewardedButton::OnEnable(); }
};

}  // namespace vantor
