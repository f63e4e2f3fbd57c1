/*
 * Declares a requirement that names a rarity and a category, and the controller that evaluates it.
 * The controller reads EquipmentService for its answer, and two events make it request a refresh
 * of its requirements.
 */
#pragma once

#include "framework/events/EventSubscriptions.h"
#include "inventory/requirements/ARequirementController.h"

namespace vantor {

class EquipmentService;
struct AnalyticsElementReceivedEvent;
struct CategoryContentChanged;

struct MissingEquipmentRequirementDto : RequirementDto {
  static void Describe(engine::TypeBuilder& type);
  // Ids from the equipment configuration. If either is unknown there, no item counts as missing.
  std::string rarityId, categoryId;
};

// Whether there is an item of that rarity and category that the player doesn't have.
class MissingEquipmentRequirementController : public ARequirementController<MissingEquipmentRequirementDto> {
 public:
  static void Describe(engine::TypeBuilder& type);
  std::string RequirementType() const override { return "missing_equipment"; }
  using ARequirementController::GetValidity;
  RequirementValidity GetValidity(const MissingEquipmentRequirementDto& requirement) override;
  void Dispose() override;

 protected:
  void OnDependenciesInitialized() override;

 private:
  // The event's content isn't looked at, so a refresh may also come when the answer is still the
  // same.
  void OnItemReceived(const AnalyticsElementReceivedEvent&) { NotifyAllRequirementsRefreshNeeded(); }
  void OnItemsChanged(const CategoryContentChanged&) { NotifyAllRequirementsRefreshNeeded(); }
  CachedService<EquipmentService> _equipment;
  DefaultEventSubscriptions _subscriptions;
};

}  // namespace vantor
