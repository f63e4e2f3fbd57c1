/*
 * Declares a date service that asks no server: it holds the analytics service, whose events get
 * their dates from it, and a subscription to changes of the focus.
 */
#pragma once

#include "core/services/Service.h"
#include "framework/time/ADateService.h"

namespace engine {
class TypeBuilder;
}

namespace vantor {

class AnalyticsObject;
class AnalyticsService;

// The device's clock, as it was when the application last got the focus.
class LocalDateService : public ADateService, public IService, public IServiceWithDependencies {
 public:
  static void Describe(engine::TypeBuilder& type);

  engine::Task<ServiceInitializationResponse> AsyncInit() override;
  // Ends the subscription, so that a service that was reset is no longer called when the focus
  // changes.
  void ResetService() override { _focusChanged.Dispose(); }
  std::vector<const engine::TypeInfo*> GetDependencyClasses() const override;
  engine::Task<> UpdateRealTime() override;

 private:
  void SetContext(AnalyticsObject& item);
  void OnFocusChanged(bool hasFocus);

  engine::Ref<AnalyticsService> _analytics;
  engine::Subscription _focusChanged;
};

}  // namespace vantor
