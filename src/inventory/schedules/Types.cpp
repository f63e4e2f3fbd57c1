/*
 * Adds three services and a requirement controller to the current type registry; another class
 * that data names must join this list.
 */
#include "inventory/schedules/PeriodicResourcesService.h"
#include "inventory/schedules/ScheduledResetService.h"
#include "inventory/schedules/SchedulerService.h"

namespace vantor {

void RegisterInventorySchedulesTypes() {
  engine::TypeRegistry::Current()
      .Add<PeriodicResourcesService, PeriodicResourcesRequirementController, SchedulerService, ScheduledResetService>();
}

}  // namespace vantor
