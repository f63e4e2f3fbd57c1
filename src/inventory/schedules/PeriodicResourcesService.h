#pragma once

#include "core/services/Service.h"
#include "framework/time/CalendarDuration.h"
#include "inventory/requirements/ARequirementController.h"
#include "inventory/requirements/ComparatorRequirementDto.h"

namespace vantor {

class OnlineDateService;
class PlayerInventoryService;
class TransactionContext;
struct InventoryTransactionData;

// A resource of which the player begins with none in each day, week, month or year.
struct PeriodicResourceDto {
  static void Describe(engine::TypeBuilder& type);
  bool HasCycles() const { return frequency.Quantity() > 0; }

  std::string resourceId;
  CalendarDuration frequency;
  bool isUtc = false;  // or else by local time
};

// Others just change such a resource in the inventory, "chest". What they add is moved at once to the resource of the
// day, "chest_2024-03-07", so that nothing has to be reset at midnight. Those of days before yesterday are deleted at
// the start: a clock that was a day ahead for once costs nothing, and gives nothing again.
class PeriodicResourcesService : public engine::Shared, public IService, public IServiceWithDependencies {
 public:
  static constexpr const char* SELF_CONTEXT = "PeriodicResourcesService";
  static void Describe(engine::TypeBuilder& type);

  std::vector<const engine::TypeInfo*> GetDependencyClasses() const override;
  engine::Task<ServiceInitializationResponse> AsyncInit() override;
  void ResetService() override;

  // Of resources that the settings don't name there are none, after a word to the log.
  int GetQuantity(const std::string& resourceId) const;
  std::string GetPeriodicResourceId(const std::string& resourceId) const;
  // When the next cycle begins, in milliseconds since 1970 UTC; -1 when there is none.
  int64_t GetPeriodEndTimestamp(const std::string& resourceId) const;

 private:
  const PeriodicResourceDto* Find(const std::string& resourceId) const;
  engine::LocalTime GetPeriodStartDate(const PeriodicResourceDto& resource, int offsetCycles = 0) const;
  std::string GetPeriodicResourceSuffix(const PeriodicResourceDto& resource, int offsetCycles = 0) const;
  bool IsOfOldCycle(const std::string& resourceId) const;
  void CleanAllOldPeriodicResources();
  void TransformToPeriodicResource(const std::string& resourceId, int quantity, const TransactionContext* context);
  void OnResourceReceived(const InventoryTransactionData& transaction);

  engine::Ref<OnlineDateService> _onlineDateService;
  engine::Ref<PlayerInventoryService> _playerInventoryService;
  std::vector<engine::Subscription> _receipts;
  OrderedMap<std::string, PeriodicResourceDto> _resources;
};

// How many the player has of a periodic resource in the cycle of today.
class PeriodicResourcesRequirementController : public ARequirementController<IntComparatorRequirementDto> {
 public:
  static constexpr const char* REQUIREMENT_TYPE = "periodic_resource";
  static void Describe(engine::TypeBuilder& type);

  std::string RequirementType() const override { return REQUIREMENT_TYPE; }
  using ARequirementController::GetValidity;
  RequirementValidity GetValidity(const IntComparatorRequirementDto& requirement) override;
  void Dispose() override;

 protected:
  void OnDependenciesInitialized() override;

 private:
  void OnAnyItemChanged(const InventoryTransactionData& transaction);
  engine::Ref<PeriodicResourcesService> _periodicResourcesService;
  engine::Ref<PlayerInventoryService> _playerInventoryService;
  engine::Subscription _inventoryChanges;
};

}  // namespace vantor
