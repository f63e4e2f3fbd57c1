/*
 * Plans local notifications, hands them to the platform and reports what comes of them. Schedulers
 * propose notifications, remote settings adjust them, and Plan drops the overdue ones and sorts
 * the rest by delay. ScheduleLocalNotifications passes the result on once, until
 * CancelAllLocalNotifications allows it again. Metadata is stored under the platform's
 * identifiers, so that a later opening can be matched to its notification. The class also asks for
 * the player's permission and remembers that it was answered.
 */
#include "meta/notifications/ANotificationsController.h"

#include <algorithm>
#include <limits>

#include "backend/clock/OnlineDateService.h"
#include "core/log/ZelLog.h"
#include "core/services/GetService.h"
#include "engine/base/App.h"
#include "engine/base/Format.h"
#include "framework/analytics/AnalyticsService.h"
#include "framework/storage/DataCacheLocal.h"
#include "meta/notifications/AnalyticsNotificationService.h"
#include "meta/notifications/LocalNotificationsSettings.h"

namespace vantor {

using engine::Ticks;

// Pairs a notification with its delay, worked out once, so that sorting and scheduling use the
// same value.
struct ANotificationsController::Planned {
  Notif notif;
  Ticks delay;
};

ANotificationsController::ANotificationsController(LocalNotificationsRemoteController remoteController,
                                                   int scheduleLimit)
    : _analytics(GetService<AnalyticsService>()),
      _dataCacheLocal(GetService<DataCacheLocal>()),
      _dates(GetService<OnlineDateService>()),
      _analyticsNotification(GetService<AnalyticsNotificationService>()),
      _remoteController(std::move(remoteController)),
      _scheduleLimit(scheduleLimit > 0 ? static_cast<size_t>(scheduleLimit) : std::numeric_limits<size_t>::max()) {}

// --- the permission ---

bool ANotificationsController::IsPermissionRequestRequired() const {
  return !_dataCacheLocal->GetBool(NotificationSettingsStatusChangedKey);
}

// After an error the next start asks again.
engine::Task<> ANotificationsController::AskForNotificationsAsync(std::optional<std::string> locationOfAsk) {
  if (!IsPermissionRequestRequired()) co_return;
  NotificationConsentResponse response;
  std::string status = "error";
  try {
    response = co_await AskForNotificationsPlatformSpecific();
    // Reached only when the request did not throw. A refusal counts as an answer too, so the
    // player is not asked again.
    _dataCacheLocal->SetBool(NotificationSettingsStatusChangedKey, true);
    status = response.Granted ? "accepted" : "denied";
  } catch (const engine::Error& error) {
    response.Details = error.Message();
    ZelLog::Error("Error occured while trying to request permission: " + error.Message());
  }
  // Listeners and analytics hear of all three outcomes: accepted, denied and error.
  OnNotificationsSettingsChanged.Raise(response.Granted);
  _analytics->SendEvent("notification_consent",
                        {{"status", status}, {"status_detail", response.Details}, {"location", locationOfAsk}});
}

// --- schedules ---

std::vector<ANotificationsController::Planned> ANotificationsController::Plan() const {
  std::vector<Notif> notifications;
  // Goes over a copy, so a scheduler that changes the list of schedulers does not disturb the
  // loop.
  for (const NotificationScheduler& scheduler : std::vector(_actions)) scheduler(notifications);
  // Comes before the delays are computed, so that remote changes to the timing count.
  _remoteController.ApplyRemoteSettings(notifications);

  std::vector<Planned> planned;
  for (Notif& notif : notifications) {
    const Ticks delay = notif.GetTriggerDelay(*_dates);
    // A delay of zero is still kept; a negative one means the moment has passed.
    if (delay >= Ticks::zero()) planned.push_back({std::move(notif), delay});
  }
  std::ranges::stable_sort(planned, {}, &Planned::delay);
  return planned;
}

// Gives the plan without the schedule limit, so it can hold more than would be handed to the
// platform. The schedulers run again on each call.
std::vector<Notif> ANotificationsController::GetNotificationsToSchedule() const {
  std::vector<Notif> notifications;
  for (Planned& planned : Plan()) notifications.push_back(std::move(planned.notif));
  return notifications;
}

std::string ANotificationsController::GetNotificationsInfoString() const {
  std::string text = " notifications: \n";
  int index = 0;
  for (const Notif& notif : GetNotificationsToSchedule()) {
    text += engine::Format("notif[{0}] {1}\n", index++, notif.ToString());
  }
  return text;
}

void ANotificationsController::ScheduleLocalNotifications() {
  if (!LocalNotificationsSettings::Instance()->AreNotificationsEnabled || _haveNotificationsBeenScheduled) return;
  // Set after the check of the settings, so a call made while notifications are disabled does not
  // block a later one.
  _haveNotificationsBeenScheduled = true;
  std::vector<Planned> planned = Plan();
  if (planned.size() > _scheduleLimit) {
    ZelLog::Error(
        engine::Format("Too many notifications, only {0} allowed (had {1}!)", _scheduleLimit, planned.size()));
    // The plan is sorted by delay, so the latest are the ones to go: with a limit of 3 and 5
    // planned, the first 3 stay.
    planned.erase(planned.begin() + static_cast<std::ptrdiff_t>(_scheduleLimit), planned.end());
  }

  // The platform wakes by the device's clock, whatever the server's says.
  const engine::UtcTime now = engine::App::Current().Clock().UtcNow();
  const auto metadata = std::make_shared<OrderedMap<std::string, NotificationMetadata>>();
  for (const auto& [notif, delay] : planned) {
    const std::string identifier = ScheduleLocalNotification(notif, now + delay);
    // If the platform returns the same identifier twice, the later metadata replaces the earlier.
    if (notif.metadata) metadata->insert_or_assign(identifier, *notif.metadata);
    _analyticsNotification->SendLocalNotificationSentEvent(notif);
  }
  if (!metadata->empty()) _dataCacheLocal->SetDictionary(NotificationsMetadataStructKey, metadata);
}

void ANotificationsController::CancelAllLocalNotifications() {
  WipeStoredMetadata();
  CancelAllLocalNotificationsPlatformSpecific();
  _haveNotificationsBeenScheduled = false;
}

void ANotificationsController::WipeStoredMetadata() { _dataCacheLocal->DeleteKey(NotificationsMetadataStructKey); }

// Has to run before the stored metadata is wiped, as by CancelAllLocalNotifications; after that
// the event goes out without the notification's own context. Does nothing if the app was not
// opened from a notification.
void ANotificationsController::CheckAppResumedFromNotification() {
  const auto opened = TryGetOpenedNotificationData();
  if (!opened) return;
  OnAppLaunchedFromNotification.Raise(opened->CallbackData);
  AnalyticsContext parameters{{"notif", opened->CallbackData},
                              {"notification_id", opened->Identifier},
                              {"notification_time", opened->FireTime}};
  const auto metadata =
      _dataCacheLocal->GetDictionary<std::string, NotificationMetadata>(NotificationsMetadataStructKey);
  if (metadata) {
    if (const auto own = metadata->find(opened->Identifier); own != metadata->end()) {
      for (const auto& [key, value] : own->second.context) parameters.AddParameter(key, value);
    }
  }
  _analytics->SendEvent("notification_open", parameters);
}

}  // namespace vantor
