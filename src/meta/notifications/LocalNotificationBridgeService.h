#pragma once

#include "core/services/Service.h"

namespace engine {
class TypeBuilder;
}

namespace vantor {

class LocalNotificationsService;
struct Notif;

// The notifications by which the game calls back a player who has left it. The settings document changes them by their
// ids.
class LocalNotificationBridgeService : public engine::Shared, public IService, public IServiceWithDependencies {
 public:
  static void Describe(engine::TypeBuilder& type);
  std::vector<const engine::TypeInfo*> GetDependencyClasses() const override;
  engine::Task<ServiceInitializationResponse> AsyncInit() override;
  void ResetService() override {}

  void RefreshNotifications();  // in place of all that were registered
  void ScheduleNotifications(std::vector<Notif>& notifications);

 private:
  engine::Ref<LocalNotificationsService> _notificationsServices;
};

}  // namespace vantor
