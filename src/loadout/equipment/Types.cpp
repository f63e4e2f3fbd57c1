/*
 * Adds the equipment progression, configuration, services and requirement controllers to the
 * current type registry in one call, and has the reward types, which have a registration function
 * of their own, added right after them.
 */
#include "loadout/equipment/EquipmentLevelRequirementController.h"
#include "loadout/equipment/EquipmentProgression.h"
#include "loadout/equipment/EquipmentRewardResource.h"
#include "loadout/equipment/EquipmentService.h"
#include "loadout/equipment/MissingEquipmentRequirementController.h"
#include "loadout/equipment/ProgressionResetService.h"

namespace vantor {

void RegisterLoadoutEquipmentTypes() {
  engine::TypeRegistry::Current()
      .Add<EquipmentProgression, EquipmentConfigSO, EquipmentService, ProgressionResetService,
           EquipmentLevelRequirementController, MissingEquipmentRequirementController>();
  RegisterEquipmentRewards();
}

}  // namespace vantor
