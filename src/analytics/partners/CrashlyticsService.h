#pragma once

#include "core/services/Service.h"
#include "engine/scene/Component.h"

namespace engine {
struct LogEntry;
}

namespace vantor {

class ConsentStorage;
class FirebaseInitializerService;
class ICrashlyticsSdk;

// Tells the partner for crash reports of every exception that came to the log, and of whom it happened to.
class CrashlyticsService : public engine::Shared, public IService, public IServiceWithDependencies {
 public:
  static void Describe(engine::TypeBuilder& type);

  std::vector<const engine::TypeInfo*> GetDependencyClasses() const override;
  engine::Task<ServiceInitializationResponse> AsyncInit() override;
  void ResetService() override;

 private:
  engine::Task<> InitCrashlytics();
  engine::Task<> TrySetUserId();
  engine::Task<> TrySetSessionId();
  void HandleException(const engine::LogEntry& entry);
  void OnUserConsentChanged();

  engine::Ptr<ICrashlyticsSdk> _sdk;
  engine::Ref<ConsentStorage> consentStorage;
  std::vector<engine::Subscription> _subscriptions;
  int _starts = 0;
  engine::Ref<engine::SceneObject> debug;
};

// Commands of the developer tools.
class CrashlyticsBridgeDebug : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder& type);
  void ThrowUncaughtException();
  void TriggerEngineCrash();
  void RecordAndroidException();
  void TriggerAndroidUncaughtException();
};

}  // namespace vantor
