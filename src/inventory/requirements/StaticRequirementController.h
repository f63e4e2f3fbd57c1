#pragma once

#include "inventory/requirements/ARequirementController.h"

namespace vantor {

// Always the same answer. The service's own answers are there as requirements too: "defaultValid" and so on.
class StaticRequirementController : public ARequirementController<StaticRequirementDto> {
 public:
  static constexpr const char* REQUIREMENT_TYPE = "static";
  static void Describe(engine::TypeBuilder& type);

  std::string RequirementType() const override { return REQUIREMENT_TYPE; }
  void Initialize(engine::Ref<OnlineDateService> dates, engine::Ref<RequirementsService> requirements) override;
  using ARequirementController::GetValidity;
  RequirementValidity GetValidity(const StaticRequirementDto& requirement) override {
    return requirement.Answer(requirement.IsValid());
  }
};

}  // namespace vantor
