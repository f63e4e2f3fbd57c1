/*
 * Links a requirement from the settings to the rating popup. AsyncInit binds the services, listens
 * for changes of the requirement's validity and counts this start in the inventory. Each change
 * leads to ShowWhenValid, which looks up the present validity and asks for the popup if it holds.
 */
#include "meta/prompts/RatingPopupBridgeService.h"

#include "core/async/TasksExtensions.h"
#include "core/services/ServicesManager.h"
#include "engine/types/Describe.h"
#include "inventory/requirements/RequirementsService.h"
#include "inventory/resources/PlayerInventoryService.h"
#include "meta/prompts/RatingPopUpService.h"

namespace vantor {

namespace {

constexpr const char* kRequirement = "rating_popup";
constexpr const char* kStarts = "rating_popup_times_shown";

}  // namespace

void RatingPopupBridgeService::Describe(engine::TypeBuilder& type) {
  type.Class<RatingPopupBridgeService>("Rating.RatingPopupBridgeService").Base<IService>();
}

std::vector<const engine::TypeInfo*> RatingPopupBridgeService::GetDependencyClasses() const {
  return ServiceTypes<RatingPopUpService, RequirementsService, PlayerInventoryService>();
}

engine::Task<ServiceInitializationResponse> RatingPopupBridgeService::AsyncInit() {
  BindService(_ratingPopUpService);
  BindService(_requirementsService);
  BindService(_inventoryService);
  _validityChange = _requirementsService->RegisterToValidityChange(
      kRequirement, {this, [this](const std::string&, const RequirementValidity&) { ShowWhenValid(); }});
  // Comes after the registration, so that a change brought about by this very start is heard.
  _inventoryService->AddQuantity(kStarts, 1);
  co_return ServiceInitializationResponse::Success;
}

void RatingPopupBridgeService::ShowWhenValid() {
  // The callback comes for a change in either direction, so a requirement that has just become
  // invalid ends here.
  if (!_requirementsService->GetValidity(kRequirement).IsValid) return;
  // Nobody waits for the answer, so a failure is passed to LogTaskException. Repeated calls do no
  // harm: RatingPopUpService asks once in a session.
  _ratingPopUpService->ShowRatePopUp("Chapter 2 Unlocked").Forget(LogTaskException);
}

}  // namespace vantor
