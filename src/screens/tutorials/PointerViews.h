#pragma once

#include "screens/tutorials/ADialogView.h"

namespace engine {
class Button;
}

namespace vantor {

class TargetPointer;

// An arrow at a target, in a mask that leaves it free.
class PointerView : public AStepView<PointerStepData> {
 public:
  static void Describe(engine::TypeBuilder& type);
  void InternalShowView() override;
  void HideView() override;
  void OnFrame() override;
  engine::Ref<engine::SceneObject> Target() const override;

 private:
  engine::Ref<TargetPointer> _pointer;
  engine::Ref<engine::RectTransform> circle, noMask;
  engine::Ref<engine::SceneObject> stepContent;  // from when the target is looked for
};

// Somebody speaks, and an arrow comes when he has ended. A touch beside the target shows where it is.
class DialogWithPointerStepView : public ADialogCharacterView {
 public:
  static void Describe(engine::TypeBuilder& type);
  void InternalShowView() override;
  void HideView() override;
  void OnWake() override;
  void OnFrame() override;
  engine::Ref<engine::SceneObject> Target() const override;

 protected:
  void TextEnded() override;

 private:
  void OnMissClicked();

  engine::Ref<TargetPointer> _pointer;
  engine::Ref<engine::RectTransform> circle;
  engine::Ref<engine::Image> _darkeningImage;
  std::vector<engine::Ref<engine::Button>> _blockersButtons;
  float _darkeningAlpha = 0;
};

}  // namespace vantor
