#pragma once

#include "screens/tutorials/AStepView.h"

namespace engine {
class Animator;
class FeedbackPlayer;
class Image;
class Label;
class PointerTrigger;
}  // namespace engine

namespace vantor {

// A text that comes letter by letter. A tap brings the rest of it, and the next one ends the step.
class ADialogView : public AStepView<TutorialDialogData> {
 public:
  static void Describe(engine::TypeBuilder& type);
  void InternalShowView() override;
  void HideView() override;
  void OnWake() override;

 protected:
  virtual void UpdateDialogView();
  virtual void TextGrew() {}  // some letters have come
  virtual void TextEnded();   // all of it is there

  // Ends the text when it is still coming, and answers whether it was.
  bool CompleteText();
  void OnScreenTap();

  engine::Ref<engine::Label> dialogText;
  engine::Ref<engine::Animator> anim;
  engine::Ref<engine::PointerTrigger> eventTrigger;  // what takes the taps
  float lettersDelay = 0.02f;
  engine::Ref<engine::SceneObject> arrow;  // the player can go on

 private:
  engine::Task<> ShowTextAnimated();

  bool ShowingDialog = false, IsTextAnimationInProgress = false;
  engine::Task<> _textRoutine;
};

// With somebody who says it.
class ADialogCharacterView : public ADialogView {
 public:
  static void Describe(engine::TypeBuilder& type);
  void OnFrame() override;

 protected:
  void UpdateDialogView() override;
  void TextGrew() override;

  const TutorialCharacterDialogData& CharacterRow() const {
    return static_cast<const TutorialCharacterDialogData&>(*viewData);
  }

  // Of the box's middle, from the lower edge of the screen. On a high one, who speaks in the upper half stays as far
  // from the upper edge.
  float WantedHeight() const;

  engine::Ref<engine::RectTransform> dialogHolder;

 private:
  engine::Ref<engine::Label> speakerNameText;
  engine::Ref<engine::Image> speakerIcon;
  engine::Ref<engine::SceneObject> _voices;  // an object with the sound of a letter for each speaker, by his id
  engine::Ref<engine::FeedbackPlayer> _voice;
};

}  // namespace vantor
