/*
 * Connects the prompt requirements with the service that tells when prompts have closed, and
 * describes them as requirement controllers. The header gets by with the declaration of
 * WhenPromptsClosed and so doesn't pull in that service.
 */
#include "meta/prompts/PromptRequirements.h"

#include "core/services/GetService.h"
#include "engine/types/Describe.h"
#include "meta/prompts/EngagementPromptService.h"

namespace vantor {

// Looks the service up during the call, so it has to be there by then. The subscription goes to
// the caller, who decides when it ends.
engine::Subscription WhenPromptsClosed(const engine::Delegate<void()>& action) {
  return GetService<EngagementPromptService>()->OnPromptsClosed.Subscribe(action);
}

void GameCountPromptRequirementController::Describe(engine::TypeBuilder& type) {
  type.Class<GameCountPromptRequirementController>("Zelkor.Prompt.GameCountPromptRequirementController")
      .Base<IRequirementController>();
}

void CalendarPromptRequirementController::Describe(engine::TypeBuilder& type) {
  type.Class<CalendarPromptRequirementController>("Zelkor.Prompt.CalendarPromptRequirementController")
      .Base<IRequirementController>();
}

void PlaytimeSincePromptRequirementController::Describe(engine::TypeBuilder& type) {
  type.Class<PlaytimeSincePromptRequirementController>("Zelkor.Prompt.PlaytimeSincePromptRequirementController")
      .Base<IRequirementController>();
}

}  // namespace vantor
