/*
 * Fills in the platform steps that the base controller leaves open, by passing them to the
 * platform's notifications. The constructor registers the channel, so that it is known before this
 * controller sends anything. Permission answers become a consent response, whose details tell a
 * plain refusal from a final one.
 */
#include "meta/notifications/AndroidNotificationsController.h"

#include "meta/notifications/LocalNotificationsSettings.h"

namespace vantor {

AndroidNotificationsController::AndroidNotificationsController(LocalNotificationsRemoteController remoteController)
    : ANotificationsController(std::move(remoteController), AndroidScheduleLimit) {
  // The default member initialiser has set _platform before this body runs, so it can be used here
  // already.
  _platform->RegisterChannel(LocalNotificationsSettings::Instance()->notifChannel);
}

bool AndroidNotificationsController::IsPermissionRequestRequired() const {
  // Both conditions must hold. A platform that isn't Android reports version 0 and so never
  // requires the question, whatever the base says.
  return ANotificationsController::IsPermissionRequestRequired() &&
         _platform->SdkVersion() >= AndroidMinSdkToRequestPermission;
}

engine::Task<NotificationConsentResponse> AndroidNotificationsController::AskForNotificationsPlatformSpecific() {
  // A permission that is already there is answered at once, without a request to the platform.
  if (_platform->HasPermission()) co_return {.Granted = true};
  switch (co_await _platform->RequestPermission()) {
    case PermissionAnswer::Granted:
      co_return {.Granted = true};
    case PermissionAnswer::DeniedForGood:
      co_return {.Details = "deny_dont-ask"};
    default:
      co_return {.Details = "deny_regular"};
  }
}

std::string AndroidNotificationsController::ScheduleLocalNotification(const Notif& notification,
                                                                      engine::UtcTime fireTime) {
  const std::string& data = notification.callbackData;
  // The platform numbers notifications with an int, while the base expects text, so 7 is returned
  // as "7". Empty callback data is replaced by "default", so the intent data is never empty.
  return std::to_string(_platform->SendNotification({.title = notification.TitleOrDefault(),
                                                     .text = notification.message,
                                                     .smallIcon = notification.smallIcon,
                                                     .largeIcon = notification.largeIcon,
                                                     .color = notification.color,
                                                     .isLongText = notification.multiLine,
                                                     .fireTime = fireTime,
                                                     .intentData = data.empty() ? "default" : data}));
}

std::optional<OpenedNotificationData> AndroidNotificationsController::TryGetOpenedNotificationData() {
  return _platform->TakeOpenedNotification();
}

void AndroidNotificationsController::CancelAllLocalNotificationsPlatformSpecific() {
  _platform->CancelAllNotifications();
}

}  // namespace vantor
