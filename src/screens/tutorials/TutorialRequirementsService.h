/*
 * Names the tutorials by their ids and declares the service that starts them by requirements.
 * AsyncInit fills the subscriptions, and a change leads through OnValidityChange and StartWhenSeen
 * to StartFirst. ResetService empties them, which also tells a wait still under way to start
 * nothing.
 */
#pragma once

#include "core/services/Service.h"
#include "engine/base/Subscription.h"
#include "engine/base/Task.h"

namespace engine {
class TypeBuilder;
}

namespace vantor {

class GameConfigService;
class RequirementsService;
class TutorialService;
struct RequirementValidity;

// The tutorials of the game.
struct TutorialKey {
  static constexpr const char* WelcomeTutorial = "welcomeTutorial";
  static constexpr const char* AbilityTutorial = "abilitiesTutorial";
  static constexpr const char* CameraTutorial = "cameraTutorial";
  static constexpr const char* TrainRoadTutorial = "trainRoadTutorial";
  static constexpr const char* UpgradeTutorial = "upgradeTutorial";
  static constexpr const char* DepartTutorial = "departTutorial";
  static constexpr const char* DefeatTutorial = "defeatTutorial";
  static constexpr const char* ChapterCompleteTutorial = "chapterCompleteTutorial";
  static constexpr const char* EnergyTutorial = "energyTutorial";
};

// Starts the tutorials: the first one of the configuration's tutorialRequirements whose requirement is valid when any
// of these requirements has changed, and the player can see it.
class TutorialRequirementsService : public engine::Shared, public IService, public IServiceWithDependencies {
 public:
  static void Describe(engine::TypeBuilder& type);

  std::vector<const engine::TypeInfo*> GetDependencyClasses() const override;
  engine::Task<ServiceInitializationResponse> AsyncInit() override;
  void ResetService() override { _changes.clear(); }

 private:
  void OnValidityChange(const std::string& requirementId, const RequirementValidity& validity);
  // Static, with a handle of its own: the task goes on after the call that began it, so it has to
  // test whether the service is still there.
  static engine::Task<> StartWhenSeen(engine::Ref<TutorialRequirementsService> self);
  void StartFirst();

  engine::Ref<GameConfigService> _gameConfigService;
  engine::Ref<RequirementsService> _requirementsService;
  engine::Ref<TutorialService> _tutorialService;
  // Held to keep the subscriptions, one for each rule, even where rules share a requirement.
  std::vector<engine::Subscription> _changes;
  // True from the first change to the end of the wait. A reset leaves it alone, so a wait that
  // spans a reset and a new AsyncInit serves the new subscriptions too.
  bool _isWaiting = false;
};

}  // namespace vantor
