/*
 * Each notification waits in a task of its own until its time and is then sent to the session bus,
 * which is connected on demand. The desktop answers later, so an entry sits in _asked under its
 * question until the answer moves it to _shown under the desktop's id. Update reads these answers;
 * a polling loop calls it while either map has entries, and so do showing, cancelling and the
 * base's Take methods.
 */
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
DesktopNotifications::~DesktopNotifications() = default;

Task<PermissionAnswer> DesktopNotifications::RequestPermission() {
  return Task<PermissionAnswer>::From(PermissionAnswer::Granted);
}

void DesktopNotifications::RegisterChannel(const AndroidNotifChannel& channel) {
  _sender = channel.name;
  _isUrgent = channel.importance > ChannelImportance::Low;
}

int DesktopNotifications::SendNotification(PlatformNotification notification) {
  // Ids start at 1 and are the game's own; the desktop gives its own ids later.
  ShowInTime(++_lastId, std::move(notification), _untilCancel.Token()).Forget();
  return _lastId;
}

void DesktopNotifications::CancelAllNotifications() {
  // The exchange leaves a fresh source behind, so notifications sent after this cancel wait on a
  // token that isn't cancelled.
  std::exchange(_untilCancel, {}).Cancel();
  // Answers that have already arrived are read first, so their notifications have ids and are
  // closed below.
  Update();
  // Those without an answer have no id to close yet. The emptied entry stays, and Update closes
  // the notification when its id comes.
  for (auto& [question, opened] : _asked) opened.reset();
  for (const auto& [id, opened] : _shown) _bus->CloseNotification(id);
  _shown.clear();
}

Task<> DesktopNotifications::ShowInTime(int id, PlatformNotification notification, engine::CancellationToken token) {
  const std::chrono::duration<double> delay = notification.fireTime - engine::App::Current().Clock().UtcNow();
  // A time that has passed gives a negative delay, such as -3, which becomes 0.
  co_await engine::Delay(std::max(delay.count(), 0.0), token);
  Show(notification,
       {.Identifier = std::to_string(id), .FireTime = notification.fireTime, .CallbackData = notification.intentData});
}

void DesktopNotifications::Show(const PlatformNotification& notification, OpenedNotificationData opened) {
  Update();  // the bus may have gone since
  try {
    if (!_bus) _bus = std::make_unique<SessionBus>();
  } catch (const engine::NotSupportedError& error) {
    return TellFailure(error.Message());
  }
  const std::string& icon = notification.largeIcon.empty() ? notification.smallIcon : notification.largeIcon;
  const uint32_t question = _bus->Notify(
      {.sender = _sender, .title = notification.title, .text = notification.text, .icon = icon, .isUrgent = _isUrgent});
  _asked.insert_or_assign(question, std::move(opened));
  // The flag keeps a single loop running, however many notifications are shown.
  if (!std::exchange(_isListening, true)) Listen().Forget();
}

Task<> DesktopNotifications::Listen() {
  while (!_asked.empty() || !_shown.empty()) {
    co_await engine::Delay(0.1);
    Update();
  }
  _isListening = false;
}

void DesktopNotifications::Update() {
  if (!_bus) return;
  while (const auto answer = _bus->Read()) {
    if (answer->kind == SessionBus::Answer::Shown) {
      // Extracting removes the question whatever became of it; an answer to an unknown question is
      // skipped.
      const auto asked = _asked.extract(answer->question);
      if (!asked) continue;
      if (asked.mapped()) {
        _shown.insert_or_assign(answer->id, *asked.mapped());
      } else {
        _bus->CloseNotification(answer->id);
      }
    } else if (answer->kind == SessionBus::Answer::Failed) {
      _asked.erase(answer->question);
      TellFailure(answer->error);
    } else if (const auto touched = _shown.find(answer->id); touched != _shown.end()) {
      // The entry stays in _shown, so a later cancel still closes the notification.
      Open(touched->second);
      engine::Window::Current().Raise();
    }
  }
  // Checked after the loop, so that answers received before the connection broke still count. The
  // ids mean nothing to another bus, and clearing both maps also ends the polling.
  if (_bus->IsConnected()) return;
  _bus.reset();  // the next notification looks for another
  _asked.clear();
  _shown.clear();
}

void DesktopNotifications::TellFailure(const std::string& reason) {
  if (!std::exchange(_isFailureTold, true)) engine::LogInfo("No notifications are shown: " + reason);
}

}  // namespace vantor
