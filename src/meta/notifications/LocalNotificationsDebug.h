/*
 * Declares the developer component, in which ShowTestNotif only sets a flag that the registered
 * scheduler reads the next time the player leaves.
 */
#pragma once

#include "engine/scene/Component.h"

namespace vantor {

struct Notif;

// Developer commands for notifications.
class LocalNotificationsDebug : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder& type);
  void OnWake() override;

  void ShowNotifs();
  void ShowTestNotif() { sendTestPushIn10sAfterBackground = true; }

 private:
  void OnServicesInitialized();
  void TestNotificationScheduler(std::vector<Notif>& notifications);

  bool sendTestPushIn10sAfterBackground = false;
};

}  // namespace vantor
