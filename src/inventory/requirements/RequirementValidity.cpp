/*
 * Merges the answers of a group's members into one by picking the member that decides, so the
 * group also takes over that member's reason, moment and redirection. AND and OR differ in which
 * member wins; both walk the list once, and the order of members can matter.
 */
#include "inventory/requirements/RequirementValidity.h"

#include "engine/base/Error.h"

namespace vantor {

const RequirementValidity RequirementValidity::SystemNotReady{"systemNotReady", false};
const RequirementValidity RequirementValidity::DefaultInvalid{"defaultInvalid", false};
const RequirementValidity RequirementValidity::DefaultValid{"defaultValid", true};
const RequirementValidity RequirementValidity::NoRequirement{"noRequirement", true};

RequirementValidity RequirementValidity::Merge(const std::vector<RequirementValidity>& validities,
                                               RequirementGroupType groupType) {
  switch (groupType) {
    case RequirementGroupType::AND:
      return AndMerge(validities);
    case RequirementGroupType::OR:
      return OrMerge(validities);
  }
  throw engine::ArgumentOutOfRangeError("groupType");
}

// Moments are compared as they are: a -1 counts as earlier than any other.
RequirementValidity RequirementValidity::AndMerge(const std::vector<RequirementValidity>& validities) {
  // The starting value is valid with moment -1, so the first member replaces it in any case, and
  // an empty list yields DefaultValid.
  const RequirementValidity* result = &DefaultValid;
  for (const RequirementValidity& next : validities) {
    const int64_t moment = result->ValidityTimestamp, nextMoment = next.ValidityTimestamp;
    // A valid result gives way to an invalid member or to an earlier moment: 5000 then 3000 gives
    // 3000. An invalid one gives way just to invalid members, with a later moment or -1: 1000, -1,
    // 2000 ends at 2000, but 1000, 2000, -1 ends at -1.
    const bool decides = result->IsValid ? !next.IsValid || moment < 0 || nextMoment < moment
                                         : !next.IsValid && (nextMoment < 0 || nextMoment > moment);
    if (decides) result = &next;
  }
  return *result;
}

RequirementValidity RequirementValidity::OrMerge(const std::vector<RequirementValidity>& validities) {
  const RequirementValidity* result = &DefaultInvalid;
  for (const RequirementValidity& next : validities) {
    const int64_t moment = result->ValidityTimestamp, nextMoment = next.ValidityTimestamp;
    // A valid result gives way to valid members that last longer or have no known end. The
    // starting DefaultInvalid is known by its id and yields to whatever comes first; after that,
    // an invalid -1 stays against an invalid 2000.
    const bool decides = result->IsValid ? next.IsValid && (nextMoment < 0 || nextMoment > moment)
                                         : next.IsValid || result->RequirementId == DefaultInvalid.RequirementId ||
                                               (moment >= 0 && nextMoment > moment);
    if (decides) result = &next;
  }
  return *result;
}

bool RequirementValidity::AreDifferent(const RequirementValidity* previousValidity,
                                       const RequirementValidity& newValidity) {
  // A new reason or redirection alone is no change.
  return previousValidity == nullptr || previousValidity->IsValid != newValidity.IsValid ||
         previousValidity->ValidityTimestamp != newValidity.ValidityTimestamp;
}

}  // namespace vantor
