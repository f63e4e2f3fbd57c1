#include "ui/images/ADualStateView.h"

#include "engine/types/Describe.h"

namespace vantor {

using namespace engine;

void ADualStateView::Describe(TypeBuilder& type) {
  type.Class<ADualStateView>("Game.Core.Components.ADualStateView")
      .Base<Component>()
      .Field("_isTurnedOn", &ADualStateView::_isTurnedOn)
      .Operation("TurnOn", &ADualStateView::TurnOn)
      .Operation("TurnOff", &ADualStateView::TurnOff)
      .Operation("Toggle", &ADualStateView::Toggle);
}

void ADualStateView::OnWake() { SetInstant(_isTurnedOn); }

void ADualStateView::OnEnable() {
  if (std::exchange(_isLookStale, false)) SetVisualState(_isTurnedOn);
}

void ADualStateView::OnDisable() {
  _isLookStale = _isLookStale || (_change && !_change->IsCompleted());
  StopVisualStateAnimation();
}

Task<> ADualStateView::SetAsync(bool value, bool instant) {
  if (!IsStateChanged(value)) return Task<>::From();
  _hasPreviousState = true;
  _isTurnedOn = value;
  StopVisualStateAnimation();
  if (instant || !IsActiveAndEnabled()) {
    _isLookStale = !IsActiveAndEnabled();
    SetVisualState(value);
    return Task<>::From();
  }
  const TaskCompletionSource<> change;
  _change = change;
  Finish(StartVisualStateAnimation(value), change).Forget();
  return change.GetTask();
}

Task<> ADualStateView::Finish(Task<> animation, TaskCompletionSource<> change) {
  co_await Settled(animation);
  animation.IsFaulted() ? change.TrySetError(animation.Error()) : change.TrySetResult();
}

void ADualStateView::StopVisualStateAnimation() {
  StopAnimation();
  if (const auto change = std::exchange(_change, std::nullopt)) change->TrySetResult();
}

}  // namespace vantor
