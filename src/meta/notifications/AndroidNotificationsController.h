/*
 * The controller for Android, which adds a minimum system version to the rule for asking
 * permission.
 */
#pragma once

#include "meta/notifications/ANotificationsController.h"

namespace vantor {

class AndroidNotificationsController : public ANotificationsController {
 public:
  static constexpr int AndroidScheduleLimit = 500;
  // Inclusive: version 33 may ask, 32 may not.
  static constexpr int AndroidMinSdkToRequestPermission = 33;

  explicit AndroidNotificationsController(LocalNotificationsRemoteController remoteController);

 protected:
  bool IsPermissionRequestRequired() const override;

 private:
  engine::Task<NotificationConsentResponse> AskForNotificationsPlatformSpecific() override;
  std::string ScheduleLocalNotification(const Notif& notification, engine::UtcTime fireTime) override;
  std::optional<OpenedNotificationData> TryGetOpenedNotificationData() override;
  void CancelAllLocalNotificationsPlatformSpecific() override;

  // Taken once at construction, so a later IPlatformNotifications::Use doesn't reach a controller
  // that already exists.
  engine::Ptr<IPlatformNotifications> _platform = IPlatformNotifications::Current();
};

}  // namespace vantor
