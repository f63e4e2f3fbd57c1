#pragma once

#include <optional>

#include "engine/base/Task.h"
#include "engine/scene/Component.h"

namespace vantor {

// Something with two looks, on and off: a tab, a switch, a popup that comes and goes. Whoever uses it says only which;
// the variants in DualStateViews.h decide how that looks.
class ADualStateView : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder& type);

  // The state that was asked for last, also while its look is still coming.
  bool IsTurnedOn() const noexcept { return _isTurnedOn; }
  // The first state always counts as a change.
  bool IsStateChanged(bool newState) const noexcept { return !_hasPreviousState || newState != _isTurnedOn; }

  // The task ends with the change, or when a later one takes its place or the view is switched off. Nothing happens
  // where nothing changes.
  engine::Task<> SetAsync(bool value, bool instant = false);
  void Set(bool value, bool instant = false) { SetAsync(value, instant).Forget(); }
  void SetInstant(bool value) { Set(value, true); }

  engine::Task<> TurnOnAsync(bool instant = false) { return SetAsync(true, instant); }
  engine::Task<> TurnOffAsync(bool instant = false) { return SetAsync(false, instant); }
  engine::Task<> ToggleAsync(bool instant = false) { return SetAsync(!_isTurnedOn, instant); }
  void TurnOn(bool instant = false) { Set(true, instant); }
  void TurnOff(bool instant = false) { Set(false, instant); }
  void Toggle(bool instant = false) { Set(!_isTurnedOn, instant); }

  // Ends a change where it stands. The look is put right when the view is next set or switched on.
  void StopVisualStateAnimation();

  void OnWake() override;
  void OnEnable() override;
  void OnDisable() override { StopVisualStateAnimation(); }
  void OnDestroy() override { StopVisualStateAnimation(); }

 protected:
  virtual void SetVisualState(bool value) = 0;
  // Ends when the look is there.
  virtual engine::Task<> StartVisualStateAnimation(bool value) = 0;
  virtual void StopAnimation() {}

 private:
  engine::Task<> Finish(engine::Task<> animation, int number);
  // The change that ran, whose task is still to be ended.
  std::optional<engine::TaskCompletionSource<>> Interrupt();

  bool _isTurnedOn = false;
  bool _hasPreviousState = false;
  bool _isLookStale = false;                              // the last change didn't get to its end, or nobody saw it
  std::optional<engine::TaskCompletionSource<>> _change;  // while one runs
  int _changes = 0;
};

}  // namespace vantor
