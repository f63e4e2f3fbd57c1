#include "meta/notifications/DesktopNotifications.h"

#include "engine/base/App.h"
#include "engine/base/LogConsole.h"
#include "engine/base/Waits.h"
#include "engine/picture/Window.h"
#include "meta/notifications/LocalNotificationsSettings.h"
#include "meta/notifications/SessionBus.h"

namespace vantor {

using engine::Task;

DesktopNotifications::DesktopNotifications() = default;
DesktopNotifications::~DesktopNotifications() { _untilCancel.Cancel(); }

Task<PermissionAnswer> DesktopNotifications::RequestPermission() {
  return Task<PermissionAnswer>::From(PermissionAnswer::Granted);
}

void DesktopNotifications::RegisterChannel(const AndroidNotifChannel& channel) {
  _sender = channel.name;
  _isUrgent = channel.importance > ChannelImportance::Low;
}

int DesktopNotifications::SendNotification(PlatformNotification notification) {
  ShowInTime(++_lastId, std::move(notification), _untilCancel.Token()).Forget();
  return _lastId;
}

void DesktopNotifications::CancelAllNotifications() {
  std::exchange(_untilCancel, {}).Cancel();
  _isWaitingForTouch = false;
  if (!_bus) return;
  Update();
  for (const auto& [id, opened] : _shown) _bus->CloseNotification(id);
  _shown.clear();
}

Task<> DesktopNotifications::ShowInTime(int id, PlatformNotification notification, engine::CancellationToken token) {
  const std::chrono::duration<double> delay = notification.fireTime - engine::App::Current().Clock().UtcNow();
  co_await engine::Delay(std::max(delay.count(), 0.0), token);
  Show(notification,
       {.Identifier = std::to_string(id), .FireTime = notification.fireTime, .CallbackData = notification.intentData});
  if (!_bus || std::exchange(_isWaitingForTouch, true)) co_return;
  co_await WaitForTouch(token);
}

Task<> DesktopNotifications::WaitForTouch(engine::CancellationToken token) {
  while (true) {
    Update();
    co_await engine::Delay(0.1, token);
  }
}

void DesktopNotifications::Show(const PlatformNotification& notification, OpenedNotificationData opened) {
  if (_hasFailed) return;
  try {
    if (!_bus) _bus = std::make_unique<SessionBus>();
    const std::string& icon = notification.largeIcon.empty() ? notification.smallIcon : notification.largeIcon;
    const uint32_t question = _bus->Notify({.sender = _sender,
                                            .title = notification.title,
                                            .text = notification.text,
                                            .icon = icon,
                                            .isUrgent = _isUrgent});
    _asked.insert_or_assign(question, std::move(opened));
  } catch (const engine::NotSupportedError& error) {
    _hasFailed = true;
    engine::LogInfo("No notifications are shown: " + error.Message());
  }
}

void DesktopNotifications::Update() {
  if (!_bus) return;
  while (const auto answer = _bus->Read()) {
    if (answer->kind == SessionBus::Answer::Shown) {
      if (auto asked = _asked.extract(answer->question)) _shown.insert_or_assign(answer->id, std::move(asked.mapped()));
    } else if (answer->kind == SessionBus::Answer::Failed) {
      _asked.erase(answer->question);
      if (!std::exchange(_hasFailed, true)) engine::LogInfo("No notifications are shown: " + answer->error);
    } else if (const auto touched = _shown.find(answer->id); touched != _shown.end()) {
      Open(touched->second);
      engine::Window::Current().Raise();
    }
  }
}

}  // namespace vantor
