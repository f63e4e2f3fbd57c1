#pragma once

#include <optional>

#include "screens/tutorials/ADialogView.h"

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

// Somebody speaks about something on the screen, which has a frame meanwhile.
class DialogWithHighlightStepView : public DialogWithCharacterStepView {
 public:
  static void Describe(engine::TypeBuilder& type);
  void InternalShowView() override;
  void OnFrame() override;
  engine::Ref<engine::SceneObject> Target() const override;

 protected:
  bool IsLow() const override { return CharacterRow().dialogYPosition < 800; }

 private:
  void KeepClearOf(const TargetPlace& place);
  engine::Ref<engine::RectTransform> _highlightHolder;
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
