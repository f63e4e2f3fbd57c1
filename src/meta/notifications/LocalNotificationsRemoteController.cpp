/*
 * Applies the settings document to the list of notifications that the schedulers have filled. Init
 * reads the document, and NotificationConfig::Parse runs after each entry is read to turn its
 * texts for unit and date into values. ApplyRemoteSettings then changes or adds entries and takes
 * others away at the end. Entries are matched by callbackData throughout.
 */
#include "meta/notifications/LocalNotificationsRemoteController.h"

#include <algorithm>

#include "configuration/remote/IRemoteSettings.h"
#include "core/log/ZelLog.h"
#include "engine/types/Describe.h"
#include "framework/time/IsoDate.h"

namespace vantor {

namespace {

struct LocalNotificationsConfig {
  static void Describe(engine::TypeBuilder& type) {
    type.Class<LocalNotificationsConfig>()
        .Field("notificationsToAdd", &LocalNotificationsConfig::notificationsToAdd)
        .Field("notificationsToRemove", &LocalNotificationsConfig::notificationsToRemove);
  }
  std::vector<NotificationConfig> notificationsToAdd, notificationsToRemove;
};

// The outer object of the document: {"local_notifications": {"notificationsToAdd": [...],
// "notificationsToRemove": [...]}}.
struct LocalNotificationsConfigFile {
  static void Describe(engine::TypeBuilder& type) {
    type.Class<LocalNotificationsConfigFile>().Field("local_notifications",
                                                     &LocalNotificationsConfigFile::local_notifications);
  }
  LocalNotificationsConfig local_notifications;
};

// Finds the first exact match, so "OWN" doesn't find "own"; gives end() when there is none.
auto FindNotif(std::vector<Notif>& notifications, const std::string& callbackData) {
  return std::ranges::find(notifications, callbackData, &Notif::callbackData);
}

// What isn't told stays, also whether it has a fixed date.
void OverrideNotif(Notif& notif, const NotificationConfig& config) {
  // Zero is the default of an entry without a duration, so it leaves the old one.
  if (config.duration > 0) notif.duration = config.duration;
  if (config.TimeUnit() != TIME_UNITS::None) notif.timeUnit = config.TimeUnit();
  if (config.Date()) notif.date = *config.Date();
  if (!config.title.empty()) notif.title = config.title;
  if (!config.message.empty()) notif.message = config.message;
}

}  // namespace

void NotificationConfig::Describe(engine::TypeBuilder& type) {
  // The names are the keys of the document. The unit and the date are read as plain texts, and
  // Parse has to run before TimeUnit and Date give their values.
  type.Class<NotificationConfig>("Zelkor.LocalNotifications.NotificationConfig")
      .Field("duration", &NotificationConfig::duration)
      .Field("timeUnit", &NotificationConfig::timeUnit)
      .Field("date", &NotificationConfig::date)
      .Field("isLocalDate", &NotificationConfig::isLocalDate)
      .Field("title", &NotificationConfig::title)
      .Field("message", &NotificationConfig::message)
      .Field("callbackData", &NotificationConfig::callbackData)
      .AfterRead(&NotificationConfig::Parse);
}

void NotificationConfig::Parse() {
  if (!timeUnit.empty()) {
    const auto unit = engine::ParseEnum<TIME_UNITS>(timeUnit, true);
    if (!unit) ZelLog::Error("Failed parsing time unit " + timeUnit);
    // An unreadable unit counts as seconds, not as a missing one, so it also replaces the unit of
    // a known notification: 2 Hours with "Fortnights" becomes 2 Seconds.
    _timeUnit = unit.value_or(TIME_UNITS::Seconds);
  }
  if (!date.empty()) {
    constexpr std::string_view kUtc = ".000Z";
    // Without its zone the date is read as the player's own time. "2026-03-24T20:00:00.000Z" loses
    // five characters and means 20:00 wherever he is; with the zone it would be 21:00 one hour
    // east of UTC.
    const bool dropsZone = isLocalDate && date.ends_with(kUtc);
    _date = ParseIsoDate(std::string_view(date).substr(0, date.size() - (dropsZone ? kUtc.size() : 0)), false);
    // The date stays unset, so the entry can still count by its duration if it has one.
    if (!_date) ZelLog::Error("Failed parsing date " + date);
  }
}

Notif NotificationConfig::ToNotif() const {
  // A date wins over a duration when the entry has both.
  if (_date) return {*_date, title, message, callbackData};
  return {duration, _timeUnit, title, message, callbackData};
}

void LocalNotificationsRemoteController::Init() {
  // An unreadable document leaves both lists as they were, empty at the first start, and the
  // game's own notifications go out unchanged.
  try {
    auto config = IRemoteSettings::Get<LocalNotificationsConfigFile>().local_notifications;
    notificationsToAdd = std::move(config.notificationsToAdd);
    notificationsToRemove = std::move(config.notificationsToRemove);
  } catch (const engine::Error& error) {
    ZelLog::Error("The document's notifications can't be read: " + error.Message());
  }
}

void LocalNotificationsRemoteController::ApplyRemoteSettings(std::vector<Notif>& notificationsToSchedule) const {
  for (const NotificationConfig& config : notificationsToAdd) {
    if (config.callbackData.empty()) continue;
    // The search also covers what this loop has added, so a second entry with the same id changes
    // the first instead of adding another.
    if (const auto known = FindNotif(notificationsToSchedule, config.callbackData);
        known != notificationsToSchedule.end()) {
      OverrideNotif(*known, config);
    } else if (config.IsComplete()) {
      // A new one needs a time, a message and an id; the title may be missing.
      notificationsToSchedule.push_back(config.ToNotif());
    }
  }
  // Runs after the additions, so an id in both lists is removed. Each entry takes away one
  // notification at most, and an unknown id does nothing.
  for (const NotificationConfig& config : notificationsToRemove) {
    if (const auto known = FindNotif(notificationsToSchedule, config.callbackData);
        known != notificationsToSchedule.end()) {
      notificationsToSchedule.erase(known);
    }
  }
}

}  // namespace vantor
