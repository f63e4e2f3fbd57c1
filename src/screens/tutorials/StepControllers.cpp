/*
 * Controls the tutorial steps, from those that just show a view to those that wait for an object,
 * a press or a request. Prepare takes what a step needs from its row, StepCompleted reports the
 * end, and FinishStep and Cleanup let go of what was taken. Controllers are used again for later
 * steps, so leftovers of an old step must not touch a new one: delayed work carries a step number,
 * pointer steps keep a running flag and a tag, and steps with requests drop their subscription.
 */
#include "screens/tutorials/StepControllers.h"

#include "core/values/StringExtensions.h"
#include "screens/tutorials/PointerStepSharedDataSO.h"
#include "screens/tutorials/TutorialService.h"
#include "screens/tutorials/TutorialToggle.h"

namespace vantor {

using namespace engine;

void DialogStepController::Describe(TypeBuilder& type) {
  type.Class<DialogStepController>("Zelkor.Tutorial.DialogStepController").Base<AViewStepController>();
}
void DialogWithCharacterStepController::Describe(TypeBuilder& type) {
  type.Class<DialogWithCharacterStepController>("Zelkor.Tutorial.DialogWithCharacterStepController")
      .Base<AViewStepController>();
}
void DialogWithHighlightStepController::Describe(TypeBuilder& type) {
  type.Class<DialogWithHighlightStepController>("Zelkor.Tutorial.DialogWithHighlightStepController")
      .Base<AViewStepController>();
}
void FullScreenPopupStepController::Describe(TypeBuilder& type) {
  type.Class<FullScreenPopupStepController>("Zelkor.Tutorial.FullScreenPopupStepController")
      .Base<AViewStepController>();
}
void SlidesPopupStepController::Describe(TypeBuilder& type) {
  type.Class<SlidesPopupStepController>("Zelkor.Tutorial.SlidesPopupStepController").Base<AViewStepController>();
}
void WaitForSecondsStepController::Describe(TypeBuilder& type) {
  type.Class<WaitForSecondsStepController>("Zelkor.Tutorial.WaitForSecondsStepController").Base<AViewStepController>();
}
void CameraStepController::Describe(TypeBuilder& type) {
  type.Class<CameraStepController>("Zelkor.Tutorial.CameraStepController").Base<AViewStepController>();
}

// --- switching objects ---

void DisplayObjectStepController::Describe(TypeBuilder& type) {
  type.Class<DisplayObjectStepController>("Tutorial.Controllers.DisplayObjectStepController")
      .Base<AViewStepController>();
}

void DisplayObjectStepController::Prepare(const TutorialData& row) {
  // The new number marks this search as the current one; earlier searches keep their old number.
  // Nobody awaits the task, so it carries its own copy of the tag.
  TryFindTagTask(Ref(this), row.tag, ++_step).Forget();
}

// They are switched all the same when the step has ended by then.
Task<> DisplayObjectStepController::TryFindTagTask(Ref<DisplayObjectStepController> self, std::string tag, int step) {
  // The objects may not be there yet when the step begins, so the search repeats until the tag
  // appears. Without that, at() below would throw.
  co_await UntilEvery([&] { return TutorialSharedData::TutorialTogglesMap().contains(tag); }, 500);
  // A copy, because toggling may add or remove toggles and so change the list during the loop.
  const std::vector<Ref<TutorialToggle>> toggles = TutorialSharedData::TutorialTogglesMap().at(tag);
  for (const auto& toggle : toggles) {
    if (toggle) toggle->Toggle();
  }
  // The controller may be gone or busy with another step by now. If a search began as number 1 and
  // _step is 2, its objects are switched but step 2 isn't completed.
  if (self && self->_step == step) self->StepCompleted();
}

// --- pointing ---

void APointerStepController::Describe(TypeBuilder& type) {
  type.Class<APointerStepController>("Zelkor.Tutorial.APointerStepController").Base<AViewStepController>();
}

void APointerStepController::StartStep(int stepId, Completed onStepCompleted) {
  // Set before the base starts the step, since the step may complete within that call, and
  // StepCompleted ignores a step that isn't running.
  _isRunning = true;
  AViewStepController::StartStep(stepId, std::move(onStepCompleted));
}

// Before the view is shown: when that fails, the next step begins at once, with a tag of its own.
void APointerStepController::Prepare(const TutorialData& row) {
  _currentTag = LowerCased(row.tag);
  // One subscription serves all later steps. Between steps the empty tag keeps presses from
  // counting.
  if (_presses) return;
  _presses =
      PointerStepSharedDataSO::Instance().OnTagPressed.Subscribe(this, &APointerStepController::OnClickTaggedItemEvent);
}

void APointerStepController::OnClickTaggedItemEvent(const std::string& tagId) {
  // Both sides are in lower case, so "Shop" and "shop" match. The test for an empty tag keeps a
  // press without a tag from ending a step that has none.
  if (!_currentTag.empty() && LowerCased(tagId) == _currentTag) StepCompleted();
}

void APointerStepController::StepCompleted() {
  // The first report wins: a step may be reported both by its view and by the press event, and the
  // second finds the flag already false.
  if (!std::exchange(_isRunning, false)) return;
  // Cleared before the base goes on, because that may start the next step, whose tag would be
  // wiped if this came later.
  _currentTag.clear();
  AViewStepController::StepCompleted();
}

void APointerStepController::FinishStep() {
  _isRunning = false;
  _currentTag.clear();
  AViewStepController::FinishStep();
}

void APointerStepController::Cleanup() {
  // Late presses and reports find no running step and no tag after this.
  _isRunning = false;
  _currentTag.clear();
  AViewStepController::Cleanup();
}

void DialogWithPointerStepController::Describe(TypeBuilder& type) {
  type.Class<DialogWithPointerStepController>("Zelkor.Tutorial.DialogWithPointerStepController")
      .Base<APointerStepController>();
}

void PointerStepController::Describe(TypeBuilder& type) {
  type.Class<PointerStepController>("Zelkor.Tutorial.PointerStepController").Base<APointerStepController>();
}

void PointerStepController::Prepare(const TutorialData& row) {
  APointerStepController::Prepare(row);
  // Ends what the last step left and sets a new number, which the delayed stop below takes along.
  ResetStopTime();
  const auto& pointer = static_cast<const PointerStepData&>(row);
  if (pointer.stopTime) ToggleTimeStopWithDelay(Ref(this), pointer.sequenceDelay, _step).Forget();
}

Task<> PointerStepController::ToggleTimeStopWithDelay(Ref<PointerStepController> self, float delay, int step) {
  co_await Seconds(delay);
  // Time stops only if the step that asked for it is still the current one. If the delay began at
  // number 4 and the step has ended, _step is at least 5 and nothing happens.
  if (self && self->_step == step) self->_timeStop.emplace(0.0f);
}

void PointerStepController::ResetStopTime() {
  // The number cancels a stop still waiting for its delay; the reset ends one already in force.
  // Either alone would miss the other case.
  ++_step;
  _timeStop.reset();
}

// First of all: the next step may stop time again.
void PointerStepController::StepCompleted() {
  ResetStopTime();
  APointerStepController::StepCompleted();
}
void PointerStepController::FinishStep() {
  ResetStopTime();
  APointerStepController::FinishStep();
}
void PointerStepController::Cleanup() {
  ResetStopTime();
  APointerStepController::Cleanup();
}

// --- waiting for others ---

void AStepControllerWithTag::Describe(TypeBuilder& type) {
  type.Class<AStepControllerWithTag>("Zelkor.Tutorial.AStepControllerWithTag").Base<AViewStepController>();
}

void AStepControllerWithTag::Prepare(const TutorialData& row) {
  // Compared exactly as written, unlike the tags of pointer steps, which are put in lower case.
  CurrentTag = row.tag;
  _requests = TutorialService::OnTryToFinishStepWithTag().Subscribe(this, &AStepControllerWithTag::CanStepFinish);
}

void AStepControllerWithTag::CanStepFinish(const std::string& tag, bool& answer) {
  // Tells the asker whether this step was waiting for the tag; a request with another tag leaves
  // the subscription in place.
  answer = tag == CurrentTag;
  if (!answer) return;
  // Dropped before completing: the next step may use this controller and subscribe in Prepare, and
  // disposing afterwards would end that new subscription.
  _requests.Dispose();
  StepCompleted();
}

void AStepControllerWithTag::FinishStep() {
  // A step ended from outside must not answer later requests for its tag.
  _requests.Dispose();
  AViewStepController::FinishStep();
}
void AStepControllerWithTag::Cleanup() {
  _requests.Dispose();
  AViewStepController::Cleanup();
}

void WaitUntilPointerStep::Describe(TypeBuilder& type) {
  type.Class<WaitUntilPointerStep>("Zelkor.Tutorial.WaitUntilPointerStep").Base<AStepControllerWithTag>();
}
void WaitUntilStepController::Describe(TypeBuilder& type) {
  type.Class<WaitUntilStepController>("Zelkor.Tutorial.WaitUntilStepController").Base<AStepControllerWithTag>();
}

}  // namespace vantor
