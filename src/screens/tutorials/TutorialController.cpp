/*
 * Runs the steps of one tutorial in order and stores how far the player has come. StartTutorial
 * picks the first step not yet done, StartStep hands it to the controller of its type, and
 * OnStepCompleted moves on from there until FinishTutorial reports the result. Saves stay locked
 * in between and are let through at checkpoints and at the end. A step number past the last step
 * marks the tutorial as ended, and late calls are turned away by it.
 */
#include "screens/tutorials/TutorialController.h"

#include "core/log/ZelLog.h"
#include "engine/base/Format.h"
#include "framework/storage/SavedTogether.h"
#include "player/saves/GameProgression.h"
#include "screens/tutorials/TutorialProgression.h"

namespace vantor {

using namespace engine;

namespace {

// The error is logged as an exception but not thrown, so the caller goes on.
void LogError(std::string message) {
  ZelLog::Exception(std::make_exception_ptr(InvalidOperationError(std::move(message))));
}

}  // namespace

LockedSaves::LockedSaves(Ref<GameProgression> saves) : _saves(std::move(saves)) { _saves->LockSaves(); }
LockedSaves::~LockedSaves() {
  if (_saves) _saves->UnlockSaves();
}

TutorialController::TutorialController(std::string tutorialId, Ref<GameProgression> saves,
                                       Ref<TutorialProgression> tutorialProgression,
                                       const StepControllers& stepControllers, std::vector<TutorialStepData> stepsData,
                                       StepCompletedCallback onStepCompleted)
    : _tutorialId(std::move(tutorialId)),
      _saves(std::move(saves)),
      _tutorialProgression(std::move(tutorialProgression)),
      _tutorialSteps(std::move(stepsData)),
      _onStepCompleted(std::move(onStepCompleted)) {
  for (const TutorialStepData& step : _tutorialSteps) {
    const auto found = stepControllers.find(step.stepType);
    if (found != stepControllers.end()) {
      _stepControllers.insert(*found);
    } else {
      // The tutorial still starts. It ends with an error when it reaches this step, after those
      // before it have run.
      LogError("Tutorial step type " + step.stepType + " is not supported");
    }
  }
}

void TutorialController::StartTutorial(FinishedCallback onFinished) {
  _onTutorialFinished = std::move(onFinished);
  _lock.emplace(_saves);
  const int lastDone = _tutorialProgression->GetLastCompletedStepFromTutorialId(_tutorialId);
  // A negative number means that nothing is stored. With step 2 stored it goes on at 3; with 4
  // stored out of 5 steps there is none left.
  _currentStepNum = lastDone < 0 ? 0 : static_cast<size_t>(lastDone) + 1;
  if (_currentStepNum < _tutorialSteps.size()) return StartStep();
  FinishTutorial({});  // the player has done all that is left of it
}

void TutorialController::StartStep() {
  const TutorialStepData step = CurrentStep();
  const auto found = _stepControllers.find(step.stepType);
  if (found == _stepControllers.end()) {
    LogError(Format("Couldn't load Tutorial Step! Step Number: {0}", _currentStepNum));
    return FinishTutorial(Format("Error stergint tutorial step {0}", _currentStepNum));
  }
  // Steps of one type that follow each other keep their view.
  if (_currentStepController && _currentStepType != step.stepType) _currentStepController->FinishStep();
  _currentStepType = step.stepType;
  _currentStepController = found->second;
  // Comes last, because a step that completes at once calls back into OnStepCompleted, which
  // relies on the current controller.
  found->second->StartStep(step.referencedStepId, {this, &TutorialController::OnStepCompleted});
}

void TutorialController::OnStepCompleted() {
  if (_currentStepNum >= _tutorialSteps.size()) return;
  const TutorialStepData step = CurrentStep();
  _onStepCompleted(step);
  if (_currentStepNum >= _tutorialSteps.size()) return;  // whoever heard of it has ended the tutorial
  // Stored before the number goes up, so that it names the step just done.
  if (step.checkpoint) SaveTutorialProgression();
  if (_currentStepNum + 1 < _tutorialSteps.size()) {
    ++_currentStepNum;
    return StartStep();
  }
  _currentStepController->FinishStep();
  FinishTutorial({});
}

void TutorialController::SaveTutorialProgression() {
  // Lives to the end of the function and so spans the unlocking, the storing and the new lock.
  const SavedTogether save;
  // The lock is lifted for the store alone and taken again below, so that later progress waits for
  // the next checkpoint.
  _lock.reset();
  _tutorialProgression->SaveTutorialProgression(_tutorialId, static_cast<int>(_currentStepNum),
                                                _currentStepNum + 1 >= _tutorialSteps.size());
  _lock.emplace(_saves);
}

void TutorialController::FinishTutorial(std::string withError) {
  // Reads the current step number, so it has to come before that is set past the end. It also
  // leaves a new lock behind, which the next line opens.
  SaveTutorialProgression();
  _lock.reset();
  _currentStepNum = _tutorialSteps.size();
  _onTutorialFinished({_tutorialId, std::move(withError)});
}

void TutorialController::Cleanup() {
  // Set first, so that a controller that reports completion while it is cleaned up is ignored.
  // Nothing is stored here.
  _currentStepNum = _tutorialSteps.size();
  _lock.reset();
  for (const auto& [type, controller] : _stepControllers) controller->Cleanup();
}

void TutorialController::ShowAgain(bool mayBeSeen) {
  if (_currentStepNum >= _tutorialSteps.size() || !_currentStepController) return;
  // The flag lets FinishStep run once for a lost step, however often this is called before the
  // player may see it.
  if (!_isLost && _currentStepController->IsLost()) {
    _isLost = true;
    _currentStepController->FinishStep();  // such as its stop of the time
  }
  if (_isLost && mayBeSeen) {
    _isLost = false;
    // The number hasn't changed, so the same step begins anew.
    StartStep();
  }
}

}  // namespace vantor
