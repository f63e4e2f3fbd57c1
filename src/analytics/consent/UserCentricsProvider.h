/*
 * Provides consent in TCF v2 mode and leaves the asking to an external SDK. Init fills the remote
 * settings and the SDK status; the answers of both popups end in lastResponse, from which the
 * stored consent and the analytics parameters are made. NoticeId, NoticeVersion and
 * NeedsFirstPopup just read these members, so they should be asked only once Init has completed.
 */
#pragma once

#include <optional>

#include "analytics/consent/AGdprProvider.h"
#include "analytics/consent/ConsentSdk.h"
#include "analytics/consent/GdprRemoteConfig.h"

namespace vantor {

// Has the consent-management SDK ask, for each partner.
class UserCentricsProvider : public AGdprProvider {
 public:
  static constexpr int InitTimeoutMilliseconds = 5000;

  UserCentricsProvider(GDPRManager& manager, engine::Ref<vantor::ConsentStorage> storage,
                       engine::Ref<OnlineCheckerService> onlineChecker)
      : AGdprProvider(manager, std::move(storage), std::move(onlineChecker), ConsentModeType::TcfV2) {}

  std::string ProviderName() const override { return "UserCentrics"; }
  std::string NoticeVersion() const override { return _status.version; }
  std::string NoticeId() const override { return _remoteConfig.userCentricsNoticeId; }
  engine::Task<bool> Init() override;
  engine::Task<> ShowFirstOpenPopup() override;
  engine::Task<> ShowPopup(std::string location) override;
  engine::Task<bool> NeedsFirstPopup() override { return engine::Task<bool>::From(_status.shouldCollectConsent); }
  std::vector<AnalyticsContext> ClosePopupAnalyticsParameters() const override;

  static BannerSettings GetBannerSettings(const GdprRemoteConfig& config);

 private:
  void EnsureConsentErrorCase(const std::string& errorMessage);
  void SetUserConsent(std::string tcfString);
  ConsentSdk::Answered CompleteWith(engine::TaskCompletionSource<> done);

  // Completed once, by the SDK's status callback or by EnsureConsentErrorCase, whichever comes
  // first.
  engine::TaskCompletionSource<bool> _initTask;
  GdprRemoteConfig _remoteConfig;
  ConsentSdk::Status _status;
  ConsentSdk::Answer lastResponse;
};

}  // namespace vantor
