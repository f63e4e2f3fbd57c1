/*
 * Declares two requirement controllers that differ in where their number comes from: one reads it
 * from a service when asked, the other remembers it from events. Each fetches its service in
 * OnDependenciesInitialized, which has to run before a requirement is registered, since the
 * handlers are put on that service.
 */
#pragma once

#include "core/services/ServicesManager.h"
#include "inventory/requirements/ARequirementController.h"
#include "inventory/requirements/ComparatorRequirementDto.h"
#include "run/train/EntityEnergy.h"
#include "ui/context/GameContextService.h"

namespace vantor {

class EventDispatcherService;

// In which part of the game the player is, as the number of its EGameContext.
class ContextChangeRequirementController : public ARequirementController<IntComparatorRequirementDto> {
 public:
  static void Describe(engine::TypeBuilder& type);
  // Requirement documents name the controller by this string in requirementType, so it has to stay
  // in step with them.
  std::string RequirementType() const override { return "context"; }
  using ARequirementController::GetValidity;
  // Declaring this overload hides the base's others of the same name; the using line above keeps
  // them callable.
  RequirementValidity GetValidity(const IntComparatorRequirementDto& requirement) override;

 protected:
  void OnDependenciesInitialized() override;
  void RegisterToRequirementRefreshNeeded(const IntComparatorRequirementDto& requirement) override;
  void UnregisterFromRequirementRefreshNeeded(const IntComparatorRequirementDto& requirement) override;

 private:
  // The new context is dropped here because GetValidity reads it from the service.
  void OnContextChanged(EGameContext) { NotifyAllRequirementsRefreshNeeded(); }
  engine::Ref<GameContextService> _gameContextService;
};

// How much steam there was when its whole amount last changed; 0 before that.
class EnergyRequirementController : public ARequirementController<IntComparatorRequirementDto> {
 public:
  static void Describe(engine::TypeBuilder& type);
  std::string RequirementType() const override { return "energy"; }
  using ARequirementController::GetValidity;
  RequirementValidity GetValidity(const IntComparatorRequirementDto& requirement) override {
    return requirement.GetValidity(_amount);
  }

 protected:
  void OnDependenciesInitialized() override;
  void RegisterToRequirementRefreshNeeded(const IntComparatorRequirementDto& requirement) override;
  void UnregisterFromRequirementRefreshNeeded(const IntComparatorRequirementDto& requirement) override;

 private:
  void OnEnergyUpdated(const EnergyUpdatedEvent& event);
  engine::Ref<EventDispatcherService> _eventDispatcherService;
  // Keeps its last value while nobody listens, so events raised in that time leave it unchanged.
  int _amount = 0;
  // True while the shared listener is on the dispatcher.
  bool _registerd = false;
};

}  // namespace vantor
