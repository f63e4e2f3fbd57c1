/*
 * Passes exceptions from the engine's log to the crash SDK, together with a user id and a session
 * id. AsyncInit starts the setup and reports success without waiting for it; InitCrashlytics goes
 * on once Firebase is ready, fetches the SDK and then subscribes to consent changes and log
 * entries. The handlers use _sdk unchecked, which holds because they are subscribed after it is
 * set. ResetService drops the subscriptions and makes a setup that is still waiting give up.
 */
#include "analytics/partners/CrashlyticsService.h"

#include <cstdlib>

#include "analytics/consent/ConsentStorage.h"
#include "analytics/partners/FirebaseInitializerService.h"
#include "analytics/partners/FirebaseSdk.h"
#include "analytics/partners/PartnerSdk.h"
#include "backend/platform/Plugins.h"
#include "core/services/GetService.h"
#include "engine/base/LogConsole.h"
#include "engine/scene/SceneObject.h"
#include "engine/types/Describe.h"
#include "framework/startup/DeveloperTools.h"
#include "session/identity/AnalyticsUserIdService.h"
#include "session/tracker/SessionTrackerService.h"

namespace vantor {

using engine::Task;

namespace {

constexpr const char* kVendorId = "cE0B0wy4Z";  // where players answer for each partner
constexpr const char* kNotSet = "not_set";
constexpr const char* kPlugin = "com.zelkor.analytics.bridge.crashlytics.CrashlyticsBridgeUtil";

}  // namespace

void CrashlyticsService::Describe(engine::TypeBuilder& type) {
  type.Class<CrashlyticsService>("Zelkor.Analytics.CrashlyticsService")
      .Base<IService>()
      .Base<IServiceWithDependencies>();
}

// The services for the user id and the session are not listed, because the setup waits for them on
// its own and can do without them.
std::vector<const engine::TypeInfo*> CrashlyticsService::GetDependencyClasses() const {
  return ServiceTypes<FirebaseInitializerService, ConsentStorage, DataCacheLocal>();
}

Task<ServiceInitializationResponse> CrashlyticsService::AsyncInit() {
  // Not awaited, so a slow or failing SDK can't hold up the start of the game.
  InitCrashlytics().Forget();
  if (kDeveloperTools) {
    debug = engine::SceneObject::Create("CrashlyticsBridgeDebug");
    debug->Add<CrashlyticsBridgeDebug>();
  }
  co_return ServiceInitializationResponse::Success;
}

void CrashlyticsService::ResetService() {
  // Tells a setup that is still waiting that its start is over.
  ++_starts;
  _subscriptions.clear();
  // The exchange empties the member first, so a second reset finds nothing to destroy.
  if (const auto commands = std::exchange(debug, {})) Destroy(commands);
}

Task<> CrashlyticsService::InitCrashlytics() {
  // Remembered across the wait below. If this is 0 and a reset comes meanwhile, _starts is 1 on
  // return and the setup stops before it subscribes anything.
  const int start = _starts;
  BindService(consentStorage);
  const bool isReady = co_await GetService<FirebaseInitializerService>()->WaitToBeReady();
  _sdk = PartnerSdk<ICrashlyticsSdk>::Current();
  if (!isReady || !_sdk || start != _starts) co_return;  // or the services have been reset meanwhile
  _subscriptions.push_back(
      consentStorage->OnUserConsentChanged.Subscribe(this, &CrashlyticsService::OnUserConsentChanged));
  TrySetUserId().Forget();
  TrySetSessionId().Forget();
  _sdk->SetReportsUncaughtExceptionsAsFatal(false);
  // Entries logged before this point are not sent.
  _subscriptions.push_back(
      engine::App::Current().Console().OnEntry.Subscribe(this, &CrashlyticsService::HandleException));
}

Task<> CrashlyticsService::TrySetUserId() {
  // A placeholder until an id is known, so reports from that time can be told apart.
  _sdk->SetUserId(kNotSet);
  // The id stored on the device comes first, since it needs no waiting. Without one, as on a first
  // start, the service has to supply it; if that fails, the placeholder stays.
  const std::string stored = GetService<DataCacheLocal>()->GetStringFromFile(AnalyticsUserIdService::ANALYTICS_USER_ID);
  if (!stored.empty()) {
    _sdk->SetUserId(stored);
    co_return;
  }
  const ServiceStatus status = co_await ServicesManager::Instance().WaitForService<AnalyticsUserIdService>();
  if (status == ServiceStatus::SUCCESS) _sdk->SetUserId(GetService<AnalyticsUserIdService>()->UserId());
}

Task<> CrashlyticsService::TrySetSessionId() {
  _sdk->SetCustomKey("sessionId", kNotSet);
  // If the tracker doesn't start, the key keeps its placeholder.
  const ServiceStatus status = co_await ServicesManager::Instance().WaitForService<SessionTrackerService>();
  if (status == ServiceStatus::SUCCESS)
    _sdk->SetCustomKey("sessionId", GetService<SessionTrackerService>()->SessionId());
}

void CrashlyticsService::HandleException(const engine::LogEntry& entry) {
  // Other kinds of entries, such as plain errors, are not recorded.
  if (entry.kind == engine::LogKind::Exception) _sdk->RecordException(entry.text, entry.stackTrace);
}

void CrashlyticsService::OnUserConsentChanged() {
  // In other consent modes the SDK's collection setting is left as it stands.
  if (consentStorage->ConsentMode() == ConsentModeType::TcfV2) {
    _sdk->SetCollectionEnabled(consentStorage->GetConsent(kVendorId));
  }
}

// --- commands ---

void CrashlyticsBridgeDebug::Describe(engine::TypeBuilder& type) {
  using T = CrashlyticsBridgeDebug;
  type.Class<T>("Zelkor.Analytics.CrashlyticsBridgeDebug")
      .Base<engine::Component>()
      .Option("ExposeClass")
      .Operation("ThrowUncaughtException", &T::ThrowUncaughtException)
      .Option("ExposeMethod")
      .Operation("TriggerEngineCrash", &T::TriggerEngineCrash)
      .Option("ExposeMethod")
      .Operation("RecordAndroidException", &T::RecordAndroidException)
      .Option("ExposeMethod")
      .Operation("TriggerAndroidUncaughtException", &T::TriggerAndroidUncaughtException)
      .Option("ExposeMethod");
}

void CrashlyticsBridgeDebug::ThrowUncaughtException() {
  throw engine::Error("Uncaught exception for testing purposes.");
}
// Ends the process at once, without unwinding or destructors, so this crash doesn't pass through
// HandleException as a logged exception would.
void CrashlyticsBridgeDebug::TriggerEngineCrash() { std::abort(); }
void CrashlyticsBridgeDebug::RecordAndroidException() { Plugins::Current().Call(kPlugin, "recordRuntimeException"); }
void CrashlyticsBridgeDebug::TriggerAndroidUncaughtException() {
  Plugins::Current().Call(kPlugin, "triggerRuntimeException");
}

}  // namespace vantor
