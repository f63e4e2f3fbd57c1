/*
 * Answers requirements with whatever validity their own data holds, and at initialization injects
 * the service's four ready-made answers as static requirements, so that they can be asked for by
 * id like any other.
 */
#include "inventory/requirements/StaticRequirementController.h"

#include "engine/types/Describe.h"
#include "inventory/requirements/RequirementsService.h"

namespace vantor {

void StaticRequirementController::Describe(engine::TypeBuilder& type) {
  type.Class<StaticRequirementController>("Zelkor.Requirements.StaticRequirementController")
      .Base<IRequirementController>();
}

void StaticRequirementController::Initialize(engine::Ref<OnlineDateService> dates,
                                             engine::Ref<RequirementsService> requirements) {
  // The base goes first: both references are moved into it, so the loop below has to use the
  // requirementsService member and not the emptied parameter.
  ARequirementController::Initialize(std::move(dates), std::move(requirements));
  for (const auto* answer : {&RequirementValidity::SystemNotReady, &RequirementValidity::DefaultInvalid,
                             &RequirementValidity::DefaultValid, &RequirementValidity::NoRequirement}) {
    requirementsService->InjectRequirement(StaticRequirementDto(answer->RequirementId, answer->IsValid ? 1 : 0));
  }
}

}  // namespace vantor
