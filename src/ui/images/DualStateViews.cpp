/*
 * Shows an on or off state in several ways: by switching objects and components, with clips, an
 * animator, tweens or feedbacks, or through a group of other views. SetVisualState jumps to the
 * look of a state, StartVisualStateAnimation returns a task for the change over time, and
 * StopAnimation ends such a change. Views that need a player or targets get them in OnWake before
 * they call the base's. The group hands its calls on to its members.
 */
#include "ui/images/DualStateViews.h"

#include <algorithm>

#include "core/motion/AnimationHelper.h"
#include "core/motion/FeelHelper.h"
#include "engine/types/Describe.h"
#include "ui/components/ZelTweenHelper.h"

namespace vantor {

using namespace engine;

// --- objects and components ---

void DualStateViewSimple::Describe(TypeBuilder& type) {
  type.Class<DualStateViewSimple>("Game.Core.Components.DualStateViewSimple")
      .Base<ADualStateView>()
      .Field("_turnedOffObjects", &DualStateViewSimple::_turnedOffObjects)
      .Field("_turnedOnObjects", &DualStateViewSimple::_turnedOnObjects)
      .Field("_turnedOffComponents", &DualStateViewSimple::_turnedOffComponents)
      .Field("_turnedOnComponents", &DualStateViewSimple::_turnedOnComponents);
}

void DualStateViewSimple::SetVisualState(bool value) {
  const auto activate = [](const auto& objects, bool active) {
    for (const Ref<SceneObject>& object : objects) {
      if (object) object->SetActive(active);
    }
  };
  const auto enable = [](const auto& components, bool enabled) {
    for (const Ref<Component>& component : components) {
      if (component) component->SetEnabled(enabled);
    }
  };
  activate(_turnedOffObjects, !value);
  // Comes second, so an object that is in both lists follows value.
  activate(_turnedOnObjects, value);
  enable(_turnedOffComponents, !value);
  enable(_turnedOnComponents, value);
}

Task<> DualStateViewSimple::StartVisualStateAnimation(bool value) {
  SetVisualState(value);
  return Task<>::From();
}

// --- clips ---

void DualStateViewAnimation::Describe(TypeBuilder& type) {
  type.Class<DualStateViewAnimation>("Game.Core.Components.DualStateViewAnimation")
      .Base<ADualStateView>()
      .Field("_useBidirectional", &DualStateViewAnimation::_useBidirectional)
      .Field("_turnOnOff", &DualStateViewAnimation::_turnOnOff)
      .Field("_turnOn", &DualStateViewAnimation::_turnOn)
      .Field("_turnOff", &DualStateViewAnimation::_turnOff)
      .Field("_animation", &DualStateViewAnimation::_animation);
}

// With one clip for both directions the state is told by where it starts and which way it runs,
// not by the clip.
const Ptr<AnimationClip>& DualStateViewAnimation::ClipFor(bool value) const {
  if (_useBidirectional) return _turnOnOff;
  return value ? _turnOn : _turnOff;
}

void DualStateViewAnimation::OnWake() {
  if (!_animation) _animation = Get<ClipPlayer>();
  _animation->playAutomatically = false;
  _animation->Stop();
  for (const Ptr<AnimationClip>& clip : {_turnOnOff, _turnOn, _turnOff}) {
    if (clip) _animation->AddClip(clip);
  }
  ADualStateView::OnWake();
}

void DualStateViewAnimation::SetVisualState(bool value) {
  if (!_animation) return;  // it shows the state when it wakes
  // A state looks like the end of its change: a start of 0 gives the time 1 - 0 = 1, and a start
  // of 1 gives 0.
  SetNormalizedTime(SetClip(_animation, ClipFor(value)), 1 - StartOf(value));
}

Task<> DualStateViewAnimation::StartVisualStateAnimation(bool value) {
  const float start = StartOf(value);
  // A change that starts at the end of the clip, at 1, runs backwards at speed -1; one from 0 runs
  // forwards.
  SetSpeed(SetNormalizedTime(SetClip(_animation, ClipFor(value)), start), start > 0 ? -1 : 1);
  return _animation->PlayAsync();
}

void DualStateViewAnimation::StopAnimation() {
  if (_animation) _animation->Stop();
}

// --- animators ---

void DualStateViewAnimator::Describe(TypeBuilder& type) {
  type.Class<DualStateViewAnimator>("Game.Core.Components.DualStateViewAnimator")
      .Base<ADualStateView>()
      .Field("_isTurnedOnBoolKey", &DualStateViewAnimator::_isTurnedOnBoolKey)
      .Field("_forceTurnTriggerKey", &DualStateViewAnimator::_forceTurnTriggerKey)
      .Field("_turnedOnStateName", &DualStateViewAnimator::_turnedOnStateName)
      .Field("_turnedOffStateName", &DualStateViewAnimator::_turnedOffStateName)
      .Field("_animator", &DualStateViewAnimator::_animator);
}

void DualStateViewAnimator::OnWake() {
  if (!_animator) _animator = Get<Animator>();
  ADualStateView::OnWake();
}

void DualStateViewAnimator::SetVisualState(bool value) {
  if (!_animator) return;  // it shows the state when it wakes
  _animator->SetBool(_isTurnedOnBoolKey, value);
  _animator->SetTrigger(_forceTurnTriggerKey);
}

Task<> DualStateViewAnimator::StartVisualStateAnimation(bool value) {
  _animator->SetBool(_isTurnedOnBoolKey, value);
  // Withdraws a trigger that an earlier SetVisualState set and the animator hasn't used yet, so
  // that it can't force this animated change.
  _animator->ResetTrigger(_forceTurnTriggerKey);
  return StartRoutine(&DualStateViewAnimator::WaitForState,
                      AnimatorId(value ? _turnedOnStateName : _turnedOffStateName));
}

Task<> DualStateViewAnimator::WaitForState(AnimatorId state) {
  // Done when one layer has settled in the state, with no transition left on it. The animator is
  // tested on each pass, so its destruction ends the wait instead of leaving the caller waiting.
  co_await Until([this, state] {
    for (int layer = 0; _animator && layer < _animator->LayerCount(); ++layer) {
      if (!_animator->IsInTransition(layer) && _animator->State(layer).Id() == state) return true;
    }
    return !_animator;
  });
}

// --- tweens ---

void DualStateViewZelTween::Describe(TypeBuilder& type) {
  type.Class<DualStateViewZelTween>("Game.Core.Components.DualStateViewZelTween")
      .Base<ADualStateView>()
      .Field("_turnOn", &DualStateViewZelTween::_turnOn)
      .Field("_turnOff", &DualStateViewZelTween::_turnOff);
}

void DualStateViewZelTween::OnWake() {
  // Comes before the base's OnWake, since showing a state plays these steps on their targets.
  _turnOn.FillTargets(&Owner());
  _turnOff.FillTargets(&Owner());
  ADualStateView::OnWake();
}

void DualStateViewZelTween::SetVisualState(bool value) {
  const ZelTweenSequence& sequence = value ? _turnOn : _turnOff;
  // Works on a clone, so that nothing done to a step here changes the sequence that the animated
  // change uses.
  for (ZelTweenData& step : Clone(sequence.tweenDatas)) {
    MadeInstant(step);
    ZelTweenRunner runner;
    runner.Play(step);
    runner.RunningTween().Complete();
  }
  // The steps ran outside the sequence, so its callback has to be raised by hand; listeners hear
  // of instant changes too.
  sequence.OnFinishedCallback.Raise();
}

void DualStateViewZelTween::StopAnimation() {
  _turnOn.Stop();
  _turnOff.Stop();
}

// --- feedbacks ---

void DualStateViewMMFPlayer::Describe(TypeBuilder& type) {
  type.Class<DualStateViewMMFPlayer>("Game.Core.Components.DualStateViewMMFPlayer")
      .Base<ADualStateView>()
      .Field("_useBidirectional", &DualStateViewMMFPlayer::_useBidirectional)
      .Field("_turnOnOff", &DualStateViewMMFPlayer::_turnOnOff)
      .Field("_turnOn", &DualStateViewMMFPlayer::_turnOn)
      .Field("_turnOff", &DualStateViewMMFPlayer::_turnOff);
}

// Where the play in the other direction begins.
void DualStateViewMMFPlayer::SetVisualState(bool value) {
  // The separate _turnOff takes no part: off is where _turnOn begins and on is where it ends. For
  // a value of true the direction is BottomToTop, whose start is that end.
  const auto& player = _useBidirectional ? _turnOnOff : _turnOn;
  if (player) SetInitialState(player, value ? FeedbackDirection::BottomToTop : FeedbackDirection::TopToBottom);
}

Task<> DualStateViewMMFPlayer::StartVisualStateAnimation(bool value) {
  _currentPlayer = _useBidirectional ? _turnOnOff : value ? _turnOn : _turnOff;
  if (!_currentPlayer) return Task<>::From();
  // Only the shared player runs in reverse, to turn off; a separate _turnOff runs from its own
  // top.
  _currentPlayer->SetDirection(_useBidirectional && !value ? FeedbackDirection::BottomToTop
                                                           : FeedbackDirection::TopToBottom);
  return _currentPlayer->PlayAsync(Transform().Position());
}

void DualStateViewMMFPlayer::StopAnimation() {
  if (const auto player = std::exchange(_currentPlayer, nullptr)) player->Stop();
}

// --- several ---

void DualStateViewCombined::Describe(TypeBuilder& type) {
  type.Class<DualStateViewCombined>("Game.Core.Components.DualStateViewCombined")
      .Base<ADualStateView>()
      .Field("_views", &DualStateViewCombined::_views);
}

void DualStateViewCombined::AddView(const Ref<ADualStateView>& view) {
  // A null or a view already present is ignored, so no view gets a change twice.
  if (!view || std::ranges::find(_views, view) != _views.end()) return;
  _views.push_back(view);
  // Brings a late view in line with the group at once, without animation.
  view->SetInstant(IsTurnedOn());
}

void DualStateViewCombined::RemoveView(const Ref<ADualStateView>& view) {
  // Only a view that was in the list is stopped; a stranger's animation goes on.
  if (view && std::erase(_views, view) > 0) view->StopVisualStateAnimation();
}

void DualStateViewCombined::ClearViews() {
  // Has to come before the clear, since it walks the list to find what to stop.
  StopAnimation();
  _views.clear();
}

void DualStateViewCombined::SetVisualState(bool value) {
  for (const auto& view : _views) {
    if (view) view->SetInstant(value);
  }
}

Task<> DualStateViewCombined::StartVisualStateAnimation(bool value) {
  std::vector<TaskBase> changes;
  for (const auto& view : _views) {
    // The tasks are gathered first and awaited together, so the group's change lasts until the
    // slowest view is done.
    if (view) changes.push_back(view->SetAsync(value));
  }
  return WhenAll(std::move(changes));
}

void DualStateViewCombined::StopAnimation() {
  for (const auto& view : _views) {
    if (view) view->StopVisualStateAnimation();
  }
}

// --- presses ---

void PressReleaseDualStateFeedback::Describe(TypeBuilder& type) {
  type.Class<PressReleaseDualStateFeedback>("Game.Core.Components.PressReleaseDualStateFeedback")
      .Base<Component>()
      .Field("_dualStateView", &PressReleaseDualStateFeedback::_dualStateView)
      .Option("Required")
      .Field("_instant", &PressReleaseDualStateFeedback::_instant);
}

}  // namespace vantor
