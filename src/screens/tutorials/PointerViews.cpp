/*
 * Shows the tutorial steps in which an arrow points at a target, alone or together with a speaker.
 * Both views hand the row and the completion callback to a TargetPointer, and ask it each frame
 * for the target so that the circle follows. The plain view asks for its arrow right away, with
 * the row's delay; the speaking one waits for the end of the text and answers touches beside the
 * target with a hint.
 */
#include "screens/tutorials/PointerViews.h"

#include "engine/interface/Button.h"
#include "engine/interface/InterfaceTweens.h"
#include "engine/types/Describe.h"
#include "screens/tutorials/TargetFrame.h"
#include "screens/tutorials/TargetPointer.h"
#include "screens/tutorials/TutorialTag.h"

namespace vantor {

using namespace engine;

void PointerView::Describe(TypeBuilder& type) {
  type.Class<PointerView>("Zelkor.Tutorial.PointerView")
      .Base<AnyStepView>()
      .Field("_pointer", &PointerView::_pointer)
      .Option("Required")
      .Field("circle", &PointerView::circle)
      .Option("Required")
      .Field("noMask", &PointerView::noMask)
      .Option("Required")
      .Field("stepContent", &PointerView::stepContent)
      .Option("Required");
}

void PointerView::InternalShowView() {
  Owner().SetActive(true);
  // The content stays hidden until the first OnFrame, which shows it and moves the circle in one
  // go. Otherwise the circle could be seen where the last step left it.
  stepContent->SetActive(false);
  const std::string shape = Row().MaskShape();
  // At most one of the two masks is on; a shape that is neither value leaves both off.
  circle->Owner().SetActive(shape == PointerStepData::CIRCLE_SHAPE);
  noMask->Owner().SetActive(shape == PointerStepData::NO_MASK);
  _pointer->Aim(Row().tag, Row(), onStepCompleted);
  _pointer->ShowArrow(Row().sequenceDelay);
}

void PointerView::OnFrame() {
  stepContent->SetActive(true);
  // Without a target the circle keeps its last place.
  if (const auto target = Target()) MoveTo(*circle, FindPlace(*target).middle);
}

Ref<SceneObject> PointerView::Target() const { return _pointer->TargetObject(); }
void PointerView::HideView() { Owner().SetActive(false); }

// --- with somebody who speaks ---

void DialogWithPointerStepView::Describe(TypeBuilder& type) {
  type.Class<DialogWithPointerStepView>("Zelkor.Tutorial.DialogWithPointerStepView")
      .Base<ADialogCharacterView>()
      .Field("_pointer", &DialogWithPointerStepView::_pointer)
      .Option("Required")
      .Field("circle", &DialogWithPointerStepView::circle)
      .Option("Required")
      .Field("_darkeningImage", &DialogWithPointerStepView::_darkeningImage)
      .Option("Required")
      .Field("_blockersButtons", &DialogWithPointerStepView::_blockersButtons);
}

void DialogWithPointerStepView::OnWake() {
  // Read before the first show sets the alpha to 0; this is the value that the hint fades to
  // later.
  _darkeningAlpha = _darkeningImage->Alpha();
  for (const auto& button : _blockersButtons) button->onClick.Add(this, &DialogWithPointerStepView::OnMissClicked);
}

void DialogWithPointerStepView::InternalShowView() {
  // A fade left from an earlier miss would go on raising the alpha after it is set to 0.
  KillTweens(*_darkeningImage);
  _darkeningImage->SetAlpha(0);
  circle->Owner().SetActive(false);
  const auto& row = static_cast<const DialogWithPointerStepData&>(*viewData);
  // Aimed before the base shows the text, because TextEnded needs an aimed pointer even if the
  // text ends at once. The cast is unchecked: the step's data must be a DialogWithPointerStepData.
  _pointer->Aim(row.tag, row, onStepCompleted);
  ADialogCharacterView::InternalShowView();
}

void DialogWithPointerStepView::TextEnded() { _pointer->ShowArrow(); }

void DialogWithPointerStepView::OnFrame() {
  ADialogCharacterView::OnFrame();
  if (const auto target = Target()) MoveTo(*circle, FindPlace(*target).middle);
}

Ref<SceneObject> DialogWithPointerStepView::Target() const { return _pointer->TargetObject(); }

void DialogWithPointerStepView::OnMissClicked() {
  // A touch that completes the text is used up by that. With the text complete but no target
  // found, there is nothing to hint at.
  if (CompleteText() || !_pointer->Target()) return;
  // A target outside the interface gets the circle; one in the interface gets the darkening
  // instead.
  if (!_pointer->Target()->IsUIElement()) return circle->Owner().SetActive(true);
  KillTweens(*_darkeningImage);
  // Unscaled, so the hint also fades in while game time stands still.
  TweenAlpha(*_darkeningImage, _darkeningAlpha, 0.3f).SetUnscaled();
}

void DialogWithPointerStepView::HideView() {
  // The pointer lets go of the target before the base hides the dialog.
  _pointer->Release();
  ADialogCharacterView::HideView();
}

}  // namespace vantor
