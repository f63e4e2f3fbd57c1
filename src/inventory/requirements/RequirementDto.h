#pragma once

#include <memory>

#include "inventory/requirements/RequirementValidity.h"

namespace engine {
class TypeBuilder;
}

namespace vantor {

// A requirement: a condition by name. Each type of requirement has a record of its own, and one controller that knows
// what it means.
struct RequirementDto {
  static void Describe(engine::TypeBuilder& type);
  RequirementDto() = default;
  RequirementDto(std::string requirementId, std::string requirementType, std::string redirectionId = {})
      : requirementId(std::move(requirementId)),
        requirementType(std::move(requirementType)),
        redirectionId(std::move(redirectionId)) {}
  virtual ~RequirementDto() = default;

  RequirementValidity Answer(bool isValid, int64_t validityTimestamp = -1) const {
    return {requirementId, isValid, validityTimestamp, redirectionId};
  }
  // Invalid, for a reason that takes the place of the id.
  RequirementValidity Refusal(std::string reason) const { return {std::move(reason), false, -1, redirectionId}; }

  std::string requirementId;
  std::string requirementType;
  std::string redirectionId;
  bool shouldTrack = false;  // whether analytics hears of changes
};
using Requirement = std::shared_ptr<const RequirementDto>;

struct StaticRequirementDto : RequirementDto {
  static void Describe(engine::TypeBuilder& type);
  StaticRequirementDto() = default;
  StaticRequirementDto(std::string requirementId, int value);
  bool IsValid() const { return value > 0; }

  int value = 0;
};

// Members are requirements and other groups.
struct RequirementGroupDto {
  static void Describe(engine::TypeBuilder& type);
  RequirementGroupDto() = default;
  RequirementGroupDto(std::string groupId, std::vector<std::string> subItems, RequirementGroupType groupType)
      : groupId(std::move(groupId)), subItems(std::move(subItems)), _groupType(groupType) {}
  RequirementGroupType GroupType() const { return _groupType; }

  std::string groupId;
  std::string groupType;  // as text
  std::vector<std::string> subItems;

 private:
  void ReadGroupType();
  RequirementGroupType _groupType = RequirementGroupType::AND;
};

}  // namespace vantor
