#pragma once

#include "analytics/partners/FirebaseSdk.h"
#include "core/services/Service.h"
#include "framework/analytics/AnalyticsContext.h"

namespace vantor {

class AdRevenueEvent;
class AnalyticsService;
class ConversionEvent;
class FirebaseInitializerService;
class IapRevenueEvent;
class UserEvent;

// Tells mobile analytics of events and revenue, in the form that its SDK takes.
class FirebaseProvider : public engine::Shared, public IService, public IServiceWithDependencies {
 public:
  static constexpr size_t kMostParameters = 25;
  static void Describe(engine::TypeBuilder& type);

  std::vector<const engine::TypeInfo*> GetDependencyClasses() const override;
  engine::Task<ServiceInitializationResponse> AsyncInit() override;
  void ResetService() override;

  // Letters, digits and "_", of which the first is no digit.
  static std::string CleanEventName(std::string eventName);
  // The value first.
  static std::vector<FirebaseParameter> ConvertIntoFirebaseParameters(const ParametersList& parameters,
                                                                      float eventValue);

 private:
  engine::Task<> InitializeFirebase();
  engine::Task<> Log(std::vector<std::string> names, std::vector<FirebaseParameter> parameters);
  void SendEvent(const engine::Ptr<UserEvent>& event);
  void SendIapRevenue(const engine::Ptr<IapRevenueEvent>& event);
  void SendAdRevenue(const engine::Ptr<AdRevenueEvent>& event);
  void SendConversionEvent(const engine::Ptr<ConversionEvent>& event);

  engine::Ref<AnalyticsService> _analytics;
  engine::Ref<FirebaseInitializerService> _initializer;
};

}  // namespace vantor
