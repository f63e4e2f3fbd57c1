/*
 * Watches the power of the equipped gear and shows a passing plate when it changes. Three kinds of
 * events lead to one request, which waits for the end of the frame, compares the power with the
 * last one shown and passes both the new value and the difference to the HUD in a config. The
 * plate then counts from the old number to the new one and asks the UI service to hide it after a
 * set time. The view's _previousPower is the baseline that ties successive plates together, so it
 * moves only when a plate is really requested.
 */
#include "meta/equipment/EquipmentPowerView.h"

#include <cmath>

#include "core/objects/StringHelper.h"
#include "core/services/GetService.h"
#include "engine/base/Waits.h"
#include "engine/interface/Label.h"
#include "engine/motion/FeedbackPlayer.h"
#include "engine/types/Describe.h"
#include "loadout/equipment/EquipmentService.h"
#include "loadout/items/LoadoutService.h"
#include "loadout/road/TrainRoadService.h"
#include "ui/views/UIService.h"

namespace vantor {

void EquipmentPowerView::Describe(engine::TypeBuilder& type) {
  type.Class<EquipmentPowerView>("Game.Meta.Equipment.UI.EquipmentPowerView").Base<Component>();
}

// The baseline is read here without showing a plate, so the first plate tells of a change made
// after the start and not of the whole power counted up from zero.
void EquipmentPowerView::OnStart() {
  _subscriptions.Subscribe(this, &EquipmentPowerView::OnItemChanged);
  _subscriptions.Subscribe(this, &EquipmentPowerView::OnImpactRecalculationRequested);
  _subscriptions.Subscribe(this, &EquipmentPowerView::OnTrainRoadChanged);
  _previousPower = CurrentPower();
}

float EquipmentPowerView::CurrentPower() const {
  return _equipmentService->EquippedParametersGroup().Total.GetValue(EquipmentParameterType::Power);
}

// The flag lets only the first request of a frame start the task; the others rely on it to read
// the final value. If three events take the power from 100 to 103, 104 and 105 within a frame, one
// plate shows a gain of 5.
void EquipmentPowerView::RequestPowerPopup() {
  if (!std::exchange(_isRequested, true)) ShowPowerPopup().Forget();
}

// No routine: the road's page hides the one on which this stands.
engine::Task<> EquipmentPowerView::ShowPowerPopup() {
  const engine::Ref<EquipmentPowerView> self(this);
  co_await engine::EndOfFrame();
  // The component may be destroyed during the wait, so no member may be touched before this check.
  if (!self) co_return;
  // Cleared before the early exit below; if it stayed set, a change too small to show would block
  // every later request.
  _isRequested = false;
  const float power = CurrentPower(), delta = power - _previousPower;
  // The baseline is left as it was, so small gains gather: 0.5 shows nothing, and another 0.75
  // makes 1.25, which does. Floor treats losses differently: -0.25 becomes -1, so even a small
  // loss is shown.
  if (std::floor(delta) == 0) co_return;  // nothing that a plate would show; it adds up
  _previousPower = power;
  const auto config = engine::New<EquipmentPowerPopupConfig>();
  config->power = power;
  config->powerDelta = delta;
  GetService<UIService>()->ShowHUD(config, true);
}

void EquipmentPowerPopup::Describe(engine::TypeBuilder& type) {
  type.Class<EquipmentPowerPopup>("Game.Meta.Equipment.UI.EquipmentPowerPopup")
      .Base<IHUD>()
      .Field("_power", &EquipmentPowerPopup::_power)
      .Option("Required")
      .Field("_powerDelta", &EquipmentPowerPopup::_powerDelta)
      .Option("Required")
      .Field("_increaseFeedback", &EquipmentPowerPopup::_increaseFeedback)
      .Option("Required")
      .Field("_decreaseFeedback", &EquipmentPowerPopup::_decreaseFeedback)
      .Option("Required")
      .Field("_upgradeIcon", &EquipmentPowerPopup::_upgradeIcon)
      .Option("Required")
      .Field("_downgradeIcon", &EquipmentPowerPopup::_downgradeIcon)
      .Option("Required")
      .Field("_upgradeColor", &EquipmentPowerPopup::_upgradeColor)
      .Field("_downgradeColor", &EquipmentPowerPopup::_downgradeColor)
      .Field("_numberAnimationDuration", &EquipmentPowerPopup::_numberAnimationDuration)
      .Field("_numberAnimationEase", &EquipmentPowerPopup::_numberAnimationEase)
      .Field("_numberAnimationDelay", &EquipmentPowerPopup::_numberAnimationDelay)
      .Field("_duration", &EquipmentPowerPopup::_duration);
}

engine::Task<bool> EquipmentPowerPopup::Activate() {
  co_await IHUD::Activate();
  const bool isIncrease = config->powerDelta >= 0;
  // Both ends of the count are rounded up, while the difference is rounded down. With power 120.5
  // and delta 20.25 the plate counts from 101 to 121 and shows 20. The two roundings are separate,
  // so the shown difference needn't always equal the distance counted.
  const float start = std::ceil(config->power - config->powerDelta);
  const auto show = [power = _power](float value) { power->SetText(AmountText(static_cast<int>(std::lround(value)))); };
  // Writes the old number at once, as the tween starts after a delay and a reused plate could
  // otherwise still show its last text.
  show(start);
  // Unscaled, like the real seconds in HideAfterDuration, so slowing or pausing game time can't
  // pull the count and the hiding apart. With the default values the count ends after 0.25 + 0.75
  // = 1 second, which leaves 0.6 of the 1.6 seconds to read the result.
  _powerTween = engine::TweenBetween(*this, start, std::ceil(config->power), _numberAnimationDuration, show)
                    .SetEase(_numberAnimationEase)
                    .SetDelay(_numberAnimationDelay)
                    .SetUnscaled();
  _powerDelta->SetText(AmountText(static_cast<int>(std::floor(config->powerDelta))));
  _powerDelta->SetColor(isIncrease ? _upgradeColor : _downgradeColor);
  _upgradeIcon->SetActive(isIncrease);
  _downgradeIcon->SetActive(!isIncrease);
  Owner().SetActive(true);
  (isIncrease ? _increaseFeedback : _decreaseFeedback)->Play();
  StartRoutine(&EquipmentPowerPopup::HideAfterDuration).Forget();
  co_return true;
}

void EquipmentPowerPopup::Deactivate() {
  // Ends a countdown still running from this showing; left alive, it could hide the plate too
  // early when it is shown again.
  StopAllRoutines();
  _powerTween.Kill();
  _increaseFeedback->Stop();
  _decreaseFeedback->Stop();
}

engine::Task<> EquipmentPowerPopup::HideAfterDuration() {
  co_await engine::RealSeconds(_duration);
  uiService->HideHUD(engine::Ref<AUIView>(this));
}

}  // namespace vantor
