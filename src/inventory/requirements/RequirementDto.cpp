/*
 * Names the fields by which requirement records and groups are read, and turns a group's type from
 * text into the enum once its fields are there. Type-specific records add their own fields to
 * those of the common base.
 */
#include "inventory/requirements/RequirementDto.h"

#include "core/log/ZelLog.h"
#include "engine/types/Describe.h"
#include "inventory/requirements/StaticRequirementController.h"

namespace vantor {

void RequirementDto::Describe(engine::TypeBuilder& type) {
  type.Class<RequirementDto>("Zelkor.Requirements.RequirementDto")
      .Field("requirementId", &RequirementDto::requirementId)
      .Field("requirementType", &RequirementDto::requirementType)
      .Field("redirectionId", &RequirementDto::redirectionId)
      .Field("shouldTrack", &RequirementDto::shouldTrack);
}

// The type is fixed here, because the service finds the controller of an injected record by this
// text alone.
StaticRequirementDto::StaticRequirementDto(std::string requirementId, int value)
    : RequirementDto(std::move(requirementId), StaticRequirementController::REQUIREMENT_TYPE), value(value) {}

void StaticRequirementDto::Describe(engine::TypeBuilder& type) {
  type.Class<StaticRequirementDto>("Zelkor.Requirements.StaticRequirementDto")
      .Base<RequirementDto>()
      .Field("value", &StaticRequirementDto::value);
}

void RequirementGroupDto::Describe(engine::TypeBuilder& type) {
  type.Class<RequirementGroupDto>("Zelkor.Requirements.RequirementGroupDto")
      .Field("groupId", &RequirementGroupDto::groupId)
      .Field("groupType", &RequirementGroupDto::groupType)
      .Field("subItems", &RequirementGroupDto::subItems)
      .Option("Requirement")
      .AfterRead(&RequirementGroupDto::ReadGroupType);
}

void RequirementGroupDto::ReadGroupType() {
  // A group without a type keeps the AND that the member starts with.
  if (groupType.empty()) return;
  const auto parsed = engine::ParseEnum<RequirementGroupType>(groupType, true);
  // A text that can't be parsed leaves an empty optional, which equals neither value, so it ends
  // in the error below and the group stays AND.
  if (parsed == RequirementGroupType::AND || parsed == RequirementGroupType::OR) {
    _groupType = *parsed;
  } else {
    ZelLog::Error("Failed to parse group type: " + groupType);
  }
}

}  // namespace vantor
