/*
 * Runs the consent question at start-up and on later request. AsyncInit picks a provider, falls
 * back to the game's own popup if the SDK's can't start, and completes only after the first
 * question is settled. ShowPopUp frames each display with events for analytics and listeners.
 * Providers store the answer themselves and then call SendUserConsent, which reads it back from
 * the storage, so that order matters.
 */
#include "analytics/consent/GDPRManager.h"

#include <algorithm>

#include "analytics/consent/GdprConsentClient.h"
#include "analytics/consent/GdprRemoteConfig.h"
#include "analytics/consent/OverrideConsentProvider.h"
#include "analytics/consent/UserCentricsProvider.h"
#include "analytics/consent/ZelkorGdprProvider.h"
#include "backend/identity/ApplicationIdService.h"
#include "backend/online/OnlineCheckerService.h"
#include "configuration/remote/IRemoteSettings.h"
#include "core/async/TasksExtensions.h"
#include "core/services/GetService.h"
#include "engine/types/Describe.h"
#include "framework/analytics/AnalyticsService.h"

namespace vantor {

using engine::Task;

void GDPRManager::Describe(engine::TypeBuilder& type) {
  type.Class<GDPRManager>("Zelkor.GDPR.GDPRManager").Base<IService>().Base<IServiceWithDependencies>();
}

GDPRManager::GDPRManager() = default;
GDPRManager::~GDPRManager() = default;

std::vector<const engine::TypeInfo*> GDPRManager::GetDependencyClasses() const {
  auto types =
      ServiceTypes<AnalyticsService, ApplicationIdService, ConsentStorage, DataCacheLocal, OnlineCheckerService>();
  std::ranges::copy(IRemoteSettings::DependencyClasses(), std::back_inserter(types));
  return types;
}

Task<ServiceInitializationResponse> GDPRManager::AsyncInit() {
  engine::Ref<DataCacheLocal> dataCache;
  BindService(_analytics);
  BindService(_consentStorage);
  BindService(dataCache);
  BindService(_onlineChecker);
  // Made before any provider, because SendUserConsent uses it without a null check.
  _gdprConsentClient = engine::New<GdprConsentClient>(_analytics, dataCache);

  const GdprRemoteConfig& config = RemoteSettingsHandler::GetConfig();
  const auto testFlow = static_cast<ConsentTestFlow>(config.consentTestFlow);
  // A test flow never overrides an answer that is already stored.
  if (testFlow != ConsentTestFlow::Regular && !_consentStorage->HasAnyConsent()) {
    _gdprProvider = engine::New<OverrideConsentProvider>(*this, _consentStorage, _onlineChecker, testFlow);
    co_await _gdprProvider->Init();
    _hasAsked = true;
    co_return ServiceInitializationResponse::Success;
  }

  if (!config.useZelkorCmp) {
    _gdprProvider = engine::New<UserCentricsProvider>(*this, _consentStorage, _onlineChecker);
  } else if (!_gdprProvider) {
    // A provider from an earlier start is kept, whereas the branch above makes a new one each
    // time.
    _gdprProvider = engine::New<ZelkorGdprProvider>(*this, _consentStorage, _onlineChecker);
  }
  if (!co_await _gdprProvider->Init()) {
    _isFallbackMode = true;
    // The game's own popup is itself the fallback, so when it fails there is nothing left to try.
    if (config.useZelkorCmp) co_return {ServiceStatus::FAILURE, "ZelkorGdprProvider failed to init."};
    // Constructing it also moves the storage to this provider's consent mode, so lookups stop
    // using the mode of the one that failed.
    _gdprProvider = engine::New<ZelkorGdprProvider>(*this, _consentStorage, _onlineChecker);
    co_await _gdprProvider->Init();
  }
  co_await ShowPopUp("first_open", true);
  _hasAsked = true;
  co_return ServiceInitializationResponse::Success;
}

bool GDPRManager::IsOpen() const {
  // May be asked before AsyncInit has bound the storage, so it looks the service up and accepts
  // that there is none. Stored consent closes the question even if this run hasn't asked.
  const auto storage = TryGetService<ConsentStorage>();
  return !_hasAsked && !(storage && storage->HasAnyConsent());
}

Task<> GDPRManager::ShowPopUp(std::string location, bool firstOpen) {
  // Leaves before any event, so a start that needs no question reports no display. Later requests
  // skip this check.
  if (firstOpen && !co_await _gdprProvider->NeedsFirstPopup()) co_return;
  ReportDisplay(location);
  OnUserInteractionStart.Raise();
  co_await (firstOpen ? _gdprProvider->ShowFirstOpenPopup() : _gdprProvider->ShowPopup(location));
  OnUserInteractionEnd.Raise();
  ReportClose(location);
}

// Each display has an id of its own, which its events share.
void GDPRManager::ReportDisplay(const std::string& location) const {
  // The new id must be set before the parameters are gathered, or the event would carry that of
  // the previous display.
  _gdprProvider->SetDisplayId();
  AnalyticsContext parameters;
  _gdprProvider->AddAnalyticsParameters(parameters);
  parameters.Add({{"location", location}, {"is_fallback_mode", _isFallbackMode}});
  _analytics->SendEvent("display_cmp_popup", parameters);
}

void GDPRManager::ReportClose(const std::string& location) const {
  // The provider returns one set of parameters per reported item, so a single answer can send
  // several events.
  for (AnalyticsContext& parameters : _gdprProvider->ClosePopupAnalyticsParameters()) {
    parameters.Add({{"location", location}, {"is_fallback_mode", _isFallbackMode}});
    _analytics->SendEvent("close_cmp_popup", parameters);
  }
}

void GDPRManager::SendUserConsent(std::string language) {
  const bool isTcf = _consentStorage->ConsentMode() == ConsentModeType::TcfV2;
  const bool hasServer = !_gdprConsentClient->BaseUrl().empty();
  // Without a server address nothing is sent, but listeners below are still told. Sending isn't
  // awaited and failures are only logged, so a slow or broken connection can't hold up the player.
  if (hasServer)
    _gdprConsentClient
        ->SendData(_consentStorage->GetJson(), _gdprProvider->ProviderName(), _gdprProvider->NoticeId(),
                   _gdprProvider->NoticeVersion(), std::move(language), isTcf ? _consentStorage->TcfV2Consent() : "")
        .Forget(LogTaskException);
  OnUserConsentChanged.Raise();
}

}  // namespace vantor
