#pragma once

#include "core/objects/EngineEvents.h"
#include "engine/content/DataAsset.h"

namespace vantor {

ENGINE_ENUM(ChannelImportance, None, Low = 2, Default, High);

// How the player's device lists and announces what the game sends.
struct AndroidNotifChannel {
  static void Describe(engine::TypeBuilder& type);

  std::string channelId = "channel_id";
  std::string name;
  ChannelImportance importance = ChannelImportance::High;
  std::string description = "Notifications for the game";
  bool vibrations = true, lights = true;
};

// An empty title or channel name is that of the game.
class LocalNotificationsSettings : public engine::DataAsset {
 public:
  static void Describe(engine::TypeBuilder& type);
  static engine::Ptr<LocalNotificationsSettings> Instance();
  void OnLoad() override;

  bool AreNotificationsEnabled = true;
  bool AskForPermissionOnStartup = true;
  std::string notifTitle;                          // of notifications without one
  EngineBoolEvent OnNotificationsSettingsChanged;  // whether the player allows them
  EngineStringEvent OnAppLaunchedFromNotification;
  AndroidNotifChannel notifChannel;
};

}  // namespace vantor
