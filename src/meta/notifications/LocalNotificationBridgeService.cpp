/*
 * Supplies the notifications that call the player back, from a fixed table, and asks for the
 * permission to show them. AsyncInit binds LocalNotificationsService, starts the question and
 * registers ScheduleNotifications, so the service has to be up first, which GetDependencyClasses
 * asks for. The table is read later, when the player leaves and the service runs its schedulers.
 */
#include "meta/notifications/LocalNotificationBridgeService.h"

#include "core/async/TasksExtensions.h"
#include "core/services/ServicesManager.h"
#include "engine/types/Describe.h"
#include "meta/notifications/LocalNotificationsService.h"

namespace vantor {

namespace {

constexpr const char* kMessage = "Play Vantor 🚂";

constexpr struct {
  // Becomes the notification's callbackData, by which the settings document finds it, so a changed
  // id no longer matches the document's entries.
  const char* id;
  int hours;  // after the player has left
  const char* title;
} kNotifications[] = {
    {"oneDay", 23, "Alert: Enemy scouts spotted on the tracks! 🚨"},
    {"oneAndHalfDay", 35, "Prepare your defenses: More hostiles are approaching! ⚔️"},
    {"twoDay", 48, "Critical Update: The train is under heavy attack! 🚆"},
    {"threeDay", 72, "All-out battle: No frills, just pure defense! 🔥"},
    {"oneWeek", 168, "After a grueling week, your vantor still stands strong! 🛡️"},
    {"midDay", 8, "Can you secure the enemy's secret supply cache? 💰"},
};

}  // namespace

void LocalNotificationBridgeService::Describe(engine::TypeBuilder& type) {
  type.Class<LocalNotificationBridgeService>("LocalNotifications.LocalNotificationBridgeService").Base<IService>();
}

std::vector<const engine::TypeInfo*> LocalNotificationBridgeService::GetDependencyClasses() const {
  return ServiceTypes<LocalNotificationsService>();
}

engine::Task<ServiceInitializationResponse> LocalNotificationBridgeService::AsyncInit() {
  BindService(_notificationsServices);
  // Not awaited: the start goes on while the player answers, and an exception ends up in the log.
  _notificationsServices->AskForNotificationsAsync().Forget(LogTaskException);
  RefreshNotifications();
  co_return ServiceInitializationResponse::Success;
}

void LocalNotificationBridgeService::RefreshNotifications() {
  // Reset first, or a repeated call would have the whole table scheduled twice.
  _notificationsServices->ResetAllActionsOnApplicationClose();
  _notificationsServices->AddNotificationScheduler({this, &LocalNotificationBridgeService::ScheduleNotifications});
}

void LocalNotificationBridgeService::ScheduleNotifications(std::vector<Notif>& notifications) {
  for (const auto& [id, hours, title] : kNotifications) {
    notifications.emplace_back(hours, TIME_UNITS::Hours, title, kMessage, id);
  }
}

}  // namespace vantor
