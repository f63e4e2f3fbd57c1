#pragma once

#include "meta/notifications/Notif.h"

namespace vantor {

// A notification as the settings document writes it.
class NotificationConfig {
 public:
  static void Describe(engine::TypeBuilder& type);

  TIME_UNITS TimeUnit() const { return _timeUnit; }
  const std::optional<engine::LocalTime>& Date() const { return _date; }  // none when there is none to read
  bool HasTimeTrigger() const { return (duration >= 1 && _timeUnit != TIME_UNITS::None) || _date; }
  bool IsComplete() const { return HasTimeTrigger() && !message.empty() && !callbackData.empty(); }
  Notif ToNotif() const;

  int duration = 0;
  std::string title, message, callbackData;

 private:
  void Parse();

  std::string timeUnit;
  std::string date;
  bool isLocalDate = false;  // the date's zone doesn't count

  TIME_UNITS _timeUnit = TIME_UNITS::None;
  std::optional<engine::LocalTime> _date;
};

// What the settings document adds to the notifications of the game, changes about them and takes away.
class LocalNotificationsRemoteController {
 public:
  void Init();  // reads the document
  void ApplyRemoteSettings(std::vector<Notif>& notificationsToSchedule) const;

 private:
  std::vector<NotificationConfig> notificationsToAdd, notificationsToRemove;
};

}  // namespace vantor
