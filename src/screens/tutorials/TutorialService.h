#pragma once

#include "core/services/Service.h"
#include "core/values/OrderedMap.h"
#include "screens/tutorials/TutorialController.h"

namespace vantor {

class AnalyticsService;
class GameProgressionService;
class TutorialConsoleCommands;
class TutorialProgressionController;

// The types of steps: the settings asset "ZelkorServices/Tutorial/TutorialServiceSettings".
class TutorialServiceSettings : public engine::DataAsset {
 public:
  static void Describe(engine::TypeBuilder& type);
  static engine::Ptr<TutorialServiceSettings> Instance();
  std::vector<engine::Ptr<AStepController>> StepControllers;
};

// Runs the tutorials of the settings document, one at a time, and knows how far the player has come. When each of them
// begins, TutorialRequirementsService decides.
class TutorialService : public engine::Shared, public IService, public IServiceWithDependencies {
 public:
  static void Describe(engine::TypeBuilder& type);
  TutorialService();
  ~TutorialService() override;

  std::vector<const engine::TypeInfo*> GetDependencyClasses() const override;
  engine::Task<ServiceInitializationResponse> AsyncInit() override;
  void ResetService() override;

  // From the step after the last checkpoint. One that is done or unknown is refused, and changes nothing.
  void StartTutorial(const std::string& tutorialId);
  // The player has found out by himself what it teaches.
  void CompleteTutorial(const std::string& tutorialId);
  // It begins again at its last checkpoint when its time comes once more.
  void InterruptTutorial() { EndTutorial("Aborted tutorial"); }
  const std::string* TryGetActiveTutorial() const;  // none while none runs

  bool IsTutorialCompleted(const std::string& tutorialId) const;
  bool AreAllTutorialsCompleted() const;
  std::vector<std::string> GetAllTutorialIds() const;
  std::vector<std::string> GetCompletedTutorialIds() const;

  // For developers: all of them are done, or none.
  void SkipTutorial();
  void ResetTutorialProgression();

  // Answers whether a step waited for this tag, which is done now.
  static bool TryFinishTaggedStep(const std::string& tag);
  static engine::Event<void(const std::string& tag, bool& answer)>& OnTryToFinishStepWithTag();
  static engine::Event<void()>& OnTutorialSkipped();

  static bool IsInRun();
  static bool IsLoading();
  // Whether nothing lies over what a tutorial would show: no loading, and at home no popup. In a run, popups belong to
  // it.
  static bool CanBeSeen();

  engine::Event<void(const TutorialResult&)> OnTutorialFinished;
  engine::Event<void(const TutorialStepData&)> OnStepCompleted;
  std::unique_ptr<vantor::TutorialProgressionController> TutorialProgressionController;

 private:
  void EndTutorial(std::string error);
  void TriggerTutorialFinished(const TutorialResult& result);
  void TriggerStepCompleted(const TutorialStepData& step);
  void SendResult(const TutorialResult& result) const;
  static engine::Task<> FollowScenes(engine::Ref<TutorialService> self, engine::Ref<TutorialController> tutorial);

  engine::Ref<GameProgressionService> _progressionService;
  engine::Ref<AnalyticsService> _analyticsService;
  engine::Ref<TutorialProgression> _tutorialProgression;
  engine::Ptr<TutorialController> _tutorialController;  // none while none runs
  TutorialController::StepControllers _stepTypes;
  OrderedMap<std::string, std::vector<TutorialStepData>> _tutorialSteps;
  engine::Ref<TutorialConsoleCommands> _consoleCommands;
};

// The same for the in-game editor.
class TutorialConsoleCommands : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder& type);
  void Initialize(engine::Ref<TutorialService> tutorialService);

  void GetAllTutorialIds();
  void GetCompletedTutorialIds();
  void SkipTutorial();
  void ResetTutorialProgression();

 private:
  engine::Ref<TutorialService> _tutorialService;
};

}  // namespace vantor
