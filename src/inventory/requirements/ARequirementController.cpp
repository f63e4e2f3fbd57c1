/*
 * Holds the requirements of one type by id and tells listeners when an answer may have changed.
 * Records may be injected at any time, but answers and listening begin only when all services have
 * started. Each answer carries the moment until which it holds, and GetValidity sets a timer for
 * it. When the timer ends, the refresh event is raised, and whoever then asks again sets the next
 * timer.
 */
#include "inventory/requirements/ARequirementController.h"

#include <algorithm>

#include "backend/clock/OnlineDateService.h"
#include "core/log/ZelLog.h"
#include "core/services/ServicesManagerEvents.h"
#include "engine/base/Waits.h"
#include "engine/types/Describe.h"
#include "inventory/requirements/RequirementsService.h"

namespace vantor {

namespace {

// About 24.8 days. An answer that holds for 30 days, 2,592,000,000 milliseconds, is cut to this
// and refreshed early; the next question then sets a timer for the rest.
constexpr int64_t kLongestDelay = 2'147'483'647;  // milliseconds; then it looks again

}  // namespace

void IRequirementController::Describe(engine::TypeBuilder& type) {
  type.Class<IRequirementController>("Zelkor.Requirements.IRequirementController");
}

void IRequirementController::Initialize(engine::Ref<OnlineDateService> dates,
                                        engine::Ref<RequirementsService> requirements) {
  onlineDateService = std::move(dates);
  requirementsService = std::move(requirements);
  ServicesManagerEvents::OnServicesInitialized().Add(this, &IRequirementController::OnServicesInitialized);
}

void IRequirementController::OnServicesInitialized() {
  OnDependenciesInitialized();
  // Not before: when a service that it needs has failed, it is to be told of the next start.
  ServicesManagerEvents::OnServicesInitialized().Remove(this, &IRequirementController::OnServicesInitialized);
  // Set only after the dependencies were found. Until then GetValidity answers SystemNotReady and
  // doesn't reach the derived class.
  _areDependenciesReady = true;
  _clockChanges =
      onlineDateService->OnTimeUpdated.Subscribe([this](ADateService&) { NotifyAllRequirementsRefreshNeeded(); });
  // Records injected before the start were only stored, so listening to them is made up for here.
  for (const auto& [id, requirement] : requirementsMap) Listen(*requirement, true);
  NotifyAllRequirementsRefreshNeeded();
}

void IRequirementController::NotifyAllRequirementsRefreshNeeded() {
  std::vector<Requirement> requirements;  // listeners may inject more
  for (const auto& [id, requirement] : requirementsMap) requirements.push_back(requirement);
  for (const Requirement& requirement : requirements) NotifyRequirementRefreshNeeded(requirement);
}

void IRequirementController::InjectRequirement(const Requirement& requirement) {
  const std::string& id = requirement->requirementId;
  // The typed controller later casts records to its own class without a check, so one of another
  // class must not get into the map.
  if (!IsOwnRecord(*requirement)) {
    ZelLog::Error("Could not inject requirement " + id + " in requirement controller " + RequirementType());
    return;
  }
  // Fetched before the map entry is replaced, as the listening that began for the old record has
  // to be ended with that same record.
  const Requirement previous = TryGetValue(id);
  requirementsMap.insert_or_assign(id, requirement);
  if (!_areDependenciesReady) return;
  if (previous) Listen(*previous, false);
  Listen(*requirement, true);
  NotifyRequirementRefreshNeeded(requirement);
}

Requirement IRequirementController::TryGetValue(std::string_view requirementId) const {
  const auto found = requirementsMap.find(requirementId);
  return found != requirementsMap.end() ? found->second : nullptr;
}

RequirementValidity IRequirementController::GetValidity(const std::string& requirementId) {
  if (!_areDependenciesReady) return RequirementValidity::SystemNotReady;
  const Requirement requirement = TryGetValue(requirementId);
  if (!requirement) {
    ZelLog::Error("Could not find requirement with id " + requirementId + " in requirement controller " +
                  RequirementType());
    return RequirementValidity::DefaultInvalid;
  }
  RequirementValidity validity = GetRecordValidity(*requirement);
  NotifyRequirementRefreshWhenNeeded(requirement, validity.ValidityTimestamp);
  return validity;
}

// Keeps at most one timer for each id: a new answer replaces the timer of the one before. An entry
// stays after its timer has ended, until the next question or Dispose removes it.
void IRequirementController::NotifyRequirementRefreshWhenNeeded(const Requirement& requirement,
                                                                int64_t validityTimestamp) {
  const std::string& id = requirement->requirementId;
  if (const auto pending = _refreshTimers.find(id); pending != _refreshTimers.end()) {
    // Copied and erased before the cancel, so that code which the cancellation runs finds the map
    // already in order.
    const engine::CancellationTokenSource timer = pending->second;
    _refreshTimers.erase(pending);
    timer.Cancel();
  }
  // Zero or less means that the answer has no end in time, so the old timer goes and no new one
  // comes.
  if (validityTimestamp <= 0) return;
  // A moment that has come already waits for the next frame, or a refresh would lead to a refresh without end.
  const int64_t delay =
      std::clamp<int64_t>(validityTimestamp - onlineDateService->TimestampMillisecondsUtc(), 0, kLongestDelay);
  const engine::CancellationToken token = _refreshTimers.try_emplace(id).first->second.Token();
  RefreshAfter(static_cast<double>(delay) / 1000, requirement, token).Forget();
}

// The requirement and the token are taken by value because the coroutine goes on after its caller
// has returned. It also keeps a record alive that was replaced in the map meanwhile.
engine::Task<> IRequirementController::RefreshAfter(double seconds, Requirement requirement,
                                                    engine::CancellationToken token) {
  co_await engine::Delay(seconds, token);
  NotifyRequirementRefreshNeeded(requirement);
}

void IRequirementController::Dispose() {
  // Still subscribed if the services never started successfully.
  ServicesManagerEvents::OnServicesInitialized().Remove(this, &IRequirementController::OnServicesInitialized);
  _clockChanges.Dispose();
  for (const auto& [id, timer] : std::exchange(_refreshTimers, {})) timer.Cancel();
  // Listening to records begins only with readiness, so before that there is nothing to end.
  if (!_areDependenciesReady) return;
  for (const auto& [id, requirement] : requirementsMap) Listen(*requirement, false);
}

}  // namespace vantor
