/*
 * Gives two kinds of requirement a live number to compare with. The context controller asks its
 * service at each check, while the energy controller compares with the amount from the last event
 * it heard. Both start listening when a requirement is registered, and answer a change by asking
 * for a refresh of all their requirements.
 */
#include "meta/station/GameRequirements.h"

#include "core/services/GetService.h"
#include "engine/types/Describe.h"

namespace vantor {

void ContextChangeRequirementController::Describe(engine::TypeBuilder& type) {
  type.Class<ContextChangeRequirementController>("_Game.Core.Requirements.ContextChangeRequirementController")
      .Base<IRequirementController>();
}

void ContextChangeRequirementController::OnDependenciesInitialized() {
  _gameContextService = GetService<GameContextService>();
}

RequirementValidity ContextChangeRequirementController::GetValidity(const IntComparatorRequirementDto& requirement) {
  // The enum goes in as its number, so renumbering EGameContext would change what the values in
  // existing requirement documents mean.
  return requirement.GetValidity(static_cast<int>(_gameContextService->GetContext()));
}

void ContextChangeRequirementController::RegisterToRequirementRefreshNeeded(const IntComparatorRequirementDto&) {
  _gameContextService->RegisterToContextChange({this, &ContextChangeRequirementController::OnContextChanged});
}
void ContextChangeRequirementController::UnregisterFromRequirementRefreshNeeded(const IntComparatorRequirementDto&) {
  if (!_gameContextService) return;
  _gameContextService->UnregisterFromContextChange({this, &ContextChangeRequirementController::OnContextChanged});
}

void EnergyRequirementController::Describe(engine::TypeBuilder& type) {
  type.Class<EnergyRequirementController>("_Game.Core.Requirements.EnergyRequirementController")
      .Base<IRequirementController>();
}

void EnergyRequirementController::OnDependenciesInitialized() {
  _eventDispatcherService = GetService<EventDispatcherService>();
}

void EnergyRequirementController::RegisterToRequirementRefreshNeeded(const IntComparatorRequirementDto&) {
  // One listener serves all the requirements: the first registration adds it, and later ones find
  // the flag set and return.
  if (std::exchange(_registerd, true)) return;
  _eventDispatcherService->AddListener(this, &EnergyRequirementController::OnEnergyUpdated);
}
void EnergyRequirementController::UnregisterFromRequirementRefreshNeeded(const IntComparatorRequirementDto&) {
  // The flag is cleared even when the service is gone. A second call then returns here, and a
  // later registration can add the listener again.
  if (!std::exchange(_registerd, false) || !_eventDispatcherService) return;
  _eventDispatcherService->RemoveListener(this, &EnergyRequirementController::OnEnergyUpdated);
}

void EnergyRequirementController::OnEnergyUpdated(const EnergyUpdatedEvent& event) {
  // Stored before the notice, because a refresh that checks validity compares with this amount.
  _amount = event.Amount;
  NotifyAllRequirementsRefreshNeeded();
}

}  // namespace vantor
