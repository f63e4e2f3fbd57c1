/*
 * Declares the views of three tutorial steps: a clip over the whole screen, a group of slides, and
 * a wait. Each is shown by InternalShowView and put away by HideView, and tells of its end through
 * onStepCompleted. The first two keep a hold on the time scale in an optional, filled on showing
 * and emptied in OnDisable, so time runs again however the object comes to be switched off.
 */
#pragma once

#include <optional>

#include "engine/base/TimeScaleHold.h"
#include "screens/tutorials/AStepView.h"

namespace engine {
class AnimationClip;
class ClipPlayer;
class Image;
class Label;
}  // namespace engine

namespace vantor {

class ButtonView;

// An animation over the whole screen, while time stands still. A touch after its end goes on.
class FullScreenPopupStepView : public AStepView<TutorialData> {
 public:
  static void Describe(engine::TypeBuilder& type);
  void InternalShowView() override;
  void HideView() override;
  void OnFrame() override;
  void OnDisable() override { _timeStop.reset(); }

 private:
  engine::Ref<engine::ClipPlayer> _animation;
  engine::Ptr<engine::AnimationClip> _clip;
  std::optional<engine::TimeScaleHold> _timeStop;
  bool canBeSkipped = false;
};

// Slides to page through, while time stands still.
class SlidesPopupStepView : public AStepView<SlidesGroupStepData> {
 public:
  static void Describe(engine::TypeBuilder& type);
  void InternalShowView() override;
  void HideView() override;
  void OnStart() override;
  void OnDisable() override { _timeStop.reset(); }

 private:
  void SetNextPopup();
  void SetPreviousPopup();
  // Looks up the callback at the click, so the button can stay connected while the callback
  // changes from step to step.
  void OnStepCompleted() { onStepCompleted(); }
  void UpdateView();
  void ShowPicture(const engine::Ref<engine::Image>& image, const std::string& address);
  engine::Task<> Leave();
  void Play(const engine::Ptr<engine::AnimationClip>& clip);

  engine::Ref<engine::Label> _title, _subtitle, _description, _popupCount;
  engine::Ref<engine::Image> _image, _icon;
  engine::Ref<ButtonView> _nextButton, _previousButton, _closeButton;
  engine::Ref<engine::ClipPlayer> _animation;
  engine::Ptr<engine::AnimationClip> _showAnimation, _hideAnimation;

  // The slides of the present group in the order of its slidesId; not empty once a show has
  // succeeded.
  std::vector<SlidesPopupStepData> _configData;
  // Below the size of _configData while slides are shown; both paging methods keep it there.
  size_t currentIndex = 0;
  // Kept so that a new show can stop it before it switches the object off.
  engine::Task<> _leaving;
  std::optional<engine::TimeScaleHold> _timeStop;
};

// Keeps touches away for some seconds.
class WaitForSecondsStepView : public AStepView<WaitForSecondsStepData> {
 public:
  static void Describe(engine::TypeBuilder& type);
  void InternalShowView() override;
  void HideView() override;

 private:
  engine::Task<> ShowStep();
  // The running wait, kept so that showing the view again can stop it.
  engine::Task<> _step;
};

}  // namespace vantor
