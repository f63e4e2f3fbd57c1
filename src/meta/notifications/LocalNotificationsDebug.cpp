/*
 * Lets developers log what would be scheduled and send themselves a test notification. The
 * component waits until the services are initialized and then registers its scheduler with
 * LocalNotificationsService. The scheduler adds nothing until ShowTestNotif or the exposed field
 * has set the flag.
 */
#include "meta/notifications/LocalNotificationsDebug.h"

#include "backend/clock/OnlineDateService.h"
#include "core/log/ZelLog.h"
#include "core/services/GetService.h"
#include "core/services/ServicesManagerEvents.h"
#include "engine/scene/Scene.h"
#include "engine/types/Describe.h"
#include "meta/notifications/LocalNotificationsService.h"

namespace vantor {

void LocalNotificationsDebug::Describe(engine::TypeBuilder& type) {
  type.Class<LocalNotificationsDebug>("Zelkor.LocalNotifications.LocalNotificationsDebug")
      .Base<Component>()
      .Option("ExposeClass")
      .Field("sendTestPushIn10sAfterBackground", &LocalNotificationsDebug::sendTestPushIn10sAfterBackground)
      .Option("ExposeField")
      .Operation("ShowNotifs", &LocalNotificationsDebug::ShowNotifs)
      .Option("ExposeMethod")
      .Operation("ShowTestNotif", &LocalNotificationsDebug::ShowTestNotif)
      .Option("ExposeMethod");
}

void LocalNotificationsDebug::OnWake() {
  // Kept across scene changes, until LocalNotificationsService::ResetService destroys the object.
  engine::SceneWorld::Current().KeepForever(Owner());
  ServicesManagerEvents::OnServicesInitialized().Add(this, &LocalNotificationsDebug::OnServicesInitialized);
}

void LocalNotificationsDebug::OnServicesInitialized() {
  // Taken off at the first call, so that a later initialization doesn't register the scheduler a
  // second time.
  ServicesManagerEvents::OnServicesInitialized().Remove(this, &LocalNotificationsDebug::OnServicesInitialized);
  GetService<LocalNotificationsService>()->AddNotificationScheduler(
      {this, &LocalNotificationsDebug::TestNotificationScheduler});
}

void LocalNotificationsDebug::ShowNotifs() {
  ZEL_LOG(INFO, "Show Local Notifications done: " + GetService<LocalNotificationsService>()->ShowNotifs());
}

void LocalNotificationsDebug::TestNotificationScheduler(std::vector<Notif>& notifications) {
  // The flag isn't cleared here, so once set it brings a test notification at each leaving.
  if (!sendTestPushIn10sAfterBackground) return;
  Notif& test =
      notifications.emplace_back(10, TIME_UNITS::Seconds, "Test Notification!", "", "test-notif-callback-data");
  test.multiLine = true;
  // Filled in after the construction, because the text quotes the notification's own trigger date,
  // ten seconds after the leaving.
  test.message = "This is a test notification.\nSchedule time: " + DateText(GetService<OnlineDateService>()->Now()) +
                 "\nDelivery time: " + DateText(test.GetTriggerDate());
  // Analytics reports this location when the notification is opened.
  test.metadata = NotificationMetadata{{{"location", "in-game_editor"}}};
  ZEL_LOG(INFO, "Test notification is now scheduled.");
}

}  // namespace vantor
