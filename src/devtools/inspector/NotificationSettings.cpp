/*
 * Registers the notification settings with the engine's type descriptions and picks the settings
 * that belong to a kind of log entry.
 */
#include "devtools/inspector/NotificationSettings.h"

#include "engine/types/Describe.h"

namespace vantor {

void NotificationsViewSettings::Describe(engine::TypeBuilder& type) {
  type.Class<NotificationsViewSettings>()
      .Field("color", &NotificationsViewSettings::color)
      .Field("enabledOnDevice", &NotificationsViewSettings::enabledOnDevice)
      .Field("enabledOnEditor", &NotificationsViewSettings::enabledOnEditor)
      .Field("messageOnScreenTime", &NotificationsViewSettings::messageOnScreenTime)
      .Field("vignetteOnScreenTime", &NotificationsViewSettings::vignetteOnScreenTime);
}

void NotificationSettings::Describe(engine::TypeBuilder& type) {
  type.Class<NotificationSettings>()
      .Field("_exception", &NotificationSettings::_exception)
      .Field("_error", &NotificationSettings::_error)
      .Field("_warning", &NotificationSettings::_warning)
      .Field("_assert", &NotificationSettings::_assert)
      .Field("_log", &NotificationSettings::_log)
      .Field("_empty", &NotificationSettings::_empty);
}

// The reference points into this object: what a caller changes through it stays changed, and it is
// good only as long as the object lives.
NotificationsViewSettings& NotificationSettings::GetSettings(engine::LogKind kind) {
  switch (kind) {
    case engine::LogKind::Error:
      return _error;
    case engine::LogKind::Assert:
      return _assert;
    case engine::LogKind::Warning:
      return _warning;
    case engine::LogKind::Log:
      return _log;
    case engine::LogKind::Exception:
      return _exception;
  }
  // Reached by a value outside the listed kinds. Having no default case lets compilers warn when
  // LogKind grows. The entry has both enabled flags false and its times at 0, and is shared by all
  // unknown kinds.
  return _empty;
}

}  // namespace vantor
