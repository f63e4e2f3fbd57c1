#pragma once

#include "core/services/Service.h"
#include "framework/startup/IConsentQuestion.h"

namespace engine {
class TypeBuilder;
}

namespace vantor {

class AGdprProvider;
class AnalyticsService;
class ConsentStorage;
class GdprConsentClient;
class OnlineCheckerService;

// Asks the player what his data may be used for, at his first start, and sends the answer to the maker's servers. The
// start-up of those who name this service among their dependencies waits for the answer, however long it takes.
class GDPRManager : public engine::Shared,
                    public IService,
                    public IServiceWithDependencies,
                    public IUserInteractiveService,
                    public IServiceTimeoutOverride,
                    public IInitSensitiveService,
                    public IConsentQuestion {
 public:
  static void Describe(engine::TypeBuilder& type);
  GDPRManager();
  ~GDPRManager() override;

  std::vector<const engine::TypeInfo*> GetDependencyClasses() const override;
  int InitTimeoutDelay() const override { return -1; }
  engine::Task<ServiceInitializationResponse> AsyncInit() override;
  void ResetService() override { _hasAsked = false; }
  bool IsOpen() const override;

  engine::Task<> ShowPopUp(std::string location, bool firstOpen = false);
  // For providers, after each answer that they have stored.
  void SendUserConsent(std::string language);
  engine::Event<void()> OnUserConsentChanged;

 private:
  void ReportDisplay(const std::string& location) const;
  void ReportClose(const std::string& location) const;

  engine::Ref<AnalyticsService> _analytics;
  engine::Ref<ConsentStorage> _consentStorage;
  engine::Ref<OnlineCheckerService> _onlineChecker;
  engine::Ptr<GdprConsentClient> _gdprConsentClient;
  engine::Ptr<AGdprProvider> _gdprProvider;
  bool _hasAsked = false;        // where that was needed
  bool _isFallbackMode = false;  // the provider that was asked for couldn't be used
};

}  // namespace vantor
