/*
 * Collects the player's consent through the consent-management SDK and hands it to the storage and
 * to GDPRManager. Init has to come first: it loads the remote settings, which supply the notice id
 * and the banner image, and gets the SDK's status. Either popup then leads through CompleteWith,
 * which keeps the SDK's answer, fetches the TCF string and has SetUserConsent store both before
 * the popup's task completes. The kept answer also feeds the analytics parameters for closing the
 * popup.
 */
#include "analytics/consent/UserCentricsProvider.h"

#include "analytics/consent/GDPRManager.h"
#include "analytics/consent/GdprConfig.h"
#include "backend/online/OnlineCheckerService.h"
#include "core/log/ZelLog.h"
#include "engine/base/LogConsole.h"
#include "framework/storage/SavedTogether.h"

namespace vantor {

using engine::Task;

namespace {

struct CurrentSdk {
  std::unique_ptr<ConsentSdk> sdk = std::make_unique<ConsentSdk>();
};

}  // namespace

ConsentSdk& ConsentSdk::Current() { return *engine::App::Current().Static<CurrentSdk>().sdk; }
// Destroys the SDK object used so far, so a reference got earlier from Current() must not be used
// afterwards.
void ConsentSdk::SetCurrent(std::unique_ptr<ConsentSdk> sdk) {
  engine::App::Current().Static<CurrentSdk>().sdk = std::move(sdk);
}

Task<bool> UserCentricsProvider::Init() {
  // The first result is final, whether true or false: later calls return it and don't start the
  // SDK again.
  if (_initTask.GetTask().IsCompleted()) co_return co_await _initTask.GetTask();
  // Loaded before Initialize, because NoticeId() reads the settings id from it.
  _remoteConfig = RemoteSettingsHandler::GetConfig();
  if (co_await OnlineChecker->IsOnline()) {
    const engine::Ref self(this);
    ConsentSdk::Current().Initialize(
        {.settingsId = NoticeId(), .timeoutMillis = InitTimeoutMilliseconds},
        [self](ConsentSdk::Status status) {
          if (!self) return;
          // Stored before the result is set, since whoever awaits Init may read NeedsFirstPopup or
          // NoticeVersion from it next.
          self->_status = std::move(status);
          self->_initTask.TrySetResult(true);
        },
        [self](const std::string& message) {
          if (self) self->EnsureConsentErrorCase(message);
        });
  } else {
    EnsureConsentErrorCase("Client is offline and no consent data found.");
  }
  co_return co_await _initTask.GetTask();
}

// What was answered earlier holds without the SDK, too.
void UserCentricsProvider::EnsureConsentErrorCase(const std::string& errorMessage) {
  // With a stored TCF string Init gives true and no error is logged; with none the error is logged
  // and Init gives false.
  const bool isAnswered = !ConsentStorage->TcfV2Consent().empty();
  if (!isAnswered) ZelLog::Error("UserCentricsProvider", "UserCentricsProvider.Init: " + errorMessage);
  _initTask.TrySetResult(isAnswered);
}

Task<> UserCentricsProvider::ShowFirstOpenPopup() {
  const engine::TaskCompletionSource<> done;
  ConsentSdk::Current().ShowFirstLayer(GetBannerSettings(_remoteConfig), CompleteWith(done));
  return done.GetTask();
}

Task<> UserCentricsProvider::ShowPopup(std::string location) {
  const engine::TaskCompletionSource<> done;
  ConsentSdk::Current().ShowSecondLayer(CompleteWith(done));
  return done.GetTask();
}

ConsentSdk::Answered UserCentricsProvider::CompleteWith(engine::TaskCompletionSource<> done) {
  return [self = engine::Ref(this), done](ConsentSdk::Answer answer) {
    if (!self) return;
    self->lastResponse = std::move(answer);
    ConsentSdk::Current().GetTcfData([self, done](std::string tcString) {
      // An answer arriving after the task has completed isn't stored again.
      if (self && !done.GetTask().IsCompleted()) self->SetUserConsent(std::move(tcString));
      done.TrySetResult();
    });
  };
}

void UserCentricsProvider::SetUserConsent(std::string tcfString) {
  vantor::ConsentStorage::ConsentMap map;
  for (const auto& consent : lastResponse.consents) {
    // An essential partner is Mandatory whatever its status says.
    const Consent value = consent.isEssential ? Consent::Mandatory
                          : consent.status    ? Consent::Accepted
                                              : Consent::Declined;
    // With a repeated template id the first entry stays and the later one is only logged.
    if (!map.try_emplace(consent.templateId, static_cast<int>(value)).second) {
      engine::LogInfo("Couldn't add " + consent.templateId + " to consentMap");
    }
  }
  {
    const SavedTogether save;
    ConsentStorage->SetTcfV2Consent(std::move(tcfString));
    ConsentStorage->FromDictionary(map);
  }
  GdprManager->SendUserConsent(_status.defaultLanguage);
}

std::vector<AnalyticsContext> UserCentricsProvider::ClosePopupAnalyticsParameters() const {
  std::vector<AnalyticsContext> events;
  for (const auto& consent : lastResponse.consents) {
    AnalyticsContext& parameters = events.emplace_back();
    AddAnalyticsParameters(parameters);
    parameters.Add({{"vendor_id", consent.templateId},
                    {"vendor_name", consent.dataProcessor},
                    {"consent_type", engine::EnumText(lastResponse.interaction)},
                    {"consent_given", consent.status},
                    {"vendor_version", consent.version},
                    {"vendor_essential", consent.isEssential}});
  }
  return events;
}

BannerSettings UserCentricsProvider::GetBannerSettings(const GdprRemoteConfig& config) {
  BannerSettings settings;
  settings.firstLayer.headerImageUrl = config.firstLayerImageUrl.empty()
                                           ? GdprConfig::Instance()->contentUrl + "/gdpr/HandShake_x4_v3.png"
                                           : config.firstLayerImageUrl;
  // Scales the default height: 1 keeps it, 0.5 halves it.
  settings.firstLayer.headerImageHeight *= config.firstLayerImageHeightScale;
  return settings;
}

}  // namespace vantor
