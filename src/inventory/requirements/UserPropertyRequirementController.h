/*
 * Declares the controllers that judge requirements by the player's analytics properties, on top of
 * a template that holds the subscription and the lookup they share.
 */
#pragma once

#include <optional>

#include "inventory/requirements/ARequirementController.h"
#include "inventory/requirements/ComparatorRequirementDto.h"

namespace vantor {

class AnalyticsService;
class UserProperties;

// Base of types that ask what analytics knows of the player.
template <class T>
class AUserPropertyRequirementController : public ARequirementController<T> {
 public:
  void Dispose() override;

 protected:
  void OnDependenciesInitialized() override;
  // Empty when no property has the key, which leaves it to the derived class what a missing one
  // means.
  std::optional<std::string_view> FindProperty(const std::string& key) const;

 private:
  // Doesn't look at what has changed: any property event refreshes all requirements of this
  // controller. The call needs "this->" because the base depends on T and its members aren't found
  // otherwise.
  void OnUserProperty(const engine::Ptr<UserProperties>&) { this->NotifyAllRequirementsRefreshNeeded(); }
  engine::Ref<AnalyticsService> _analytics;
  engine::Subscription _userProperty;
};

// A property that is missing, or no number, counts as 0.
class IntUserPropertyRequirementController : public AUserPropertyRequirementController<IntComparatorRequirementDto> {
 public:
  static void Describe(engine::TypeBuilder& type);
  std::string RequirementType() const override { return "int_user_property"; }
  using ARequirementController::GetValidity;
  // Declaring this overload would hide those of the base, which is why the using declaration is
  // there.
  RequirementValidity GetValidity(const IntComparatorRequirementDto& requirement) override;
};

class StringUserPropertyRequirementController
    : public AUserPropertyRequirementController<StringComparatorRequirementDto> {
 public:
  static void Describe(engine::TypeBuilder& type);
  std::string RequirementType() const override { return "string_user_property"; }
  using ARequirementController::GetValidity;
  RequirementValidity GetValidity(const StringComparatorRequirementDto& requirement) override;
};

}  // namespace vantor
