/*
 * Answers requirements about user properties from what the analytics service holds at that moment.
 * Both controllers look a property up by key through the shared template and leave the comparison
 * to the requirement itself. A subscription to property changes asks for a refresh of the
 * requirements.
 */
#include "inventory/requirements/UserPropertyRequirementController.h"

#include <algorithm>

#include "core/services/GetService.h"
#include "core/values/StringExtensions.h"
#include "engine/types/Describe.h"
#include "framework/analytics/AnalyticsObject.h"
#include "framework/analytics/AnalyticsService.h"

namespace vantor {

template <class T>
void AUserPropertyRequirementController<T>::OnDependenciesInitialized() {
  // FindProperty uses this reference without a check, so no requirement may be evaluated before
  // this has run.
  _analytics = GetService<AnalyticsService>();
  _userProperty = _analytics->OnUserProperty.Subscribe(this, &AUserPropertyRequirementController::OnUserProperty);
}

template <class T>
void AUserPropertyRequirementController<T>::Dispose() {
  ARequirementController<T>::Dispose();
  _userProperty.Dispose();
}

// Searches from the front, so the first attribute with the key wins. The view doesn't own its text
// and should be used up before the properties change.
template <class T>
std::optional<std::string_view> AUserPropertyRequirementController<T>::FindProperty(const std::string& key) const {
  const auto& properties = _analytics->UserProperties()->Parameters();
  const auto found = std::ranges::find(properties, key, &AnalyticsAttribute::key);
  return found != properties.end() ? std::optional<std::string_view>(found->value) : std::nullopt;
}

void IntUserPropertyRequirementController::Describe(engine::TypeBuilder& type) {
  type.Class<IntUserPropertyRequirementController>("Zelkor.Requirements.IntUserPropertyRequirementController")
      .Base<IRequirementController>();
}

RequirementValidity IntUserPropertyRequirementController::GetValidity(const IntComparatorRequirementDto& requirement) {
  // The inner fallback is for a missing property, the outer one for text that doesn't parse: "12"
  // is compared as 12, "abc" as 0.
  return requirement.GetValidity(ParseExactly<int>(FindProperty(requirement.key).value_or("0")).value_or(0));
}

void StringUserPropertyRequirementController::Describe(engine::TypeBuilder& type) {
  type.Class<StringUserPropertyRequirementController>("Zelkor.Requirements.StringUserPropertyRequirementController")
      .Base<IRequirementController>();
}

RequirementValidity StringUserPropertyRequirementController::GetValidity(
    const StringComparatorRequirementDto& requirement) {
  // The optional is passed on as it is, so the requirement can tell a missing property from an
  // empty one.
  return requirement.GetValidity(FindProperty(requirement.key));
}

// The template's methods are defined in this source file, so each requirement type that uses them
// needs an instantiation here, or its users won't link.
template class AUserPropertyRequirementController<IntComparatorRequirementDto>;
template class AUserPropertyRequirementController<StringComparatorRequirementDto>;

}  // namespace vantor
