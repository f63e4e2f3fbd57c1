#include "inventory/requirements/UserPropertyRequirementController.h"

#include <algorithm>

#include "core/services/ServicesManager.h"
#include "core/values/StringExtensions.h"
#include "engine/types/Describe.h"
#include "framework/analytics/AnalyticsObject.h"
#include "framework/analytics/AnalyticsService.h"

namespace vantor {

namespace {

std::optional<std::string_view> FindProperty(const AnalyticsService& analytics, const std::string& key) {
  const auto& properties = analytics.UserProperties()->Parameters();
  const auto found = std::ranges::find(properties, key, &AnalyticsAttribute::key);
  return found != properties.end() ? std::optional<std::string_view>(found->value) : std::nullopt;
}

}  // namespace

void IntUserPropertyRequirementController::Describe(engine::TypeBuilder& type) {
  type.Class<IntUserPropertyRequirementController>("Zelkor.Requirements.IntUserPropertyRequirementController")
      .Base<IRequirementController>();
}

void IntUserPropertyRequirementController::OnDependenciesInitialized() {
  _analytics = ServicesManager::Instance().GetService<AnalyticsService>();
  _userProperty = _analytics->OnUserProperty.Subscribe(this, &IntUserPropertyRequirementController::OnUserProperty);
}

void IntUserPropertyRequirementController::Dispose() {
  ARequirementController::Dispose();
  _userProperty.Dispose();
}

RequirementValidity IntUserPropertyRequirementController::GetValidity(const IntComparatorRequirementDto& requirement) {
  return requirement.GetValidity(
      ParseExactly<int>(FindProperty(*_analytics, requirement.key).value_or("0")).value_or(0));
}

void StringUserPropertyRequirementController::Describe(engine::TypeBuilder& type) {
  type.Class<StringUserPropertyRequirementController>("Zelkor.Requirements.StringUserPropertyRequirementController")
      .Base<IRequirementController>();
}

void StringUserPropertyRequirementController::OnDependenciesInitialized() {
  _analytics = ServicesManager::Instance().GetService<AnalyticsService>();
  _userProperty = _analytics->OnUserProperty.Subscribe(this, &StringUserPropertyRequirementController::OnUserProperty);
}

void StringUserPropertyRequirementController::Dispose() {
  ARequirementController::Dispose();
  _userProperty.Dispose();
}

RequirementValidity StringUserPropertyRequirementController::GetValidity(
    const StringComparatorRequirementDto& requirement) {
  return requirement.GetValidity(FindProperty(*_analytics, requirement.key));
}

}  // namespace vantor
