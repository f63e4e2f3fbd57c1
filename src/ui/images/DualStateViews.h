#pragma once

#include "engine/interface/PointerEvents.h"
#include "engine/motion/AnimationClip.h"
#include "engine/motion/Animator.h"
#include "engine/motion/ClipPlayer.h"
#include "engine/motion/FeedbackPlayer.h"
#include "ui/components/ZelTweenSequence.h"
#include "ui/images/ADualStateView.h"

// How the two looks of a view are made.
namespace vantor {

// Switches objects and components.
class DualStateViewSimple : public ADualStateView {
 public:
  static void Describe(engine::TypeBuilder& type);

 protected:
  void SetVisualState(bool value) override;
  engine::Task<> StartVisualStateAnimation(bool value) override;

 private:
  std::vector<engine::Ref<engine::SceneObject>> _turnedOffObjects, _turnedOnObjects;
  std::vector<engine::Ref<engine::Component>> _turnedOffComponents, _turnedOnComponents;
};

// Plays clips: one in both directions, or one for each.
class DualStateViewAnimation : public ADualStateView {
 public:
  static void Describe(engine::TypeBuilder& type);
  void OnWake() override;

 protected:
  void SetVisualState(bool value) override;
  engine::Task<> StartVisualStateAnimation(bool value) override;
  void StopAnimation() override;

 private:
  const engine::Ptr<engine::AnimationClip>& ClipFor(bool value) const;
  // Where the change begins in its clip, from 0 to 1.
  float StartOf(bool value) const { return _useBidirectional && !value ? 1 : 0; }

  bool _useBidirectional = true;
  engine::Ptr<engine::AnimationClip> _turnOnOff, _turnOn, _turnOff;
  engine::Ref<engine::ClipPlayer> _animation;
};

// Sets a truth value of an animator, and waits for the state that it leads to. A trigger has it jump there.
class DualStateViewAnimator : public ADualStateView {
 public:
  static void Describe(engine::TypeBuilder& type);
  void OnWake() override;

 protected:
  void SetVisualState(bool value) override;
  engine::Task<> StartVisualStateAnimation(bool value) override;
  void StopAnimation() override { StopAllRoutines(); }

 private:
  engine::Task<> WaitForState(engine::AnimatorId state);

  std::string _isTurnedOnBoolKey, _forceTurnTriggerKey, _turnedOnStateName, _turnedOffStateName;
  engine::Ref<engine::Animator> _animator;
};

// Plays tween sequences.
class DualStateViewZelTween : public ADualStateView {
 public:
  static void Describe(engine::TypeBuilder& type);
  void OnWake() override;

 protected:
  void SetVisualState(bool value) override;
  engine::Task<> StartVisualStateAnimation(bool value) override { return (value ? _turnOn : _turnOff).Play(); }
  void StopAnimation() override;

 private:
  ZelTweenSequence _turnOn, _turnOff;
};

// Plays feedbacks: one player in both directions, or one for each.
class DualStateViewMMFPlayer : public ADualStateView {
 public:
  static void Describe(engine::TypeBuilder& type);

 protected:
  void SetVisualState(bool value) override;
  engine::Task<> StartVisualStateAnimation(bool value) override;
  void StopAnimation() override;

 private:
  bool _useBidirectional = true;
  engine::Ref<engine::FeedbackPlayer> _turnOnOff, _turnOn, _turnOff, _currentPlayer;
};

// Turns others on and off together.
class DualStateViewCombined : public ADualStateView {
 public:
  static void Describe(engine::TypeBuilder& type);

  // It takes over the present state.
  void AddView(const engine::Ref<ADualStateView>& view);
  void AddViews(const std::vector<engine::Ref<ADualStateView>>& views) {
    for (const auto& view : views) AddView(view);
  }
  void RemoveView(const engine::Ref<ADualStateView>& view);
  void ClearViews();

 protected:
  void SetVisualState(bool value) override;
  engine::Task<> StartVisualStateAnimation(bool value) override;
  void StopAnimation() override;

 private:
  std::vector<engine::Ref<ADualStateView>> _views;
};

// Turns a view on while its object is pressed.
class PressReleaseDualStateFeedback : public engine::Component,
                                      public engine::IPointerDownHandler,
                                      public engine::IPointerUpHandler {
 public:
  static void Describe(engine::TypeBuilder& type);
  void OnPointerDown(engine::PointerEvent&) override { Show(true); }
  void OnPointerUp(engine::PointerEvent&) override { Show(false); }
  void OnDisable() override {  // it won't hear of the release
    if (_isPressed && _dualStateView) Show(false);
  }

 private:
  void Show(bool isPressed) {
    _isPressed = isPressed;
    _dualStateView->Set(isPressed, _instant);
  }

  engine::Ref<ADualStateView> _dualStateView;
  bool _instant = false;
  bool _isPressed = false;
};

}  // namespace vantor
