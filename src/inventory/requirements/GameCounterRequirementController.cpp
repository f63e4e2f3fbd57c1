/*
 * Answers requirements about finished games from the counters of one shared service.
 * Initialization fetches the service and subscribes to it; a change there asks for a refresh of
 * the requirements, and GetValidity then reads the current numbers. The service must therefore be
 * fetched before validity is asked for or a counter is reset.
 */
#include "inventory/requirements/GameCounterRequirementController.h"

#include "core/services/GetService.h"
#include "engine/types/Describe.h"
#include "inventory/requirements/GamePlayCountersService.h"

namespace vantor {

void AGameCounterRequirementController::OnDependenciesInitialized() {
  _counters = GetService<GamePlayCountersService>();
  // Registering an id that is already there keeps its counts.
  _counters->RegisterCounter(CounterId());
  _counters->RegisterToGameCounterChanged(
      CounterId(), {this, &AGameCounterRequirementController::NotifyAllRequirementsRefreshNeeded});
}

void AGameCounterRequirementController::Dispose() {
  // Disposal may come before initialization, when there is no service yet. The listener is found
  // by equality, so the id and the delegate must be the same as at registration.
  if (_counters) {
    _counters->UnregisterFromGameCounterChanged(
        CounterId(), {this, &AGameCounterRequirementController::NotifyAllRequirementsRefreshNeeded});
  }
  ARequirementController::Dispose();
}

// The service notifies the counter's listeners, so this controller's own requirements are
// refreshed too.
void AGameCounterRequirementController::ResetCounter() { _counters->ResetCounter(CounterId()); }

RequirementValidity AGameCounterRequirementController::GetValidity(const IntComparatorRequirementDto& requirement) {
  const GamePlayCounter* counter = _counters->TryGetCounter(CounterId());
  // Happens, for instance, once the service has been reset and the counter not registered again.
  if (counter == nullptr) return requirement.Refusal("counter_not_found_" + CounterId());
  if (requirement.key == "won") return requirement.GetValidity(counter->NbGamesWon());
  if (requirement.key == "lost") return requirement.GetValidity(counter->NbGamesLost());
  // With 2 games won and 1 lost, "total" compares 3.
  if (requirement.key == "total") return requirement.GetValidity(counter->NbGamesPlayed());
  return requirement.Refusal("unknown_key_" + requirement.key);
}

void LastGameStatusRequirementController::Describe(engine::TypeBuilder& type) {
  type.Class<LastGameStatusRequirementController>("Zelkor.Ads.Requirements.LastGameStatusRequirementController")
      .Base<IRequirementController>();
}

void LastGameStatusRequirementController::OnDependenciesInitialized() {
  _counters = GetService<GamePlayCountersService>();
  // Raised only when the result differs from the one before, so a second win in a row causes no
  // refresh.
  _statusChanged = _counters->OnLastGameStatusChanged.Subscribe(
      this, &LastGameStatusRequirementController::NotifyAllRequirementsRefreshNeeded);
}

void LastGameStatusRequirementController::Dispose() {
  _statusChanged.Dispose();
  ARequirementController::Dispose();
}

RequirementValidity LastGameStatusRequirementController::GetValidity(const IntComparatorRequirementDto& requirement) {
  // The flag starts as false, so "lost" can hold before a game has finished.
  if (requirement.key == "won") return requirement.Answer(_counters->IsLastGameWon());
  if (requirement.key == "lost") return requirement.Answer(!_counters->IsLastGameWon());
  return requirement.Refusal("unknown_key_" + requirement.key);
}

}  // namespace vantor
