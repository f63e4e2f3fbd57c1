#pragma once

#include <memory>
#include <string>

#include "core/services/Service.h"

namespace engine {
class TypeBuilder;
}

namespace vantor {

class AnalyticsService;
class DataCacheLocal;
class SessionTrackerService;

// What is stored of the latest session.
struct SessionInfo {
  static void Describe(engine::TypeBuilder& type);

  std::string sessionId;
  bool hadNaturalOutOfFocus = false;  // it has left the foreground; otherwise it is there, or ended while it was
};

// Tells analytics at the start when the session before ended in the foreground: it crashed or was killed.
class CrashDetectorService : public engine::Shared, public IService, public IServiceWithDependencies {
 public:
  static void Describe(engine::TypeBuilder& type);

  std::vector<const engine::TypeInfo*> GetDependencyClasses() const override;
  engine::Task<ServiceInitializationResponse> AsyncInit() override;
  void ResetService() override;
  void Save();

 private:
  void OnFocusChanged(bool focusIsOn);

  engine::Ref<SessionTrackerService> _sessionTracker;
  engine::Ref<AnalyticsService> _analytics;
  engine::Ref<DataCacheLocal> _dataCacheLocal;
  std::shared_ptr<SessionInfo> _sessionInfo;
};

}  // namespace vantor
