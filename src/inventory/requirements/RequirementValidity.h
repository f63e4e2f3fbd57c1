#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "engine/types/Enum.h"

namespace vantor {

ENGINE_ENUM(RequirementGroupType, AND, OR);

// The answer of a requirement, or of a group of them.
struct RequirementValidity {
  static const RequirementValidity SystemNotReady, DefaultInvalid, DefaultValid, NoRequirement;

  std::string RequirementId;  // the requirement that decided, or the reason in a word
  bool IsValid = false;
  int64_t ValidityTimestamp = -1;  // when the answer may change, in milliseconds since 1970 UTC; -1 when nobody knows
  std::string RedirectionId = {};  // where the player could go to fulfil it

  // The answer of the member that decides for the group.
  static RequirementValidity Merge(const std::vector<RequirementValidity>& validities, RequirementGroupType groupType);
  static RequirementValidity AndMerge(const std::vector<RequirementValidity>& validities);
  static RequirementValidity OrMerge(const std::vector<RequirementValidity>& validities);

  // Whether listeners hear of the change. There may be no previous answer.
  static bool AreDifferent(const RequirementValidity* previousValidity, const RequirementValidity& newValidity);
};

}  // namespace vantor
