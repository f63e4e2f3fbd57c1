#pragma once

#include "core/services/Service.h"
#include "engine/base/Event.h"

namespace engine {
class TypeBuilder;
}

namespace vantor {

class AnalyticsContext;
class AnalyticsService;
struct Notif;

// What analytics gets to know of a notification, be it one of the game's own or a message that a server pushed.
struct NotificationPayload {
  // Of the one that opened the game; once.
  static std::optional<NotificationPayload> Take();
  AnalyticsContext ToContext() const;

  std::string SentDate;
  std::string CampaignName, SenderId;
  bool LocalNotification = false;
  std::string AnalyticLabel;
};

// Reports which notifications are sent, and which ones bring the player back.
class AnalyticsNotificationService : public engine::Shared, public IService, public IServiceWithDependencies {
 public:
  static void Describe(engine::TypeBuilder& type);
  std::vector<const engine::TypeInfo*> GetDependencyClasses() const override;
  engine::Task<ServiceInitializationResponse> AsyncInit() override;
  void ResetService() override {}

  void SendLocalNotificationSentEvent(const Notif& notif);

 private:
  void OnFocusChanged(bool hasFocus);
  void HandleNotification();

  engine::Ref<AnalyticsService> _analytics;
  engine::Subscription _focusChanged;
};

}  // namespace vantor
