/*
 * Holds the settings asset of the notifications and describes its fields, with those of the
 * Android channel, to the type system. Instance fetches the asset for LocalNotificationsService,
 * which reads its switches and raises its two events after its own. OnLoad fills in names that
 * were left blank.
 */
#include "meta/notifications/LocalNotificationsSettings.h"

#include "core/services/ConfigGetter.h"
#include "engine/system/Application.h"
#include "engine/types/Describe.h"

namespace vantor {

void AndroidNotifChannel::Describe(engine::TypeBuilder& type) {
  type.Class<AndroidNotifChannel>("Zelkor.LocalNotifications.AndroidNotifChannel")
      .Field("channelId", &AndroidNotifChannel::channelId)
      .Field("name", &AndroidNotifChannel::name)
      .Field("importance", &AndroidNotifChannel::importance)
      .Field("description", &AndroidNotifChannel::description)
      .Field("vibrations", &AndroidNotifChannel::vibrations)
      .Field("lights", &AndroidNotifChannel::lights);
}

void LocalNotificationsSettings::Describe(engine::TypeBuilder& type) {
  type.Class<LocalNotificationsSettings>("Zelkor.LocalNotifications.LocalNotificationsSettings")
      .Base<DataAsset>()
      .Field("AreNotificationsEnabled", &LocalNotificationsSettings::AreNotificationsEnabled)
      .Field("AskForPermissionOnStartup", &LocalNotificationsSettings::AskForPermissionOnStartup)
      .Field("notifTitle", &LocalNotificationsSettings::notifTitle)
      .Field("OnNotificationsSettingsChanged", &LocalNotificationsSettings::OnNotificationsSettingsChanged)
      .Field("OnAppLaunchedFromNotification", &LocalNotificationsSettings::OnAppLaunchedFromNotification)
      .Field("notifChannel", &LocalNotificationsSettings::notifChannel);
}

// The result can be null, and LocalNotificationsService::AsyncInit then reports a failure.
engine::Ptr<LocalNotificationsSettings> LocalNotificationsSettings::Instance() {
  return ConfigGetter::GetConfigOrCreateInEditor<LocalNotificationsSettings>("ZelkorServices/UX", "LocalNotifications");
}

// Runs on the loaded values, so what the asset does set is kept.
void LocalNotificationsSettings::OnLoad() {
  // The title stands in for notifications without one of their own, and Android shows the
  // channel's name to the player in the system settings, so neither should stay blank.
  for (std::string* name : {&notifTitle, &notifChannel.name}) {
    if (name->empty()) *name = engine::Application::ProductName();
  }
}

}  // namespace vantor
