/*
 * Tells whether a requirement id is on a stored list of entries that may each run out. The list is
 * taken from the data cache at initialization, and GetValidity looks for an entry with the wanted
 * id that is still running. The end of that entry is passed on as the moment when the answer
 * changes.
 */
#include "inventory/requirements/OnlineRequirementController.h"

#include <algorithm>

#include "backend/clock/OnlineDateService.h"
#include "core/log/ZelLog.h"
#include "core/services/GetService.h"
#include "engine/base/Format.h"
#include "engine/types/Describe.h"
#include "framework/time/IsoDate.h"
#include "player/store/DataCache.h"

namespace vantor {

void OnlineRequirementDto::Describe(engine::TypeBuilder& type) {
  type.Class<OnlineRequirementDto>("Zelkor.Requirements.OnlineRequirementDto")
      .Field("requirementId", &OnlineRequirementDto::requirementId)
      .Field("validUntil", &OnlineRequirementDto::validUntil)
      .AfterRead(&OnlineRequirementDto::ParseValidUntil);
}

void OnlineRequirementDto::ParseValidUntil() {
  if (validUntil.empty()) return;
  // Read as UTC, so its ticks can be taken over as a UTC time without an offset.
  if (const auto date = ParseIsoDate(validUntil, true)) {
    _validUntil = engine::UtcTime(date->time_since_epoch());
  } else {
    ZelLog::Error("Could not parse validUntil date for requirement " + requirementId + " with value " + validUntil +
                  ". Defaulting to DateTime.MinValue.");
  }
}

void OnlineRequirementsKeyAuthority::Describe(engine::TypeBuilder& type) {
  type.Class<OnlineRequirementsKeyAuthority>("Zelkor.Requirements.ServerPatchKeyAuthority")
      .Base<ADataCacheReadOnlyKeySpecifier>();
}

KeyComparerEntry OnlineRequirementsKeyAuthority::GetReadOnlyKey() const {
  // Names the same key the controller loads its list from, so both follow the one constant.
  return {OnlineRequirementController::ONLINE_REQUIREMENTS_KEY, OverrideAuthorityType::SERVER_AUTHORITY, nullptr, true};
}

void OnlineRequirementController::Describe(engine::TypeBuilder& type) {
  type.Class<OnlineRequirementController>("Zelkor.Requirements.OnlineRequirementController")
      .Base<IRequirementController>();
}

void OnlineRequirementController::OnDependenciesInitialized() {
  using List = std::vector<OnlineRequirementDto>;
  const auto stored = GetService<DataCache>()->GetObject<List>(ONLINE_REQUIREMENTS_KEY);
  // This is a copy, which doesn't follow later changes in the cache by itself. With nothing
  // stored, the list is left as it was.
  if (stored) _onlineRequirements = *stored;
}

RequirementValidity OnlineRequirementController::GetValidity(const StringComparatorRequirementDto& requirement) {
  const engine::UtcTime now = onlineDateService->UtcNow();
  // An entry without an end doesn't run out; one with an end no longer counts at that very moment.
  // Entries that have run out are passed over, so a later one with the same id can still be found.
  const auto entry = std::ranges::find_if(_onlineRequirements, [&](const OnlineRequirementDto& candidate) {
    return candidate.requirementId == requirement.value && (!candidate.ValidUntil() || *candidate.ValidUntil() > now);
  });
  const bool exists = entry != _onlineRequirements.end();
  // If the entry runs until 18:00, "=" is true and "!=" false until then, and both name 18:00 as
  // the change. Without an entry or an end there is no such moment, hence -1.
  const int64_t change =
      exists && entry->ValidUntil() ? ADateService::GetTimestampMillisecondsForDateUtc(*entry->ValidUntil()) : -1;
  switch (requirement.Comparator()) {
    case Comparator::EQUAL:
    // Means the same as EQUAL here: ids are compared whole, not searched for a part.
    case Comparator::CONTAINS:
      return requirement.Answer(exists, change);
    case Comparator::NOT_EQUAL:
    case Comparator::DOES_NOT_CONTAIN:
      return requirement.Answer(!exists, change);
    // An id can't be greater or less, so these comparators, and NONE, are logged and answered with
    // false.
    default:
      ZelLog::Error(
          engine::Format("Comparator {0} is not supported for online requirements. RequirementId: {1}, Value: {2}",
                         engine::EnumText(requirement.Comparator()), requirement.requirementId, requirement.value));
      return requirement.Answer(false);
  }
}

}  // namespace vantor
