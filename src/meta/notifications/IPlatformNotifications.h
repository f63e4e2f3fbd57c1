#pragma once

#include <optional>
#include <string>

#include "engine/base/Clock.h"
#include "engine/base/Math.h"
#include "engine/base/Task.h"

namespace vantor {

struct AndroidNotifChannel;

struct PlatformNotification {
  std::string title, text;
  std::string smallIcon, largeIcon;  // may be empty
  engine::Color color;
  bool isLongText = false;
  engine::UtcTime fireTime;  // by the device's clock
  std::string intentData;
};

struct OpenedNotificationData {
  std::string Identifier;
  engine::UtcTime FireTime;
  std::string CallbackData;
};

enum class PermissionAnswer { Granted, Denied, DeniedForGood };

// What the game needs of the platform's notifications.
class IPlatformNotifications : public engine::Shared {
 public:
  // Those of the desktop, unless somebody has others.
  static const engine::Ptr<IPlatformNotifications>& Current();
  static void Use(engine::Ptr<IPlatformNotifications> notifications);

  virtual int SdkVersion() const = 0;  // of the system; 0 for one that isn't Android
  virtual bool HasPermission() const = 0;
  virtual engine::Task<PermissionAnswer> RequestPermission() = 0;

  virtual void RegisterChannel(const AndroidNotifChannel& channel) = 0;
  virtual int SendNotification(PlatformNotification notification) = 0;  // answers its id
  virtual void CancelAllNotifications() = 0;                            // also those that are shown

  // Each tells once of the notification through which the player opened the game. The extras are a JSON text, also for
  // messages that a server pushed, and empty without a notification.
  std::optional<OpenedNotificationData> TakeOpenedNotification();
  std::string TakeNotificationExtras();

 protected:
  void Open(OpenedNotificationData notification);
  void OpenWithExtras(std::string extras) { _extras = std::move(extras); }

 private:
  virtual void Update() {}  // looks whether he has opened one

  std::optional<OpenedNotificationData> _opened;
  std::string _extras;
};

}  // namespace vantor
