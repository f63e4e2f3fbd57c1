#pragma once

#include <optional>

#include "engine/interface/Image.h"
#include "screens/tutorials/ADialogView.h"

namespace engine {
struct PointerEvent;
}

namespace vantor {

struct TargetPlace;

// A text in a box.
class DialogStepView : public ADialogView {
 public:
  static void Describe(engine::TypeBuilder& type);
  void InternalShowView() override;

 private:
  engine::Ref<engine::SceneObject> dialogContainer;
};

// Somebody speaks.
class DialogWithCharacterStepView : public ADialogCharacterView {
 public:
  static void Describe(engine::TypeBuilder& type);
  void InternalShowView() override;

 protected:
  void UpdateDialogView() override;
  void TextEnded() override;
  virtual bool IsLow() const { return CharacterRow().dialogYPosition <= 900; }

 private:
  engine::Ref<engine::SceneObject> _pointerClickHolder;        // a tap goes on
  engine::Ref<engine::SceneObject> _gradientBackgroundBottom;  // behind a box that is low
};

// Takes the taps that go on, wherever they are, except for those at what somebody speaks about.
class TutorialTaps : public engine::Image {
 public:
  static void Describe(engine::TypeBuilder& type);

 protected:
  bool Contains(engine::Vector2 point) const override;

 private:
  engine::Ref<engine::RectTransform> _hole;  // while it is on
};

// Somebody speaks about something on the screen, which has a frame meanwhile. Whoever chooses from it needs to hear no
// more.
class DialogWithHighlightStepView : public DialogWithCharacterStepView {
 public:
  static void Describe(engine::TypeBuilder& type);
  void InternalShowView() override;
  void OnEnable() override;
  void OnDisable() override { _presses.Dispose(); }
  void OnFrame() override;
  engine::Ref<engine::SceneObject> Target() const override;

 protected:
  bool IsLow() const override { return CharacterRow().dialogYPosition < 800; }

 private:
  void KeepClearOf(const TargetPlace& place);
  void OnPressed(engine::PointerEvent& event);

  engine::Ref<engine::RectTransform> _highlightHolder;
  engine::Subscription _presses;
};

// The player turns the camera: a drag ends the step, and turns it. The view lets all touches through, and doesn't wait
// for ever for somebody who likes the view as it is.
class CameraStepView : public DialogStepView {
 public:
  static void Describe(engine::TypeBuilder& type);
  void OnEnable() override;
  void OnFrame() override;
  engine::Ref<engine::SceneObject> Target() const override;

 private:
  void OnDrag() { OnScreenTap(); }
  float _secondsLeft = 0;
  std::optional<float> _dragged;  // pixels of the present press
};

}  // namespace vantor
