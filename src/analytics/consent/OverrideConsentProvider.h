/*
 * Stands in for a consent dialog in tests: no popup method shows anything, and the tasks it
 * returns are already completed. The chosen test flow takes effect in Init, which writes the
 * simulated answer into the shared consent storage.
 */
#pragma once

#include "analytics/consent/AGdprProvider.h"
#include "analytics/consent/GdprRemoteConfig.h"

namespace vantor {

// Asks nobody, and answers for the player: for tests.
class OverrideConsentProvider : public AGdprProvider {
 public:
  OverrideConsentProvider(GDPRManager& manager, engine::Ref<vantor::ConsentStorage> storage,
                          engine::Ref<OnlineCheckerService> onlineChecker, ConsentTestFlow testFlow)
      : AGdprProvider(manager, std::move(storage), std::move(onlineChecker), ConsentModeType::Boolean),
        _testFlow(testFlow) {}

  std::string ProviderName() const override { return "OverrideConsent"; }
  std::string NoticeVersion() const override { return {}; }
  std::string NoticeId() const override { return {}; }
  engine::Task<bool> Init() override {
    // Regular leaves the storage's test flag as it was. NoPopupWithConsent sets it to true, and
    // each other flow sets it to false.
    if (_testFlow != ConsentTestFlow::Regular) {
      ConsentStorage->testFlowHasConsent = _testFlow == ConsentTestFlow::NoPopupWithConsent;
    }
    return engine::Task<bool>::From(true);
  }
  engine::Task<> ShowFirstOpenPopup() override { return engine::Task<>::From(); }
  engine::Task<> ShowPopup(std::string location) override { return engine::Task<>::From(); }
  engine::Task<bool> NeedsFirstPopup() override { return engine::Task<bool>::From(false); }
  std::vector<AnalyticsContext> ClosePopupAnalyticsParameters() const override { return {}; }

 private:
  const ConsentTestFlow _testFlow;
};

}  // namespace vantor
