#pragma once

#include "analytics/partners/INativeAttribution.h"
#include "core/services/Service.h"

namespace engine {
class TypeBuilder;
}

namespace vantor {

class AbstractConversionValueController;
class AnalyticsObject;
class DataCacheLocal;
class SessionTrackerService;

// On the first day after the installation the system may be told how much a player brings: a number that only grows.
// Every event has it as a parameter. Elsewhere it is never told, and stays as it is stored.
class AttributionManager : public engine::Shared,
                           public IService,
                           public IServiceWithDependencies,
                           public IInitSensitiveService {
 public:
  static constexpr const char* kEmitter = "AttributionManager";
  static constexpr const char* CONVERSION_VALUE_CACHE_KEY = "CONVERSION_VALUE_LAST_VALUE";
  static void Describe(engine::TypeBuilder& type);
  ~AttributionManager() override;

  std::vector<const engine::TypeInfo*> GetDependencyClasses() const override;
  engine::Task<ServiceInitializationResponse> AsyncInit() override;
  void ResetService() override;

  int GetConversionValue() const { return _conversionValue; }  // -1 when the system has accepted none yet
  engine::Task<> SetConversionValue(int value, CoarseConversionValue coarse);
  // As if the player had brought so much. It isn't stored.
  void TriggerConversionValue(float adLtv, float iapLtv);
  bool HasExpired() const;

 private:
  static engine::Ptr<INativeAttribution> GetNativeAttribution();
  void Report(int value, CoarseConversionValue coarse) const;
  void SetEventContext(AnalyticsObject& item);

  int _conversionValue = -1;
  engine::Ptr<INativeAttribution> _nativeAttribution;
  engine::Ptr<AbstractConversionValueController> _conversionValueController;
  engine::Ref<AnalyticsService> _analytics;
  engine::Ref<DataCacheLocal> _dataCache;
  engine::Ref<SessionTrackerService> _sessionTracker;
};

}  // namespace vantor
