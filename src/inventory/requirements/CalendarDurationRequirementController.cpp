/*
 * Answers requirements that count calendar time from a starting moment. The start is either the
 * last occurrence of something, which can be kept in the local cache, or the install date.
 * GetCycleStartDate supplies it on the requirement's own clock, and the requirement then works out
 * its validity with the date service.
 */
#include "inventory/requirements/CalendarDurationRequirementController.h"

#include <algorithm>

#include "backend/clock/OnlineDateService.h"
#include "core/services/GetService.h"
#include "engine/base/App.h"
#include "engine/types/Describe.h"
#include "framework/storage/DataCacheLocal.h"
#include "session/tracker/SessionTrackerService.h"

namespace vantor {

using engine::LocalTime;

void ACalendarDurationRequirementController::OnDependenciesInitialized() {
  const std::string key = LastOccurenceDateCacheKey();
  // Without a key nothing is stored, and the date stays unset until OnNewOccurence is called.
  if (key.empty()) return;
  const auto stored = GetService<DataCacheLocal>();
  // A clock that was wrong may have stored a time that is still to come, for which nobody shall wait.
  const int64_t now = onlineDateService->TimestampMillisecondsUtc();
  // With 5000 stored and 3000 as the present, 3000 is written back and then read below. A negative
  // value is left in the store but counts as 0.
  if (stored->GetLong(key) > now) stored->SetLong(key, now);
  _lastOccurenceDate = ADateService::GetDateAtTimestampMillisecondsUtc(std::max<int64_t>(stored->GetLong(key), 0));
}

// The date is set and stored before the refresh is announced, so a listener that asks at once gets
// an answer from the new start. Without a key it lasts only as long as this controller.
void ACalendarDurationRequirementController::OnNewOccurence() {
  _lastOccurenceDate = onlineDateService->UtcNow();
  if (const std::string key = LastOccurenceDateCacheKey(); !key.empty()) {
    GetService<DataCacheLocal>()->SetLong(key, ADateService::GetTimestampMillisecondsForDateUtc(*_lastOccurenceDate));
  }
  NotifyAllRequirementsRefreshNeeded();
}

RequirementValidity ACalendarDurationRequirementController::GetValidity(
    const CalendarDurationComparatorRequirementDto& requirement) {
  return requirement.GetValidity(GetCycleStartDate(requirement), *onlineDateService);
}

LocalTime ACalendarDurationRequirementController::GetCycleStartDate(
    const CalendarDurationComparatorRequirementDto& requirement) {
  // Nothing has occurred yet, so the requirement's own start date counts. It is returned as it is,
  // while an occurrence is kept in UTC and has to be converted.
  if (!_lastOccurenceDate) return requirement.StartDate();
  return requirement.OnItsClock(*_lastOccurenceDate);
}

void CalendarDurationRequirementController::Describe(engine::TypeBuilder& type) {
  type.Class<CalendarDurationRequirementController>("Zelkor.Requirements.CalendarDurationRequirementController")
      .Base<IRequirementController>();
}

void CalendarTimeSinceInstallRequirementController::Describe(engine::TypeBuilder& type) {
  type.Class<CalendarTimeSinceInstallRequirementController>(
          "Zelkor.SessionTracker.Controllers.CalendarTimeSinceInstallRequirementController")
      .Base<IRequirementController>();
}

void CalendarTimeSinceInstallRequirementController::OnDependenciesInitialized() {
  _sessionTracker = &*GetService<SessionTrackerService>();
}

// The install date takes the place of an occurrence, so this cycle never starts anew through
// OnNewOccurence. It is in UTC too and needs the same conversion.
LocalTime CalendarTimeSinceInstallRequirementController::GetCycleStartDate(
    const CalendarDurationComparatorRequirementDto& requirement) {
  return requirement.OnItsClock(_sessionTracker->GetInstallDateUtc());
}

}  // namespace vantor
