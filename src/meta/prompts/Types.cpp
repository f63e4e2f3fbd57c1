/*
 * Adds the services, requirements, settings and popup of the prompts to the current type registry
 * in a single call. Add takes them as template arguments, so their headers are included here.
 */
#include "engine/types/Type.h"
#include "meta/prompts/EngagementPromptService.h"
#include "meta/prompts/PromptRequirements.h"
#include "meta/prompts/RateUsPopup.h"
#include "meta/prompts/RatingPopUpService.h"
#include "meta/prompts/RatingPopupBridgeService.h"

namespace vantor {

void RegisterMetaPromptsTypes() {
  engine::TypeRegistry::Current()
      .Add<EngagementPromptService, GameCountPromptRequirementController, CalendarPromptRequirementController,
           PlaytimeSincePromptRequirementController, RatingSettings, RatingPopUpService, RatingPopupBridgeService,
           RateUsPopup>();
}

}  // namespace vantor
