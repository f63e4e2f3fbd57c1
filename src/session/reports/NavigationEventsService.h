#pragma once

#include <map>
#include <string>

#include "core/services/Service.h"
#include "framework/analytics/AnalyticsContext.h"

namespace vantor {

class AnalyticsObject;
class AnalyticsService;
class SessionTrackerService;

// Reports which menus and popups the player opens, and how long he stays there.
class NavigationEventsService : public engine::Shared, public IService, public IServiceWithDependencies {
 public:
  static void Describe(engine::TypeBuilder& type);

  // Closes the one that was open.
  void OpenMenu(std::string menu, const AnalyticsContext& additionalParams = {});
  void CloseMenu(const std::string& menu);
  void ShowPopup(const std::string& name, const std::string& location);
  void ClosePopup(const std::string& name, const std::string& location);

  std::vector<const engine::TypeInfo*> GetDependencyClasses() const override;
  engine::Task<ServiceInitializationResponse> AsyncInit() override;
  void ResetService() override;

 private:
  float PlayTime();
  void SetEventContext(AnalyticsObject& item);

  engine::Ref<AnalyticsService> _analytics;
  engine::Ref<SessionTrackerService> _sessionTracker;
  std::string _lastOpenedMenuName;
  float _lastOpenedMenuTime = -1;
  std::map<std::string, float> _popupOpenTime;
};

}  // namespace vantor
