#pragma once

#include "inventory/requirements/ARequirementController.h"
#include "inventory/requirements/ComparatorRequirementDto.h"

namespace vantor {

class AnalyticsService;
class UserProperties;

// What analytics knows of the player. A property that is missing, or no number, counts as 0.
class IntUserPropertyRequirementController : public ARequirementController<IntComparatorRequirementDto> {
 public:
  static void Describe(engine::TypeBuilder& type);
  std::string RequirementType() const override { return "int_user_property"; }
  using ARequirementController::GetValidity;
  RequirementValidity GetValidity(const IntComparatorRequirementDto& requirement) override;
  void Dispose() override;

 protected:
  void OnDependenciesInitialized() override;

 private:
  void OnUserProperty(const engine::Ptr<UserProperties>&) { NotifyAllRequirementsRefreshNeeded(); }
  engine::Ref<AnalyticsService> _analytics;
  engine::Subscription _userProperty;
};

class StringUserPropertyRequirementController : public ARequirementController<StringComparatorRequirementDto> {
 public:
  static void Describe(engine::TypeBuilder& type);
  std::string RequirementType() const override { return "string_user_property"; }
  using ARequirementController::GetValidity;
  RequirementValidity GetValidity(const StringComparatorRequirementDto& requirement) override;
  void Dispose() override;

 protected:
  void OnDependenciesInitialized() override;

 private:
  void OnUserProperty(const engine::Ptr<UserProperties>&) { NotifyAllRequirementsRefreshNeeded(); }
  engine::Ref<AnalyticsService> _analytics;
  engine::Subscription _userProperty;
};

}  // namespace vantor
