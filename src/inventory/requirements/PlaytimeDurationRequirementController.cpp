/*
 * Measures the play time since OnNewOccurence was last called and lets the requirement's own
 * comparison turn it into an answer. Two marks are kept, one in seconds of this run and one of the
 * total play time; a type that names a cache key also has the second one stored. Both are first
 * set on initialization, and an elapsed time is the present count less its mark.
 */
#include "inventory/requirements/PlaytimeDurationRequirementController.h"

#include <cmath>

#include "backend/clock/OnlineDateService.h"
#include "core/services/GetService.h"
#include "engine/types/Describe.h"
#include "framework/storage/DataCacheLocal.h"
#include "framework/time/GameTimerService.h"
#include "session/tracker/SessionTrackerService.h"

namespace vantor {

void APlaytimeDurationRequirementController::OnDependenciesInitialized() {
  _gameTimer = GetService<GameTimerService>();
  _sessionTracker = GetService<SessionTrackerService>();
  _lastOccurencePlaytime = _gameTimer->GetPlaytimeSinceStartup();
  if (const std::string key = LastOccurenceTotalPlaytimeCacheKey(); !key.empty()) {
    const auto stored = GetService<DataCacheLocal>();
    // Another player of this device may have played longer than this one.
    const int now = _sessionTracker->GetTotalPlayTime();
    // A stored 900 against a total of 300 would make the elapsed time minus 600 seconds, so the
    // mark is lowered to 300 and counting begins at 0.
    if (stored->GetInt(key) > now) stored->SetInt(key, now);
    _lastOccurenceTotalPlaytime = stored->GetInt(key);
  }
}

void APlaytimeDurationRequirementController::OnNewOccurence() {
  _lastOccurencePlaytime = _gameTimer->GetPlaytimeSinceStartup();
  _lastOccurenceTotalPlaytime = _sessionTracker->GetTotalPlayTime();
  if (const std::string key = LastOccurenceTotalPlaytimeCacheKey(); !key.empty()) {
    GetService<DataCacheLocal>()->SetInt(key, _lastOccurenceTotalPlaytime);
  }
  // Comes last, because the new answers are worked out from both marks.
  NotifyAllRequirementsRefreshNeeded();
}

std::optional<int64_t> APlaytimeDurationRequirementController::TryGetTimeElapsedMs(
    const PlaytimeDurationComparatorRequirementDto& requirement) {
  if (requirement.key == "session_playtime") {
    // The cast drops fractions of a second before the step to milliseconds: 300.9 seconds give
    // 300000.
    return static_cast<int64_t>(_gameTimer->GetPlaytimeSinceStartup() - _lastOccurencePlaytime) * 1000;
  }
  if (requirement.key == "total_playtime") {
    // Widened before the arithmetic, since from 2147484 seconds on, about 25 days, the product no
    // longer fits 32 bits.
    return (int64_t{_sessionTracker->GetTotalPlayTime()} - _lastOccurenceTotalPlaytime) * 1000;
  }
  return std::nullopt;
}

RequirementValidity APlaytimeDurationRequirementController::GetValidity(
    const PlaytimeDurationComparatorRequirementDto& requirement) {
  const auto elapsed = TryGetTimeElapsedMs(requirement);
  if (!elapsed) return requirement.Refusal("unknown_key_" + requirement.key);
  return requirement.GetValidity(*elapsed, onlineDateService->TimestampMillisecondsUtc());
}

void PlaytimeDurationRequirementController::Describe(engine::TypeBuilder& type) {
  type.Class<PlaytimeDurationRequirementController>(
          "Zelkor.SessionTracker.Controllers.PlaytimeDurationRequirementController")
      .Base<IRequirementController>();
}

}  // namespace vantor
