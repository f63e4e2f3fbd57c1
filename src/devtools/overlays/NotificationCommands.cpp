/*
 * Keeps five switches, one for each kind of log entry, in step with the notification settings of
 * InGameEditor and with the stored preferences. OnWake loads the stored values into the switches
 * and the settings, and Save writes the switches to both. Both go through ForEachFlag, which is
 * the one place that ties a switch to its key and kind.
 */
#include "devtools/overlays/NotificationCommands.h"

#include "devtools/inspector/InGameEditor.h"
#include "engine/system/Preferences.h"
#include "engine/types/Describe.h"

namespace vantor {

namespace {

constexpr const char* kGroup = "Error Notifications";

}  // namespace

void NotificationCommands::Describe(engine::TypeBuilder& type) {
  type.Class<NotificationCommands>("Zelkor.InGame.Editor.NotificationCommands")
      .Base<Component>()
      .Option("ExposeClass")
      .Field("exceptionEnabled", &NotificationCommands::exceptionEnabled)
      .Option("ExposeField", kGroup)
      .Field("errorEnabled", &NotificationCommands::errorEnabled)
      .Option("ExposeField", kGroup)
      .Field("warningEnabled", &NotificationCommands::warningEnabled)
      .Option("ExposeField", kGroup)
      .Field("assertEnabled", &NotificationCommands::assertEnabled)
      .Option("ExposeField", kGroup)
      .Field("logEnabled", &NotificationCommands::logEnabled)
      .Option("ExposeField", kGroup)
      .Operation("Save", &NotificationCommands::Save)
      .Option("ExposeMethod", kGroup)
      .Option("AutoCloseEditor");
}

// The header only declares this template, so it can be used in this source file alone.
template <class F>
void NotificationCommands::ForEachFlag(const F& function) {
  using engine::LogKind;
  // The keys name what is already stored on devices. With a changed key the earlier choice would
  // no longer be found.
  function(exceptionEnabled, "InGameEditor.ErrorNotifications.Exception", LogKind::Exception);
  function(errorEnabled, "InGameEditor.ErrorNotifications.Error", LogKind::Error);
  function(warningEnabled, "InGameEditor.ErrorNotifications.Warning", LogKind::Warning);
  function(assertEnabled, "InGameEditor.ErrorNotifications.Assert", LogKind::Assert);
  function(logEnabled, "InGameEditor.ErrorNotifications.Log", LogKind::Log);
}

bool NotificationCommands::GetEnabledValue(const char* playerPrefsKey, engine::LogKind kind) {
  // The current setting serves as the default until something has been saved. OnWake therefore has
  // to ask for it before overwriting it.
  const bool other = InGameEditor::Instance()->notificationSettings.GetSettings(kind).enabledOnDevice;
  // Only 1 means on; any other stored number reads as off.
  return engine::Preferences::Current().GetInt(playerPrefsKey, other ? 1 : 0) == 1;
}

// What was chosen holds from the start on.
void NotificationCommands::OnWake() {
  // Takes the flag by reference, as it fills the field itself. InGameEditor::Instance() must exist
  // by now.
  ForEachFlag([](bool& enabled, const char* key, engine::LogKind kind) {
    enabled = GetEnabledValue(key, kind);
    InGameEditor::Instance()->notificationSettings.GetSettings(kind).enabledOnDevice = enabled;
  });
}

void NotificationCommands::Save() {
  ForEachFlag([](bool enabled, const char* key, engine::LogKind kind) {
    // Changes the running settings too, so the choice holds at once and not just after the next
    // start.
    InGameEditor::Instance()->notificationSettings.GetSettings(kind).enabledOnDevice = enabled;
    engine::Preferences::Current().SetInt(key, enabled ? 1 : 0);
  });
}

}  // namespace vantor
