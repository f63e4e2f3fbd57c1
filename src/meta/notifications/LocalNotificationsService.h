#pragma once

#include "core/services/Service.h"
#include "meta/notifications/ANotificationsController.h"

namespace vantor {

class LocalNotificationsDebug;

// Notifications that the device shows while the player is away. Whoever has some registers a scheduler, which is asked
// each time he leaves; all of them go when he returns.
//
//   _notifications->AddNotificationScheduler({this, &Harvest::ScheduleNotifications});
class LocalNotificationsService : public engine::Shared,
                                  public IService,
                                  public IServiceWithDependencies,
                                  public IServiceTimeoutOverride,
                                  public IUserInteractiveService {
 public:
  static void Describe(engine::TypeBuilder& type);
  std::vector<const engine::TypeInfo*> GetDependencyClasses() const override;
  int InitTimeoutDelay() const override { return -1; }
  engine::Task<ServiceInitializationResponse> AsyncInit() override;
  void ResetService() override;

  void AddNotificationScheduler(NotificationScheduler scheduler) {
    _controller->AddNotificationScheduler(std::move(scheduler));
  }
  void ResetAllActionsOnApplicationClose() { _controller->ResetActions(); }

  // Asks the player for the permission, unless he has answered. Analytics is told where that was.
  engine::Task<> AskForNotificationsAsync(std::optional<std::string> locationOfAsk = {}) {
    return _controller->AskForNotificationsAsync(std::move(locationOfAsk));
  }
  engine::Event<void(bool)> OnNotificationsSettingsChanged;  // whether he allows them
  // The player came through this notification.
  engine::Event<void(const std::string&)> OnAppLaunchedFromNotification;

  // What would be scheduled now, and the same as a text for developers.
  std::vector<Notif> GetNotificationToSchedule() const { return _controller->GetNotificationsToSchedule(); }
  std::string ShowNotifs() const { return _controller->GetNotificationsInfoString(); }

 private:
  void OnServicesInitialized();
  void OnFocusChanged(bool hasFocus);
  void PerformResumeActions();
  void NotifyNotificationsSettingsChanged(bool accepted);
  void NotifyAppLaunchedFromNotification(const std::string& callbackData);

  engine::Ptr<ANotificationsController> _controller;
  engine::Ref<LocalNotificationsDebug> _debug;
  engine::Subscription _focusChanged;
  bool _hasPerformedResumeActions = false;
};

}  // namespace vantor
