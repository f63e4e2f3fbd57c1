#include "meta/notifications/AnalyticsNotificationService.h"

#include "core/log/ZelLog.h"
#include "core/services/ServicesManager.h"
#include "engine/base/App.h"
#include "engine/types/Describe.h"
#include "engine/types/Records.h"
#include "framework/analytics/AnalyticsService.h"
#include "meta/notifications/IPlatformNotifications.h"
#include "meta/notifications/Notif.h"

namespace vantor {

namespace {

// What the messaging service knows of a message that was pushed.
struct NotificationUserInfo {
  static void Describe(engine::TypeBuilder& type) {
    type.Class<NotificationUserInfo>()
        .Field("google.c.a.c_l", &NotificationUserInfo::CampaignName)
        .Field("google.c.a.ts", &NotificationUserInfo::SentTs)
        .Field("from", &NotificationUserInfo::From)
        .Field("google.c.a.m_l", &NotificationUserInfo::GoogleAnalyticsLabel)
        .Field("data", &NotificationUserInfo::CallbackData);
  }
  const std::string& NotificationIdentifier() const {
    return GoogleAnalyticsLabel.empty() ? CallbackData : GoogleAnalyticsLabel;
  }

  std::string CampaignName;
  int64_t SentTs = 0;  // seconds since 1970
  std::string From;    // the number of the project
  std::string GoogleAnalyticsLabel;
  std::string CallbackData;
};

struct AndroidNotification {
  static void Describe(engine::TypeBuilder& type) {
    type.Class<AndroidNotification>()
        .Field("gcm.n.analytics_data", &AndroidNotification::AnalyticsData)
        .Field("fireTime", &AndroidNotification::FireTimeTs)
        .Field("data", &AndroidNotification::IntentData);
  }
  std::optional<NotificationUserInfo> AnalyticsData;  // none for the game's own
  int64_t FireTimeTs = 0;                             // milliseconds since 1970
  std::string IntentData;
};

std::string MomentText(std::chrono::milliseconds since1970) {
  return ToStringInvariantCulture(engine::UtcTime(since1970));
}

}  // namespace

std::optional<NotificationPayload> NotificationPayload::Take() {
  std::string extras = IPlatformNotifications::Current()->TakeNotificationExtras();
  if (extras.empty()) return std::nullopt;
  AndroidNotification notification;
  try {
    engine::FromJsonOver(std::move(extras), notification);
  } catch (const engine::FormatError& error) {
    ZelLog::Error("The notification that opened the game can't be read: " + error.Message());
    return std::nullopt;
  }
  const auto& message = notification.AnalyticsData;
  if (!message) {
    return NotificationPayload{.SentDate = MomentText(std::chrono::milliseconds(notification.FireTimeTs)),
                               .LocalNotification = true,
                               .AnalyticLabel = notification.IntentData};
  }
  const std::string& label = message->NotificationIdentifier();
  return NotificationPayload{.SentDate = MomentText(std::chrono::seconds(message->SentTs)),
                             .CampaignName = message->CampaignName,
                             .SenderId = message->From,
                             .AnalyticLabel = label.empty() ? notification.IntentData : label};
}

AnalyticsContext NotificationPayload::ToContext() const {
  return {{"analytics_label", AnalyticLabel},
          {"sent_date", SentDate},
          {"firebase_campaign_name", CampaignName},
          {"sender_id", SenderId},
          {"is_local_notification", LocalNotification}};
}

void AnalyticsNotificationService::Describe(engine::TypeBuilder& type) {
  type.Class<AnalyticsNotificationService>("Zelkor.Analytics.AnalyticsNotificationService").Base<IService>();
}

std::vector<const engine::TypeInfo*> AnalyticsNotificationService::GetDependencyClasses() const {
  return ServiceTypes<AnalyticsService>();
}

engine::Task<ServiceInitializationResponse> AnalyticsNotificationService::AsyncInit() {
  BindService(_analytics);
  _focusChanged = engine::App::Current().FocusChanged.Subscribe(this, &AnalyticsNotificationService::OnFocusChanged);
  HandleNotification();
  co_return ServiceInitializationResponse::Success;
}

void AnalyticsNotificationService::OnFocusChanged(bool hasFocus) {
  if (hasFocus) HandleNotification();
}

void AnalyticsNotificationService::HandleNotification() {
  if (const auto payload = NotificationPayload::Take())
    _analytics->SendEvent("notification_tapped", payload->ToContext());
}

void AnalyticsNotificationService::SendLocalNotificationSentEvent(const Notif& notif) {
  const NotificationPayload payload{
      .SentDate = DateText(notif.GetTriggerDate()), .LocalNotification = true, .AnalyticLabel = notif.callbackData};
  _analytics->SendEvent("notification_sent", payload.ToContext());
}

}  // namespace vantor
