#include "meta/prompts/PromptRequirements.h"

#include "core/services/GetService.h"
#include "engine/types/Describe.h"
#include "meta/prompts/EngagementPromptService.h"

namespace vantor {

namespace {

template <class Controller>
engine::Subscription WhenPromptsClosed(Controller* controller, void (Controller::*action)()) {
  return GetService<EngagementPromptService>()->OnPromptsClosed.Subscribe(controller, action);
}

}  // namespace

void GameCountPromptRequirementController::Describe(engine::TypeBuilder& type) {
  type.Class<GameCountPromptRequirementController>("Zelkor.Prompt.GameCountPromptRequirementController")
      .Base<IRequirementController>();
}

void GameCountPromptRequirementController::OnDependenciesInitialized() {
  AGameCounterRequirementController::OnDependenciesInitialized();
  _prompts =
      WhenPromptsClosed<AGameCounterRequirementController>(this, &AGameCounterRequirementController::ResetCounter);
}

void GameCountPromptRequirementController::Dispose() {
  _prompts.Dispose();
  AGameCounterRequirementController::Dispose();
}

void CalendarPromptRequirementController::Describe(engine::TypeBuilder& type) {
  type.Class<CalendarPromptRequirementController>("Zelkor.Prompt.CalendarPromptRequirementController")
      .Base<IRequirementController>();
}

void CalendarPromptRequirementController::OnDependenciesInitialized() {
  ACalendarDurationRequirementController::OnDependenciesInitialized();
  _prompts = WhenPromptsClosed<ACalendarDurationRequirementController>(
      this, &ACalendarDurationRequirementController::OnNewOccurence);
}

void CalendarPromptRequirementController::Dispose() {
  _prompts.Dispose();
  ACalendarDurationRequirementController::Dispose();
}

void PlaytimeSincePromptRequirementController::Describe(engine::TypeBuilder& type) {
  type.Class<PlaytimeSincePromptRequirementController>("Zelkor.Prompt.PlaytimeSincePromptRequirementController")
      .Base<IRequirementController>();
}

void PlaytimeSincePromptRequirementController::OnDependenciesInitialized() {
  APlaytimeDurationRequirementController::OnDependenciesInitialized();
  _prompts = WhenPromptsClosed<APlaytimeDurationRequirementController>(
      this, &APlaytimeDurationRequirementController::OnNewOccurence);
}

void PlaytimeSincePromptRequirementController::Dispose() {
  _prompts.Dispose();
  APlaytimeDurationRequirementController::Dispose();
}

}  // namespace vantor
