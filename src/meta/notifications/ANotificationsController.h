#pragma once

#include "engine/base/Event.h"
#include "engine/base/Task.h"
#include "meta/notifications/IPlatformNotifications.h"
#include "meta/notifications/LocalNotificationsRemoteController.h"

namespace vantor {

class AnalyticsNotificationService;
class AnalyticsService;
class DataCacheLocal;
class OnlineDateService;

struct NotificationConsentResponse {
  bool Granted = false;
  std::string Details;
};

// Adds the notifications that it wants to the list.
using NotificationScheduler = engine::Delegate<void(std::vector<Notif>&)>;

// Hands notifications to the platform when the player leaves, and takes them back when he returns.
class ANotificationsController : public engine::Shared {
 public:
  // Under which the device keeps what belongs to each notification, by its id there, and whether the player has
  // answered the question for the permission.
  static constexpr const char* NotificationsMetadataStructKey = "NotificationsMetadataStructKey";
  static constexpr const char* NotificationSettingsStatusChangedKey = "NotificationSettingsStatusChangedKey";

  engine::Event<void(bool)> OnNotificationsSettingsChanged;  // whether the player allows them
  engine::Event<void(const std::string&)> OnAppLaunchedFromNotification;

  // Without a location analytics hears of none.
  engine::Task<> AskForNotificationsAsync(std::optional<std::string> locationOfAsk);

  void AddNotificationScheduler(NotificationScheduler scheduler) { _actions.push_back(std::move(scheduler)); }
  void ResetActions() { _actions.clear(); }
  // Of what lies ahead, the soonest first. What a scheduler throws comes through.
  std::vector<Notif> GetNotificationsToSchedule() const;
  std::string GetNotificationsInfoString() const;

  // Once between two cancels.
  void ScheduleLocalNotifications();
  void CancelAllLocalNotifications();
  // Before the cancel, which forgets what belongs to the notifications.
  void CheckAppResumedFromNotification();
  void WipeStoredMetadata();

 protected:
  // No more than the limit are scheduled at once; 0 is none.
  ANotificationsController(LocalNotificationsRemoteController remoteController, int scheduleLimit);

  virtual bool IsPermissionRequestRequired() const;

 private:
  virtual engine::Task<NotificationConsentResponse> AskForNotificationsPlatformSpecific() = 0;
  // Answers the platform's id of it.
  virtual std::string ScheduleLocalNotification(const Notif& notification, engine::UtcTime fireTime) = 0;
  virtual std::optional<OpenedNotificationData> TryGetOpenedNotificationData() = 0;
  virtual void CancelAllLocalNotificationsPlatformSpecific() = 0;

  struct Planned;
  std::vector<Planned> Plan() const;

  engine::Ref<AnalyticsService> _analytics;
  engine::Ref<DataCacheLocal> _dataCacheLocal;
  engine::Ref<OnlineDateService> _dates;
  engine::Ref<AnalyticsNotificationService> _analyticsNotification;
  LocalNotificationsRemoteController _remoteController;
  size_t _scheduleLimit;
  std::vector<NotificationScheduler> _actions;
  bool _haveNotificationsBeenScheduled = false;
};

}  // namespace vantor
