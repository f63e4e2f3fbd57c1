/*
 * Answers the requirement from what EquipmentService knows at the time of the call and keeps no
 * result. The two subscriptions, made once the dependencies are initialized and cleared in Dispose
 * before the base class cleans up, ask for a new evaluation when items arrive or change.
 */
#include "loadout/equipment/MissingEquipmentRequirementController.h"

#include "engine/types/Describe.h"
#include "loadout/equipment/EquipmentService.h"

namespace vantor {

void MissingEquipmentRequirementDto::Describe(engine::TypeBuilder& type) {
  type.Class<MissingEquipmentRequirementDto>()
      .Base<RequirementDto>()
      .Field("rarityId", &MissingEquipmentRequirementDto::rarityId)
      .Field("categoryId", &MissingEquipmentRequirementDto::categoryId);
}

void MissingEquipmentRequirementController::Describe(engine::TypeBuilder& type) {
  type.Class<MissingEquipmentRequirementController>().Base<IRequirementController>();
}

void MissingEquipmentRequirementController::OnDependenciesInitialized() {
  _subscriptions.Subscribe(this, &MissingEquipmentRequirementController::OnItemReceived);
  _subscriptions.Subscribe(this, &MissingEquipmentRequirementController::OnItemsChanged);
}

void MissingEquipmentRequirementController::Dispose() {
  _subscriptions.Clear();
  ARequirementController::Dispose();
}

// Both lookups can give null, and GetMissingItemConfigs takes references, so the checks have to
// come first. An unknown rarity or category counts as nothing missing, just as a complete
// collection does.
RequirementValidity MissingEquipmentRequirementController::GetValidity(
    const MissingEquipmentRequirementDto& requirement) {
  const EquipmentRarityConfigDTO* rarity = _equipment->GetRarity(requirement.rarityId);
  const EquipmentCategoryConfigDTO* category = _equipment->GetCategory(requirement.categoryId);
  return requirement.Answer(rarity != nullptr && category != nullptr &&
                            !_equipment->GetMissingItemConfigs(*rarity, *category).empty());
}

}  // namespace vantor
