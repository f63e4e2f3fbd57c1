/*
 * Reads the JSON extras of the notification that opened the game and reports them to analytics,
 * together with the notifications that the game sends itself. The extras are fetched once during
 * initialisation and again when the app gains focus; fetching empties them at the platform, so one
 * tap gives one event. They come in two shapes, a local one and a pushed one, which are told apart
 * by the messaging service's own node. Both events pass through the same payload type and so carry
 * the same keys.
 */
#include "meta/notifications/AnalyticsNotificationService.h"

#include <algorithm>

#include "core/json/JSONNode.h"
#include "core/log/ZelLog.h"
#include "core/services/ServicesManager.h"
#include "engine/base/App.h"
#include "engine/types/Describe.h"
#include "framework/analytics/AnalyticsService.h"
#include "meta/notifications/IPlatformNotifications.h"
#include "meta/notifications/Notif.h"

namespace vantor {

namespace {

// Clamping keeps the moment between 1970 and the end of the year 9999, so a damaged number still
// gives a date: -5 becomes 0, the first second of 1970.
std::string MomentText(int64_t secondsSince1970) {
  constexpr int64_t kLast = 253'402'300'799;  // of the year 9999
  return ToStringInvariantCulture(
      engine::UtcTime(std::chrono::seconds(std::clamp<int64_t>(secondsSince1970, 0, kLast))));
}

}  // namespace

std::optional<NotificationPayload> NotificationPayload::Take() {
  const std::string extras = IPlatformNotifications::Current()->TakeNotificationExtras();
  if (extras.empty()) return std::nullopt;
  JSONNode notification;
  try {
    // When this throws, the assignment hasn't happened and the node is still the default one,
    // which the object check below then judges.
    notification = JSONNode::Parse(extras);
  } catch (const engine::FormatError& error) {
    ZelLog::Error("The notification that opened the game can't be read: " + error.Message());
  }
  if (!notification.IsObject()) return std::nullopt;
  const auto text = [](const JSONNode& node) { return node.To<std::string>(); };
  const std::string data = text(notification["data"]);
  // What the messaging service knows of a message that was pushed; nothing of the game's own.
  const JSONNode message = notification["gcm.n.analytics_data"];
  if (!message.IsObject()) {
    // A local fireTime is in milliseconds, so it is divided down to seconds: 1700000000999 becomes
    // 1700000000.
    return NotificationPayload{.SentDate = MomentText(notification["fireTime"].To<int64_t>() / 1000),
                               .LocalNotification = true,
                               .AnalyticLabel = data};
  }
  // The time of a pushed message goes in undivided, as seconds, and LocalNotification keeps its
  // default of false.
  NotificationPayload payload{.SentDate = MomentText(message["google.c.a.ts"].To<int64_t>()),
                              .CampaignName = text(message["google.c.a.c_l"]),
                              .SenderId = text(message["from"]),  // the number of the project
                              .AnalyticLabel = text(message["google.c.a.m_l"])};
  // The label falls back in order: the messaging label, then the message's data, then the outer
  // data.
  if (payload.AnalyticLabel.empty()) payload.AnalyticLabel = text(message["data"]);
  if (payload.AnalyticLabel.empty()) payload.AnalyticLabel = data;
  return payload;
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
  // Analytics must be bound before this, as the handler sends through it. The call below picks up
  // a notification that was opened before the subscription existed.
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
  // Campaign and sender stay empty, since no server has a part in a local notification.
  const NotificationPayload payload{
      .SentDate = DateText(notif.GetTriggerDate()), .LocalNotification = true, .AnalyticLabel = notif.callbackData};
  _analytics->SendEvent("notification_sent", payload.ToContext());
}

}  // namespace vantor
