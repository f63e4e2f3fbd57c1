/*
 * Puts the services, controllers and checks of inventory requirements into the current type
 * registry, in one call.
 */
#include "inventory/requirements/AbTestingService.h"
#include "inventory/requirements/CalendarDurationRequirementController.h"
#include "inventory/requirements/GameCounterRequirementController.h"
#include "inventory/requirements/GamePlayCountersService.h"
#include "inventory/requirements/OnlineRequirementController.h"
#include "inventory/requirements/PlaytimeDurationRequirementController.h"
#include "inventory/requirements/RequirementsChecks.h"
#include "inventory/requirements/RequirementsService.h"
#include "inventory/requirements/StaticRequirementController.h"
#include "inventory/requirements/UserPropertyRequirementController.h"

namespace vantor {

void RegisterInventoryRequirementsTypes() {
  engine::TypeRegistry& types = engine::TypeRegistry::Current();
  types.Add<RequirementsService, GamePlayCountersService, AbTestingService>();
  // Concrete controllers only: the user property template is represented by its int and string
  // versions. The static and user property controllers each have a Describe that gives their
  // registered name and IRequirementController as their base, so a renamed class can keep its
  // registered name.
  types.Add<StaticRequirementController, CalendarDurationRequirementController,
            CalendarTimeSinceInstallRequirementController, PlaytimeDurationRequirementController,
            LastGameStatusRequirementController, IntUserPropertyRequirementController,
            StringUserPropertyRequirementController, OnlineRequirementController, AbTestRequirementController>();
  types.Add<OnlineRequirementsKeyAuthority>();
  AddRequirementsChecks();
}

}  // namespace vantor
