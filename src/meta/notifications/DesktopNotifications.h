#pragma once

#include <map>

#include "engine/base/Cancellation.h"
#include "meta/notifications/IPlatformNotifications.h"

namespace vantor {

class SessionBus;

// Notifications on a Linux desktop. Nobody keeps them for a program that has ended, so they come only while the game
// runs in the background. A touch on one brings it back to the front.
class DesktopNotifications : public IPlatformNotifications {
 public:
  DesktopNotifications();
  ~DesktopNotifications() override;

  int SdkVersion() const override { return 0; }
  bool HasPermission() const override { return true; }
  engine::Task<PermissionAnswer> RequestPermission() override;
  void RegisterChannel(const AndroidNotifChannel& channel) override;
  int SendNotification(PlatformNotification notification) override;
  void CancelAllNotifications() override;

 private:
  engine::Task<> ShowInTime(int id, PlatformNotification notification, engine::CancellationToken token);
  void Show(const PlatformNotification& notification, OpenedNotificationData opened);
  engine::Task<> Listen();
  void Update() override;
  void TellFailure(const std::string& reason);

  std::string _sender;
  bool _isUrgent = false;
  int _lastId = 0;
  engine::CancellationTokenSource _untilCancel;

  std::unique_ptr<SessionBus> _bus;  // from the first notification on, if there is one
  bool _isListening = false;
  bool _isFailureTold = false;
  // What a touch opens the game with: by the question to the desktop, none when it was cancelled before the answer, and
  // by the id that the desktop answered.
  std::map<uint32_t, std::optional<OpenedNotificationData>> _asked;
  std::map<uint32_t, OpenedNotificationData> _shown;
};

}  // namespace vantor
