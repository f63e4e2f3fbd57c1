#pragma once

#include "analytics/consent/PrivacyService.h"
#include "backend/identity/ZelkorerCheckerService.h"

namespace vantor {

class AnalyticsObject;
class DataCacheLocal;

// Knows the id by which advertisers know this device, and adds it to every event.
class IdfaManager : public engine::Shared,
                    public IService,
                    public IServiceWithDependencies,
                    public IServiceTimeoutOverride,
                    public IAdvertisingId {
 public:
  static constexpr const char* IDFA_CONSENT_ANSWERED_CACHE_KEY = "IDFA_CONSENT_ANSWERED";
  static constexpr const char* IDFA_CACHE_KEY = "IDFA_VALUE";
  static constexpr const char* NATIVE_ERROR_IDFA = "NATIVE_ERROR";  // what the plug-in tells in place of an id
  static constexpr const char* DEFAULT_IDFA = "00000000-0000-0000-0000-000000000000";
  static void Describe(engine::TypeBuilder& type);

  std::vector<const engine::TypeInfo*> GetDependencyClasses() const override;
  int InitTimeoutDelay() const override { return -1; }
  engine::Task<ServiceInitializationResponse> AsyncInit() override;
  void ResetService() override {}

  // The last real one when the device tells none now; empty when there never was one.
  std::string GetIdfa() override;
  // What devices tell in place of an id.
  static bool IsDefaultIdfa(std::string_view idfa) { return idfa.empty() || idfa == DEFAULT_IDFA; }
  PrivacyUserConsent GetUserConsent() const { return _privacyService->GetUserConsent(); }
  bool IsUserLat() const { return _privacyService->IsUserLat(); }

 private:
  std::string AskDevice();
  void SetEventContext(AnalyticsObject& item);

  engine::Ref<DataCacheLocal> _dataCacheLocal;
  engine::Ref<PrivacyService> _privacyService;
  std::string _idfa;  // what the device said; it isn't asked again
  bool _hasFailed = false;
};

}  // namespace vantor
