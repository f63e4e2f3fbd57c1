/*
 * Forwards user events and purchases to the GameAnalytics SDK and switches its event submission by
 * the player's consent. All calls to the SDK go through Execute, which hands them to the main
 * thread executor, so handlers may be called elsewhere. AsyncInit fetches the SDK, has it
 * initialized once, subscribes the handlers and applies the current consent; ResetService
 * unsubscribes them.
 */
#include "analytics/partners/GameAnalyticsProvider.h"

#include "analytics/consent/ConsentStorage.h"
#include "analytics/partners/GameAnalyticsSdk.h"
#include "analytics/partners/PartnerSdk.h"
#include "core/async/MainThreadExecutor.h"
#include "core/services/ServicesManager.h"
#include "core/values/MathHelper.h"
#include "engine/base/LogConsole.h"
#include "engine/types/Describe.h"
#include "framework/analytics/AnalyticsObject.h"
#include "framework/analytics/AnalyticsService.h"

namespace vantor {

namespace {

constexpr const char* kVendorId = "bQTbuxnTb";  // where players answer for each partner

// Belongs to the App and not to the provider, so it outlasts a reset of the services and the SDK
// isn't initialized a second time.
struct GameAnalyticsStarts {
  bool isInitialized = false;
};

}  // namespace

void GameAnalyticsProvider::Describe(engine::TypeBuilder& type) {
  type.Class<GameAnalyticsProvider>("Zelkor.Analytics.GameAnalyticsProvider")
      .Base<IService>()
      .Base<IServiceWithDependencies>();
}

std::vector<const engine::TypeInfo*> GameAnalyticsProvider::GetDependencyClasses() const {
  return ServiceTypes<AnalyticsService, ConsentStorage, MainThreadExecutor>();
}

engine::Task<ServiceInitializationResponse> GameAnalyticsProvider::AsyncInit() {
  BindService(analytics);
  BindService(consentStorage);
  BindService(mainThreadExecutor);
  _sdk = PartnerSdk<IGameAnalyticsSdk>::Current();
  // Leaves before anything is subscribed, so no handler runs without an SDK.
  if (!_sdk) co_return {ServiceStatus::FAILURE, "This program comes without the SDK."};
  Execute([](IGameAnalyticsSdk& sdk) {
    // The exchange sets the flag and returns its old value, so just the first call gets through to
    // Initialize.
    if (!std::exchange(engine::App::Current().Static<GameAnalyticsStarts>().isInitialized, true)) sdk.Initialize();
  });
  analytics->OnEvent.Add(this, &GameAnalyticsProvider::SendEvent);
  analytics->OnIapRevenue.Add(this, &GameAnalyticsProvider::SendIapRevenue);
  consentStorage->OnUserConsentChanged.Add(this, &GameAnalyticsProvider::UpdateUserConsent);
  // The subscription reports changes, so the present state has to be applied by hand, after
  // Initialize has been requested.
  UpdateUserConsent();
  co_return ServiceInitializationResponse::Success;
}

void GameAnalyticsProvider::ResetService() {
  // Both services are empty if the provider was never started.
  if (analytics) {
    analytics->OnEvent.Remove(this, &GameAnalyticsProvider::SendEvent);
    analytics->OnIapRevenue.Remove(this, &GameAnalyticsProvider::SendIapRevenue);
  }
  if (consentStorage) consentStorage->OnUserConsentChanged.Remove(this, &GameAnalyticsProvider::UpdateUserConsent);
}

void GameAnalyticsProvider::Execute(std::function<void(IGameAnalyticsSdk&)> call) const {
  // The call may run after the caller has returned. It therefore holds its own reference to the
  // SDK, and the lambdas passed in must capture by value, as those here do.
  mainThreadExecutor->ExecuteInUpdate([sdk = _sdk, call = std::move(call)] { call(*sdk); });
}

void GameAnalyticsProvider::UpdateUserConsent() {
  // With TcfV2 the answer for this partner decides, otherwise the general one for third-party
  // analytics.
  const bool isByPartner = consentStorage->ConsentMode() == ConsentModeType::TcfV2;
  const bool isAllowed = isByPartner ? consentStorage->GetConsent(kVendorId)
                                     : consentStorage->GetConsent(ConsentKeys::ThirdPartyAnalytics);
  Execute([isAllowed](IGameAnalyticsSdk& sdk) { sdk.SetEnabledEventSubmission(isAllowed); });
}

void GameAnalyticsProvider::SendEvent(const engine::Ptr<UserEvent>& event) {
  // An event without a key is logged as an exception and not sent.
  if (event->Key().empty()) return engine::LogException(engine::Error("UserEvent key is null or empty."));
  Execute([event](IGameAnalyticsSdk& sdk) { sdk.NewDesignEvent(event->Key(), event->EventValue()); });
}

// In whole units of the currency.
void GameAnalyticsProvider::SendIapRevenue(const engine::Ptr<IapRevenueEvent>& event) {
  Execute([event](IGameAnalyticsSdk& sdk) {
    // The cast cuts off the fraction and doesn't round: 4.99 is told as 4, and 0.99 as 0.
    sdk.NewBusinessEvent(event->currency, ClampToInt(static_cast<int64_t>(event->Price())), "IAP", event->productId,
                         event->source);
  });
}

}  // namespace vantor
