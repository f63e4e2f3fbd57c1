/*
 * Keeps the notifications in use, those of the desktop by default, and remembers the one that the
 * player opened last. Open stores it in two forms, as data and as JSON text, and each is taken
 * separately.
 */
#include "meta/notifications/IPlatformNotifications.h"

#include "engine/base/App.h"
#include "engine/types/Json.h"
#include "meta/notifications/DesktopNotifications.h"

namespace vantor {

namespace {

struct NotificationsInUse {
  engine::Ptr<IPlatformNotifications> notifications = engine::New<DesktopNotifications>();
};

engine::Ptr<IPlatformNotifications>& InUse() {
  return engine::App::Current().Static<NotificationsInUse>().notifications;
}

}  // namespace

const engine::Ptr<IPlatformNotifications>& IPlatformNotifications::Current() { return InUse(); }
void IPlatformNotifications::Use(engine::Ptr<IPlatformNotifications> notifications) {
  InUse() = std::move(notifications);
}

std::optional<OpenedNotificationData> IPlatformNotifications::TakeOpenedNotification() {
  // Looks first for a touch that is still waiting to be read. Taking this form leaves the extras
  // in place.
  Update();
  return std::exchange(_opened, std::nullopt);
}

std::string IPlatformNotifications::TakeNotificationExtras() {
  Update();
  return std::exchange(_extras, {});
}

void IPlatformNotifications::Open(OpenedNotificationData notification) {
  engine::JsonWriter extras;
  extras.BeginObject();
  extras.Key("fireTime");
  // Rounded down to whole milliseconds since 1970, the unit that the reader of the extras divides
  // by 1000.
  extras.Int(std::chrono::floor<std::chrono::milliseconds>(notification.FireTime.time_since_epoch()).count());
  extras.Key("data");
  extras.Text(notification.CallbackData);
  extras.EndObject();
  _extras = extras.TakeResult();
  // Moved last, as the extras above still read from it.
  _opened = std::move(notification);
}

}  // namespace vantor
