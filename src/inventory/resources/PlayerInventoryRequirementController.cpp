/*
 * Checks requirements against the player's inventory: the first controller compares the quantity
 * of one resource, the second the number of entries in one category. Once the service has been
 * fetched, a requirement can be registered; its subscription is kept under the requirement's id. A
 * change then asks for a refresh of the requirements it concerns, and their validity is worked out
 * anew from the inventory, as no result is kept here.
 */
#include "inventory/resources/PlayerInventoryRequirementController.h"

#include <algorithm>

#include "core/services/GetService.h"
#include "engine/types/Describe.h"
#include "inventory/resources/PlayerInventoryService.h"

namespace vantor {

void PlayerInventoryRequirementController::Describe(engine::TypeBuilder& type) {
  type.Class<PlayerInventoryRequirementController>("Zelkor.PlayerInventoryNS.PlayerInventoryRequirementController")
      .Base<IRequirementController>();
}

void PlayerInventoryRequirementController::OnDependenciesInitialized() {
  // A plain pointer that doesn't keep the service alive. GetValidity and registering use it
  // unchecked, so this has to run before them.
  _inventory = &*GetService<PlayerInventoryService>();
}

RequirementValidity PlayerInventoryRequirementController::GetValidity(const IntComparatorRequirementDto& requirement) {
  return requirement.GetValidity(_inventory->GetQuantity(requirement.key));
}

void PlayerInventoryRequirementController::RegisterToRequirementRefreshNeeded(
    const IntComparatorRequirementDto& requirement) {
  // Registering the same requirement id again replaces the subscription, so one change isn't heard
  // twice for it.
  _changes[requirement.requirementId] =
      _inventory->RegisterToItemChange(requirement.key, {this, &PlayerInventoryRequirementController::OnItemChanged});
}

void PlayerInventoryRequirementController::UnregisterFromRequirementRefreshNeeded(
    const IntComparatorRequirementDto& requirement) {
  // Dropping the subscription is what ends the listening.
  _changes.erase(requirement.requirementId);
}

void PlayerInventoryRequirementController::OnItemChanged(const InventoryTransactionData& transaction) {
  // Picks by resource, so requirements that share a key are refreshed together, whichever of them
  // was registered.
  NotifyRequirementsRefreshNeeded([&](const auto& requirement) { return requirement.key == transaction.ResourceId; });
}

void PlayerInventoryCategoryRequirementController::Describe(engine::TypeBuilder& type) {
  type.Class<PlayerInventoryCategoryRequirementController>(
          "Zelkor.PlayerInventoryNS.PlayerInventoryCategoryRequirementController")
      .Base<IRequirementController>();
}

void PlayerInventoryCategoryRequirementController::OnDependenciesInitialized() {
  _inventory = &*GetService<PlayerInventoryService>();
}

RequirementValidity PlayerInventoryCategoryRequirementController::GetValidity(
    const IntComparatorRequirementDto& requirement) {
  // Counts entries, not quantities: 500 gold and 2 gems in one category make 2. An entry whose
  // quantity has come down to 0 still counts until it is removed.
  return requirement.GetValidity(
      static_cast<int>(std::ranges::count_if(_inventory->Inventory(), [&](const ResourceItem& item) {
        return _inventory->Settings().GetCategoryId(item.resourceId) == requirement.key;
      })));
}

void PlayerInventoryCategoryRequirementController::RegisterToRequirementRefreshNeeded(
    const IntComparatorRequirementDto& requirement) {
  _changes[requirement.requirementId] = _inventory->RegisterToCategoryChange(
      requirement.key, {this, &PlayerInventoryCategoryRequirementController::OnCategoryChanged});
}

void PlayerInventoryCategoryRequirementController::UnregisterFromRequirementRefreshNeeded(
    const IntComparatorRequirementDto& requirement) {
  _changes.erase(requirement.requirementId);
}

void PlayerInventoryCategoryRequirementController::OnCategoryChanged(const InventoryTransactionData& transaction) {
  // The transaction names only the resource, so its category is looked up again to find the
  // requirements, whose key here is a category.
  const std::string categoryId = _inventory->Settings().GetCategoryId(transaction.ResourceId);
  NotifyRequirementsRefreshNeeded([&](const auto& requirement) { return requirement.key == categoryId; });
}

}  // namespace vantor
