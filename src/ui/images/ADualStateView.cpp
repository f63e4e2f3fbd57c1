/*
 * Runs the change between two looks and keeps one task for whoever waits on it. SetAsync
 * interrupts a running change, then either sets the look at once or starts the variant's
 * animation, whose end Finish passes on to the task. A look that was cut short or set while the
 * view was inactive is marked stale, and OnEnable or the next SetAsync puts it right.
 */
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

Task<> ADualStateView::SetAsync(bool value, bool instant) {
  // A stale look has to be set again even when the state is the same.
  if (!IsStateChanged(value) && !_isLookStale) return Task<>::From();
  _hasPreviousState = true;
  _isTurnedOn = value;
  const auto earlier = Interrupt();
  // An inactive view gets its look at once, without animation, and once more when it is enabled.
  _isLookStale = !IsActiveAndEnabled();
  Task<> end = Task<>::From();
  if (instant || _isLookStale) {
    SetVisualState(value);
  } else {
    // The task is fetched before Finish runs, because Finish empties _change when the animation
    // ends.
    end = _change.emplace().GetTask();
    Finish(StartVisualStateAnimation(value), ++_changes).Forget();
  }
  // Last, since whoever waited may ask for the next change.
  if (earlier) earlier->TrySetResult();
  return end;
}

Task<> ADualStateView::Finish(Task<> animation, int number) {
  co_await Settled(animation);
  // If change 1 gave way to change 2, the end of animation 1 arrives with number 1 while _changes
  // is 2, and must not end the task of change 2.
  if (!_change || number != _changes) co_return;  // it was interrupted
  const auto change = std::exchange(_change, std::nullopt);
  animation.IsFaulted() ? change->TrySetError(animation.Error()) : change->TrySetResult();
}

std::optional<TaskCompletionSource<>> ADualStateView::Interrupt() {
  // Emptied before StopAnimation, so that an animation that ends by being stopped finds no change
  // to finish.
  const auto change = std::exchange(_change, std::nullopt);
  if (!change) return change;
  _isLookStale = true;
  StopAnimation();
  return change;
}

void ADualStateView::StopVisualStateAnimation() {
  if (const auto change = Interrupt()) change->TrySetResult();
}

}  // namespace vantor
