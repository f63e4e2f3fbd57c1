#pragma once

#include <functional>

#include "core/services/Service.h"

namespace engine {
class TypeBuilder;
}

namespace vantor {

class AnalyticsService;
class ConsentStorage;
class IapRevenueEvent;
class IGameAnalyticsSdk;
class MainThreadExecutor;
class UserEvent;

// Tells the partner for analytics of games of events and purchases, as far as the player allows it. Its SDK is called
// in the next frame.
class GameAnalyticsProvider : public engine::Shared, public IService, public IServiceWithDependencies {
 public:
  static void Describe(engine::TypeBuilder& type);

  std::vector<const engine::TypeInfo*> GetDependencyClasses() const override;
  engine::Task<ServiceInitializationResponse> AsyncInit() override;
  void ResetService() override;

 private:
  void Execute(std::function<void(IGameAnalyticsSdk&)> call) const;
  void SendEvent(const engine::Ptr<UserEvent>& event);
  void SendIapRevenue(const engine::Ptr<IapRevenueEvent>& event);
  void UpdateUserConsent();

  engine::Ptr<IGameAnalyticsSdk> _sdk;
  engine::Ref<AnalyticsService> analytics;
  engine::Ref<ConsentStorage> consentStorage;
  engine::Ref<MainThreadExecutor> mainThreadExecutor;
};

}  // namespace vantor
