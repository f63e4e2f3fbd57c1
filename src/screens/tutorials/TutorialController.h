#pragma once

#include <map>

#include "screens/tutorials/AStepController.h"

namespace vantor {

class GameProgression;
class TutorialProgression;

// How a tutorial ended.
struct TutorialResult {
  std::string TutorialId;
  std::string Error;  // empty when it ended as it should
};

// The saves of the game are locked as long as it lives, so that a kill leads back to the last checkpoint. What is
// SavedTogether is stored all the same: nobody loses what he has paid for.
class LockedSaves {
 public:
  explicit LockedSaves(engine::Ref<GameProgression> saves);
  LockedSaves(const LockedSaves&) = delete;
  LockedSaves& operator=(const LockedSaves&) = delete;
  ~LockedSaves();

 private:
  engine::Ref<GameProgression> _saves;
};

// Leads through the steps of one tutorial, from the first one that isn't stored as done.
class TutorialController : public engine::Shared {
 public:
  using StepControllers = std::map<std::string, engine::Ptr<AStepController>, std::less<>>;  // by their types of steps
  using StepCompletedCallback = engine::Delegate<void(const TutorialStepData&)>;
  using FinishedCallback = engine::Delegate<void(const TutorialResult&)>;
  TutorialController(std::string tutorialId, engine::Ref<GameProgression> saves,
                     engine::Ref<TutorialProgression> tutorialProgression, const StepControllers& stepControllers,
                     std::vector<TutorialStepData> stepsData, StepCompletedCallback onStepCompleted);

  const std::string& CurrentTutorialId() const noexcept { return _tutorialId; }
  void StartTutorial(FinishedCallback onFinished);
  // Ends it where it is. It doesn't call back any more.
  void Cleanup();
  // A step whose view went with its scene, or under a popup, is shown once more when the player may see it.
  void ShowAgain(bool mayBeSeen);

 private:
  const TutorialStepData& CurrentStep() const { return _tutorialSteps[_currentStepNum]; }
  void StartStep();
  void OnStepCompleted();
  void SaveTutorialProgression();
  void FinishTutorial(std::string withError);

  const std::string _tutorialId;
  engine::Ref<GameProgression> _saves;
  engine::Ref<TutorialProgression> _tutorialProgression;
  std::vector<TutorialStepData> _tutorialSteps;
  StepControllers _stepControllers;  // those that it needs
  StepCompletedCallback _onStepCompleted;
  FinishedCallback _onTutorialFinished;

  std::optional<LockedSaves> _lock;
  size_t _currentStepNum = 0;  // past the last one when it has ended
  std::string _currentStepType;
  engine::Ptr<AStepController> _currentStepController;
  bool _isLost = false;
};

}  // namespace vantor
