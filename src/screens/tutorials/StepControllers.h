/*
 * Ties the types of steps in the settings document to the code that runs them. RowStepController
 * supplies the data half: Initialize copies one named list of the section, and GetStepConfig finds
 * a row by id and hands out a shared copy, or null when no row has that id. The base class
 * supplies the other half, which is how a step comes to its end: by its view, by a press on the
 * target, or by a request that carries its tag. A controller is therefore mostly a choice of row
 * type, list and base.
 */
#pragma once

#include "engine/base/TimeScaleHold.h"
#include "engine/base/Waits.h"
#include "screens/tutorials/StepRows.h"

// The types of steps. What each shows, and when it is done, is told by its view.
namespace vantor {

class DialogStepController : public RowStepController<DialogStepData, "dialogSteps"> {
 public:
  static void Describe(engine::TypeBuilder& type);
  // Has to equal the stepType in the settings letter for letter. Renaming it here alone leaves the
  // steps that use the old text without a controller.
  std::string StepName() const override { return "dialog"; }
};

class DialogWithCharacterStepController
    : public RowStepController<DialogWithCharacterStepData, "characterDialogSteps"> {
 public:
  static void Describe(engine::TypeBuilder& type);
  std::string StepName() const override { return "characterDialog"; }
};

class DialogWithHighlightStepController
    : public RowStepController<DialogWithHighlightStepData, "dialogWithHighlightSteps"> {
 public:
  static void Describe(engine::TypeBuilder& type);
  std::string StepName() const override { return "dialogWithHighlight"; }
};

// A row of plain TutorialData describes no more than an id and a tag.
class FullScreenPopupStepController : public RowStepController<TutorialData, "fullScreenPopupSteps"> {
 public:
  static void Describe(engine::TypeBuilder& type);
  std::string StepName() const override { return "fullScreenPopup"; }
};

// The rows hold ids of slides, not the slides: those are rows of the list popupSteps.
class SlidesPopupStepController : public RowStepController<SlidesGroupStepData, "popupGroupSteps"> {
 public:
  static void Describe(engine::TypeBuilder& type);
  std::string StepName() const override { return "slides"; }
};

class WaitForSecondsStepController : public RowStepController<WaitForSecondsStepData, "waitForSecondsSteps"> {
 public:
  static void Describe(engine::TypeBuilder& type);
  std::string StepName() const override { return "waitForSeconds"; }
};

// The player turns the camera.
class CameraStepController : public RowStepController<CameraStepData, "cameraSteps"> {
 public:
  static void Describe(engine::TypeBuilder& type);
  std::string StepName() const override { return "camera"; }
};

// Switches the toggles of its tag, as soon as there are some.
class DisplayObjectStepController : public RowStepController<TutorialData, "displayObjectSteps"> {
 public:
  static void Describe(engine::TypeBuilder& type);
  std::string StepName() const override { return "displayObject"; }

 protected:
  void Prepare(const TutorialData& row) override;

 private:
  // The task may outlast the call that starts it, so it takes a Ref to the controller and a tag of
  // its own by value.
  static engine::Task<> TryFindTagTask(engine::Ref<DisplayObjectStepController> self, std::string tag, int step);
  int _step = 0;  // counts them, so that a late answer is known
};

// Is done when the player presses the target.
class APointerStepController : public AViewStepController {
 public:
  static void Describe(engine::TypeBuilder& type);
  void StartStep(int stepId, Completed onStepCompleted) override;
  void FinishStep() override;
  void Cleanup() override;
  void StepCompleted() override;

 protected:
  void Prepare(const TutorialData& row) override;

 private:
  void OnClickTaggedItemEvent(const std::string& tagId);

  // Kept in another form than the tag in the settings, so whatever is compared with it has to be
  // in lower case too.
  std::string _currentTag;  // in lower case
  bool _isRunning = false;
  engine::Subscription _presses;
};

// The third argument replaces the base: the row still comes from the list, but the step ends with
// a press on the target.
class DialogWithPointerStepController
    : public RowStepController<DialogWithPointerStepData, "dialogWithPointerSteps", APointerStepController> {
 public:
  static void Describe(engine::TypeBuilder& type);
  std::string StepName() const override { return "dialogWithPointer"; }
};

// May stop time until the target is pressed.
class PointerStepController : public RowStepController<PointerStepData, "pointerSteps", APointerStepController> {
 public:
  static void Describe(engine::TypeBuilder& type);
  std::string StepName() const override { return "pointer"; }
  void StepCompleted() override;
  void FinishStep() override;
  void Cleanup() override;

 protected:
  // The row arrives as its base type, though GetStepConfig of this class makes it a whole
  // PointerStepData.
  void Prepare(const TutorialData& row) override;

 private:
  void ResetStopTime();
  static engine::Task<> ToggleTimeStopWithDelay(engine::Ref<PointerStepController> self, float delay, int step);

  // An optional, since a step may run without stopping the time.
  std::optional<engine::TimeScaleHold> _timeStop;
  int _step = 0;  // counts them, so that a late stop is known
};

// Is done when somebody calls TutorialService::TryFinishTaggedStep with its tag, letter case included.
class AStepControllerWithTag : public AViewStepController {
 public:
  static void Describe(engine::TypeBuilder& type);
  void FinishStep() override;
  void Cleanup() override;

 protected:
  void Prepare(const TutorialData& row) override;

 private:
  // The handler returns nothing, so its answer goes back through the reference.
  void CanStepFinish(const std::string& tag, bool& answer);

  // Unlike _currentTag of the pointer steps, this one isn't described as lower case: requests have
  // to match its letter case.
  std::string CurrentTag;
  engine::Subscription _requests;
};

// Shares its row type with PointerStepController but not its base, so stopping the time is no part
// of this class.
class WaitUntilPointerStep
    : public RowStepController<PointerStepData, "waitUntilPointerSteps", AStepControllerWithTag> {
 public:
  static void Describe(engine::TypeBuilder& type);
  std::string StepName() const override { return "waitUntilPointer"; }
};

class WaitUntilStepController : public RowStepController<TutorialData, "waitUntilSteps", AStepControllerWithTag> {
 public:
  static void Describe(engine::TypeBuilder& type);
  std::string StepName() const override { return "waitUntil"; }
};

}  // namespace vantor
