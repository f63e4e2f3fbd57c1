#include "session/reports/NavigationEventsService.h"

#include "core/services/ServicesManager.h"
#include "engine/types/Describe.h"
#include "framework/analytics/AnalyticsObject.h"
#include "framework/analytics/AnalyticsService.h"
#include "session/tracker/SessionTrackerService.h"

namespace vantor {

void NavigationEventsService::Describe(engine::TypeBuilder& type) {
  type.Class<NavigationEventsService>("Zelkor.Analytics.NavigationEventsService").Base<IService>();
}

std::vector<const engine::TypeInfo*> NavigationEventsService::GetDependencyClasses() const {
  return ServiceTypes<AnalyticsService, SessionTrackerService>();
}

engine::Task<ServiceInitializationResponse> NavigationEventsService::AsyncInit() {
  BindService(_analytics);
  BindService(_sessionTracker);
  _analytics->AddEventContextSetter("NavigationEventsService", {this, &NavigationEventsService::SetEventContext});
  co_return ServiceInitializationResponse::Success;
}

void NavigationEventsService::ResetService() {
  _lastOpenedMenuName.clear();
  _lastOpenedMenuTime = -1;
  _popupOpenTime.clear();
}

float NavigationEventsService::PlayTime() { return static_cast<float>(_sessionTracker->GetTotalPlayTime()); }

void NavigationEventsService::OpenMenu(std::string menu, const AnalyticsContext& additionalParams) {
  if (!_lastOpenedMenuName.empty()) CloseMenu(_lastOpenedMenuName);
  _lastOpenedMenuName = std::move(menu);
  _lastOpenedMenuTime = PlayTime();
  _analytics->SendEvent("open menu", additionalParams);
}

// It stays the last one, and what is told of later events goes with it.
void NavigationEventsService::CloseMenu(const std::string& menu) {
  const float time = PlayTime() - _lastOpenedMenuTime;
  _analytics->SendEvent("close menu", time, {{"time", time}, {"item_id", menu}});
}

void NavigationEventsService::ShowPopup(const std::string& name, const std::string& location) {
  _popupOpenTime[name] = PlayTime();
  _analytics->SendEvent("show popup", {{"popup", name}, {"location", location}});
}

void NavigationEventsService::ClosePopup(const std::string& name, const std::string& location) {
  const auto shown = _popupOpenTime.extract(name);
  const float time = shown ? PlayTime() - shown.mapped() : -1;
  _analytics->SendEvent("close popup", {{"popup", name}, {"location", location}, {"time", time}});
}

void NavigationEventsService::SetEventContext(AnalyticsObject& item) {
  if (!_lastOpenedMenuName.empty()) AddParameter(item.Parameters(), "menu", _lastOpenedMenuName);
}

}  // namespace vantor
