/*
 * Passes ad revenue, purchases and conversion events from AnalyticsService on to the Adjust SDK.
 * AsyncInit checks the settings and the SDK, builds the wrapper, attaches the joined user ids and
 * only then listens for events, since the handlers need the wrapper. The partner's own id is
 * fetched in the background and, once there, goes into the user properties and the context of
 * events. In the other direction, deferred deeplinks come from the SDK and are kept for listeners
 * that join later.
 */
#include "analytics/partners/AdjustProvider.h"

#include "analytics/partners/AdjustAnalyticsConfig.h"
#include "analytics/partners/AdjustWrapper.h"
#include "analytics/partners/PartnerSdk.h"
#include "backend/identity/DeviceIdService.h"
#include "core/async/MainThreadExecutor.h"
#include "core/log/ZelLog.h"
#include "core/services/GetService.h"
#include "core/values/StringExtensions.h"
#include "engine/base/Waits.h"
#include "engine/system/Device.h"
#include "engine/types/Describe.h"
#include "framework/analytics/AnalyticsObject.h"
#include "framework/analytics/AnalyticsService.h"
#include "framework/storage/DataCacheLocal.h"

namespace vantor {

using engine::Ptr;
using engine::Task;

namespace {

constexpr const char* kEmitter = "AdjustProvider";

}  // namespace

void AdjustProvider::Describe(engine::TypeBuilder& type) {
  type.Class<AdjustProvider>("Zelkor.Analytics.AdjustProvider")
      .Base<IService>()
      .Base<IServiceWithDependencies>()
      .Base<IInitSensitiveService>();
}

// --- start and reset ---

std::vector<const engine::TypeInfo*> AdjustProvider::GetDependencyClasses() const {
  return ServiceTypes<AnalyticsService, DataCacheLocal, DeviceIdService, MainThreadExecutor>();
}

// Settings, token and SDK are required, and without one of them the start fails. A purchase token
// or device id that isn't there only adds a note to the successful answer.
Task<ServiceInitializationResponse> AdjustProvider::AsyncInit() {
  _config = AdjustAnalyticsConfig::Instance();
  if (!_config) co_return {ServiceStatus::FAILURE, "There are no settings"};
  BindService(_analytics);
  _analytics->SendEvent("starting_adjust_provider_initialization");
  if (AppToken().empty()) co_return {ServiceStatus::FAILURE, "AppToken is missing!"};
  const Ptr<IAdjustSdk>& sdk = PartnerSdk<IAdjustSdk>::Current();
  if (!sdk) co_return {ServiceStatus::FAILURE, "This program comes without the SDK."};

  std::vector<std::string> issues;
  if (IapToken().empty()) {
    issues.emplace_back("Adjust IAPEventToken is missing! Adjust will not be able to track your IAP events!");
  }
  AdjustSdkConfig config = _config->ToAdjustConfig();
  config.sendsInBackground = config.opensDeferredDeeplinks = true;
  config.usesSkAdNetwork = false;
  config.onDeferredDeeplink = [self = engine::Ref(this)](std::string deeplink) {
    // The SDK's call is handed on to the app and dealt with there. The check stands inside the
    // posted function because the provider may be gone by the time it runs.
    engine::App::Current().Post([self, deeplink] {
      if (self) self->OnDeferredDeeplinkCallback(deeplink);
    });
  };
  _adjustWrapper = engine::New<AdjustWrapper>(sdk, std::move(config), GetService<MainThreadExecutor>(), _analytics);

  const std::string deviceId = GetService<DeviceIdService>()->DeviceIdentifier();
  if (deviceId.empty()) issues.emplace_back("Zelkor device Id not found.");
  const auto dataCache = GetService<DataCacheLocal>();
  // Awaited before the listeners are added, so that the ids are attached before the first revenue
  // event is tracked.
  co_await SetupUserId(dataCache->GetStringFromFile(AdjustStaticKeys::ANALYTICS_USER_ID_KEY), deviceId,
                       dataCache->GetStringFromFile(AdjustStaticKeys::ZELLOGIN_AUTH_ID_KEY),
                       dataCache->GetStringFromFile(AdjustStaticKeys::NATIVE_LOGIN_ID_KEY));

  _analytics->OnAdRevenue.Add(this, &AdjustProvider::OnAdRevenue);
  _analytics->OnIapRevenue.Add(this, &AdjustProvider::OnIapRevenue);
  _analytics->OnConversionEvent.Add(this, &AdjustProvider::OnConversionEvent);
  // Not awaited, so the services needn't wait for the partner's id.
  InitializeBackgroundPart().Forget();
  co_return {ServiceStatus::SUCCESS, Joined(issues, ",")};
}

void AdjustProvider::ResetService() {
  // Without _analytics the start never got as far as adding listeners.
  if (!_analytics) return;
  _analytics->OnAdRevenue.Remove(this, &AdjustProvider::OnAdRevenue);
  _analytics->OnIapRevenue.Remove(this, &AdjustProvider::OnIapRevenue);
  _analytics->OnConversionEvent.Remove(this, &AdjustProvider::OnConversionEvent);
}

Task<> AdjustProvider::InitializeBackgroundPart() {
  _adid = co_await _adjustWrapper->GetAdid();
  _analytics->SetUserProperty("adid", _adid);
  // Set only after _adid has its value; events before that go without "adid".
  _analytics->AddEventContextSetter("AdjustProvider", {this, &AdjustProvider::SetEventContext});
}

void AdjustProvider::SetEventContext(AnalyticsObject& item) {
  if (!_adid.empty()) AddParameter(item.Parameters(), "adid", _adid);
}

// --- ids ---

const std::string& AdjustProvider::AppToken() const { return _config->AppToken(); }
const std::string& AdjustProvider::IapToken() const { return _config->IAPEventToken(); }
// Needs the wrapper, so it can be called only after AsyncInit has made it.
Task<std::string> AdjustProvider::GetAdid() const { return _adjustWrapper->GetAdid(); }

Task<std::string> AdjustProvider::GetGpsAdidWithTimeout(int timeoutMilliseconds) const {
  const Task<std::string> id = _adjustWrapper->GetGpsAdid();
  // WhenAny tells which of the two ended first, and 0 is the id. Delay takes seconds: 1500
  // milliseconds become 1.5, where a division by the integer 1000 would give 1.
  if (co_await engine::WhenAny(id, engine::Delay(timeoutMilliseconds / 1000.0)) == 0) co_return id.Result();
  ZelLog::Error(kEmitter, "Fetching the GPS Adid timed out");
  co_return "";
}

Task<> AdjustProvider::SetupUserId(std::string userId, std::string deviceId, std::string authId,
                                   std::string nativeLoginId) {
  // The order of the parts is part of the text: changing it makes a different value for the same
  // user.
  return TrySetUserIdConcat(
      Joined({userId, deviceId, engine::Device::Current().UniqueId(), authId, nativeLoginId}, "|"));
}

Task<> AdjustProvider::TrySetUserIdConcat(std::string text) {
  // The same text again costs no call to the SDK. The first text is passed on even if it is empty.
  if (!_userIdConcat.empty() && _userIdConcat == text) co_return;
  co_await _adjustWrapper->AddSessionCallbackParameter("user_id_concat", text);
  _userIdConcat = std::move(text);  // not before: a reset of the services drops what waits for the update
}

void AdjustProvider::AddOnDeferredDeeplink(DeeplinkEvent::Listener listener) {
  // A deeplink that came before the listener is told at once; otherwise a late listener would
  // never hear of it.
  if (!_currentDeferredDeeplink.empty()) listener(_currentDeferredDeeplink);
  _onDeferredDeeplink.Add(std::move(listener));
}

void AdjustProvider::OnDeferredDeeplinkCallback(std::string deeplink) {
  // Stored before it is raised, so that a listener added from now on gets it too.
  _currentDeferredDeeplink = std::move(deeplink);
  _onDeferredDeeplink.Raise(_currentDeferredDeeplink);
}

// --- what the partner hears ---

void AdjustProvider::OnAdRevenue(const Ptr<AdRevenueEvent>& event) {
  // The revenue goes on as it is; the multiplier applies to purchases only.
  _adjustWrapper->TrackAdRevenue({.source = "applovin_max_sdk",
                                  .revenue = event->revenue,
                                  .currency = event->currency,
                                  .network = event->networkName,
                                  .adUnit = event->adUnitIdentifier,
                                  .placement = event->placement});
}

void AdjustProvider::OnIapRevenue(const Ptr<IapRevenueEvent>& event) {
  const double multiplier = event->revenueMultiplierAdjustFirebase;
  AdjustEvent purchase{.token = IapToken(), .transactionId = event->transactionId};
  auto& parameters = purchase.callbackParameters;
  // The two ids are left out when empty, while the parameters below are sent in any case.
  if (!event->transactionId.empty()) parameters.push_back({"iap_transaction_id", event->transactionId});
  if (!event->orderId.empty()) parameters.push_back({"order_id", event->orderId});
  parameters.push_back({"funnel_id", event->funnelId});
  parameters.push_back({"product_id", event->productId});
  parameters.push_back({"quantity", engine::NumberText(event->quantity)});
  // The multiplier applies to the unit price as well as to the total below, so the two agree: at
  // 0.5, a unit price of 0.98 is told as 0.49.
  parameters.push_back({"unit_price", engine::NumberText(event->unitPrice * multiplier)});
  // With s2sAdjustRevenue set, the purchase is still tracked with its parameters, but without an
  // amount of revenue.
  if (!event->s2sAdjustRevenue) purchase.revenue = {event->Price() * multiplier, event->currency};
  _adjustWrapper->TrackEvent(std::move(purchase));
}

void AdjustProvider::OnConversionEvent(const Ptr<ConversionEvent>& event) {
  // Each conversion event brings its own token, unlike purchases, which share the one from the
  // settings.
  _adjustWrapper->TrackEvent({.token = event->AdjustEventToken()});
}

}  // namespace vantor
