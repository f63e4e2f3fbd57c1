/*
 * Describes the rows and steps of tutorials to the type system, so that they can be read from the
 * settings document. The field names are the keys used there, so renaming one means changing the
 * documents as well. Bases carry the shared fields: id and tag from TutorialData, speech from the
 * dialog types, and the arrow's placement from PointerPlacement. TutorialStepData stands apart
 * from these: it gives the order of a tutorial and points to a row by type and id.
 */
#include "screens/tutorials/TutorialData.h"

#include "engine/types/Describe.h"

namespace vantor {

using engine::TypeBuilder;

void TutorialData::Describe(TypeBuilder& type) {
  type.Class<TutorialData>("Zelkor.Tutorial.TutorialData")
      .Field("id", &TutorialData::id)
      .Field("tag", &TutorialData::tag);
}

// Adds no field of its own; it is the common base of the rows that say something.
void TutorialDialogData::Describe(TypeBuilder& type) {
  type.Class<TutorialDialogData>("Zelkor.Tutorial.TutorialDialogData").Base<TutorialData>();
}

void TutorialCharacterDialogData::Describe(TypeBuilder& type) {
  type.Class<TutorialCharacterDialogData>("Zelkor.Tutorial.TutorialCharacterDialogData")
      .Base<TutorialDialogData>()
      .Field("speaker", &TutorialCharacterDialogData::speaker)
      .Field("dialogYPosition", &TutorialCharacterDialogData::dialogYPosition)
      .Field("text", &TutorialCharacterDialogData::text);
}

// Its text is in dialog, while rows with a speaker have theirs in text, so the two kinds can't be
// swapped in a document.
void DialogStepData::Describe(TypeBuilder& type) {
  type.Class<DialogStepData>("Zelkor.Tutorial.DialogStepData")
      .Base<TutorialDialogData>()
      .Field("dialog", &DialogStepData::dialog);
}

// Offset and angle are its own fields here, not those of PointerPlacement, so distance, size and
// waitForAvailability aren't among its keys.
void DialogWithHighlightStepData::Describe(TypeBuilder& type) {
  type.Class<DialogWithHighlightStepData>("Zelkor.Tutorial.DialogWithHighlightStepData")
      .Base<TutorialCharacterDialogData>()
      .Field("offsetX", &DialogWithHighlightStepData::offsetX)
      .Field("offsetY", &DialogWithHighlightStepData::offsetY)
      .Field("angle", &DialogWithHighlightStepData::angle);
}

// A part of other rows rather than a row, hence no id. TargetPointer multiplies distance and the
// offsets by the canvas scale, so they are in canvas units; size is the gap in the blocker for
// targets in the world.
void PointerPlacement::Describe(TypeBuilder& type) {
  type.Class<PointerPlacement>()
      .Field("distance", &PointerPlacement::distance)
      .Field("angle", &PointerPlacement::angle)
      .Field("offsetX", &PointerPlacement::offsetX)
      .Field("offsetY", &PointerPlacement::offsetY)
      .Field("size", &PointerPlacement::size)
      .Field("waitForAvailability", &PointerPlacement::waitForAvailability);
}

// Two bases side by side: one brings the speaker and text, the other the placement of the arrow.
void DialogWithPointerStepData::Describe(TypeBuilder& type) {
  type.Class<DialogWithPointerStepData>("Zelkor.Tutorial.DialogWithPointerStepData")
      .Base<TutorialCharacterDialogData>()
      .Base<PointerPlacement>();
}

// Serves two lists, pointerSteps and waitUntilPointerSteps, so a new field here becomes a key in
// both.
void PointerStepData::Describe(TypeBuilder& type) {
  type.Class<PointerStepData>("Zelkor.Tutorial.PointerStepData")
      .Base<TutorialData>()
      .Base<PointerPlacement>()
      .Field("maskShape", &PointerStepData::maskShape)
      .Field("sequenceDelay", &PointerStepData::sequenceDelay)
      .Field("stopTime", &PointerStepData::stopTime);
}

void SlidesGroupStepData::Describe(TypeBuilder& type) {
  // The ids are looked up in popupSteps by the tutorial checks, which report those without a row.
  type.Class<SlidesGroupStepData>("Zelkor.Tutorial.SlidesGroupStepData")
      .Base<TutorialData>()
      .Field("slidesId", &SlidesGroupStepData::slidesId);
}

// Names no base, so it describes its id itself and has no tag.
void SlidesPopupStepData::Describe(TypeBuilder& type) {
  type.Class<SlidesPopupStepData>("Zelkor.Tutorial.SlidesPopupStepData")
      .Field("id", &SlidesPopupStepData::id)
      .Field("imageId", &SlidesPopupStepData::imageId)
      .Field("iconId", &SlidesPopupStepData::iconId)
      .Field("title", &SlidesPopupStepData::title)
      .Field("subtitle", &SlidesPopupStepData::subtitle)
      .Field("description", &SlidesPopupStepData::description);
}

void WaitForSecondsStepData::Describe(TypeBuilder& type) {
  type.Class<WaitForSecondsStepData>("Zelkor.Tutorial.WaitForSecondsStepData")
      .Base<TutorialData>()
      .Field("secondsToWait", &WaitForSecondsStepData::secondsToWait);
}

void CameraStepData::Describe(TypeBuilder& type) {
  // The registered name starts with another prefix than the others here.
  type.Class<CameraStepData>("_Game.Core.Tutorial.CameraStepData")
      .Base<TutorialDialogData>()
      .Field("dialog", &CameraStepData::dialog);
}

// stepType chooses the controller and thereby the list, and referencedStepId the row in it:
// "pointer" with 12 leads to the row with id 12 in pointerSteps. TutorialController counts by
// place in its list of steps, not by stepId, and stores its progress after a step with checkpoint
// set.
void TutorialStepData::Describe(TypeBuilder& type) {
  type.Class<TutorialStepData>("Zelkor.Tutorial.TutorialStepData")
      .Field("stepId", &TutorialStepData::stepId)
      .Field("tutorialId", &TutorialStepData::tutorialId)
      .Field("stepType", &TutorialStepData::stepType)
      .Field("referencedStepId", &TutorialStepData::referencedStepId)
      .Field("checkpoint", &TutorialStepData::checkpoint);
}

}  // namespace vantor
