/*
 * Declares the controller that ties requirements of type "equipment_level" to the gear service and
 * to its level events.
 */
#pragma once

#include "framework/events/EventSubscriptions.h"
#include "inventory/requirements/ARequirementController.h"
#include "inventory/requirements/ComparatorRequirementDto.h"

namespace vantor {

class EquipmentService;
struct ItemChanged;

// How often the player has upgraded his best gear: 0 for who never did.
class EquipmentLevelRequirementController : public ARequirementController<IntComparatorRequirementDto> {
 public:
  static void Describe(engine::TypeBuilder& type);
  std::string RequirementType() const override { return "equipment_level"; }
  using ARequirementController::GetValidity;
  // Declaring this name here would hide the overloads of the base, which is why the using line
  // above brings them back.
  RequirementValidity GetValidity(const IntComparatorRequirementDto& requirement) override;
  void Dispose() override;

 protected:
  void OnDependenciesInitialized() override;

 private:
  // The item in the event doesn't matter: the highest level is taken over all gear, so each
  // requirement has to be checked again.
  void OnItemChanged(const ItemChanged&) { NotifyAllRequirementsRefreshNeeded(); }
  CachedService<EquipmentService> _equipment;
  DefaultEventSubscriptions _subscriptions;
};

}  // namespace vantor
