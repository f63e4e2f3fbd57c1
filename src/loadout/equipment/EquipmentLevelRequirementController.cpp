/*
 * Checks requirements on the highest level among the player's gear. It asks the equipment service
 * anew at each check and keeps no level itself; a changed item merely makes the requirements ask
 * again.
 */
#include "loadout/equipment/EquipmentLevelRequirementController.h"

#include <algorithm>

#include "engine/types/Describe.h"
#include "loadout/equipment/EquipmentService.h"

namespace vantor {

void EquipmentLevelRequirementController::Describe(engine::TypeBuilder& type) {
  type.Class<EquipmentLevelRequirementController>().Base<IRequirementController>();
}

void EquipmentLevelRequirementController::OnDependenciesInitialized() {
  _subscriptions.Subscribe(this, &EquipmentLevelRequirementController::OnItemChanged);
}

// Unsubscribes before the base is disposed of, so no event reaches a controller that is half taken
// down.
void EquipmentLevelRequirementController::Dispose() {
  _subscriptions.Clear();
  ARequirementController::Dispose();
}

RequirementValidity EquipmentLevelRequirementController::GetValidity(const IntComparatorRequirementDto& requirement) {
  // Without gear the result is 0. With categories at levels 2 and 5, the requirement is compared
  // with 5.
  int highest = 0;
  for (const auto& item : _equipment->GetItems()) highest = std::max(highest, item->Level());
  return requirement.GetValidity(highest);
}

}  // namespace vantor
