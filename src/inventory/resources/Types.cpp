/*
 * Enters the inventory's service, settings, comparers and requirement controllers in whichever
 * type registry is current at the time of the call.
 */
#include "inventory/resources/PlayerInventoryRequirementController.h"
#include "inventory/resources/PlayerInventoryService.h"

namespace vantor {

void RegisterInventoryResourcesTypes() {
  engine::TypeRegistry::Current()
      .Add<PlayerInventoryService, PlayerInventorySettings, NbResourceInventoryComparer, MaxResourceInventoryComparer,
           PlayerInventoryRequirementController, PlayerInventoryCategoryRequirementController>();
}

}  // namespace vantor
