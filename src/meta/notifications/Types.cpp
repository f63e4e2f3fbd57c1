/*
 * Adds the notification classes to the current type registry, which has to happen before anything
 * looks them up there.
 */
#include "engine/types/Type.h"
#include "meta/notifications/AnalyticsNotificationService.h"
#include "meta/notifications/LocalNotificationBridgeService.h"
#include "meta/notifications/LocalNotificationsDebug.h"
#include "meta/notifications/LocalNotificationsService.h"
#include "meta/notifications/LocalNotificationsSettings.h"

namespace vantor {

void RegisterMetaNotificationsTypes() {
  engine::TypeRegistry::Current()
      .Add<AnalyticsNotificationService, LocalNotificationsService, LocalNotificationsSettings, LocalNotificationsDebug,
           LocalNotificationBridgeService>();
}

}  // namespace vantor
