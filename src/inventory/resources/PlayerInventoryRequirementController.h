/*
 * Declares two requirement types that weigh the player's inventory against a number, one by the
 * quantity of a resource, the other by how many resources a category holds. Both take their
 * answers from PlayerInventoryService and keep a subscription for each requirement, so that a
 * change in the inventory can call for a new check.
 */
#pragma once

#include <map>

#include "inventory/requirements/ARequirementController.h"
#include "inventory/requirements/ComparatorRequirementDto.h"

namespace vantor {

class PlayerInventoryService;
struct InventoryTransactionData;

// How many the player has of the resource that the key names.
class PlayerInventoryRequirementController : public ARequirementController<IntComparatorRequirementDto> {
 public:
  // The same string stands as requirementType in the requirement documents, so a new value here
  // cuts off the requirements already written with it.
  static constexpr const char* REQUIREMENT_TYPE = "inventory";
  static void Describe(engine::TypeBuilder& type);

  std::string RequirementType() const override { return REQUIREMENT_TYPE; }
  using ARequirementController::GetValidity;
  // The using line above keeps the base's overloads callable, which this override would otherwise
  // hide.
  RequirementValidity GetValidity(const IntComparatorRequirementDto& requirement) override;

 protected:
  void OnDependenciesInitialized() override;
  void RegisterToRequirementRefreshNeeded(const IntComparatorRequirementDto& requirement) override;
  void UnregisterFromRequirementRefreshNeeded(const IntComparatorRequirementDto& requirement) override;

 private:
  void OnItemChanged(const InventoryTransactionData& transaction);
  engine::Ref<PlayerInventoryService> _inventory;
  std::map<std::string, engine::Subscription> _changes;  // by requirement
};

// How many kinds of resources the player has of the category that the key names, whatever their quantities.
class PlayerInventoryCategoryRequirementController : public ARequirementController<IntComparatorRequirementDto> {
 public:
  static constexpr const char* REQUIREMENT_TYPE = "inventory_category";
  static void Describe(engine::TypeBuilder& type);

  std::string RequirementType() const override { return REQUIREMENT_TYPE; }
  using ARequirementController::GetValidity;
  // With 99 of currency.gold and 1 of currency.gems, a requirement for the key currency with "="
  // and 2 is met.
  RequirementValidity GetValidity(const IntComparatorRequirementDto& requirement) override;

 protected:
  void OnDependenciesInitialized() override;
  void RegisterToRequirementRefreshNeeded(const IntComparatorRequirementDto& requirement) override;
  void UnregisterFromRequirementRefreshNeeded(const IntComparatorRequirementDto& requirement) override;

 private:
  void OnCategoryChanged(const InventoryTransactionData& transaction);
  engine::Ref<PlayerInventoryService> _inventory;
  std::map<std::string, engine::Subscription> _changes;  // by requirement
};

}  // namespace vantor
