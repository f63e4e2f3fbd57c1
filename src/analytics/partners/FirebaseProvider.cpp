/*
 * Translates the game's analytics events and revenue into Firebase events. AsyncInit subscribes a
 * handler for each of four kinds of event; the handlers build names and parameters and hand them
 * to Log, which waits for the Firebase check before sending. Events raised early are thus held
 * back, not lost, provided the check succeeds. ResetService takes the handlers off again.
 */
#include "analytics/partners/FirebaseProvider.h"

#include "analytics/partners/FirebaseInitializerService.h"
#include "analytics/partners/PartnerSdk.h"
#include "core/services/ServicesManager.h"
#include "engine/types/Describe.h"
#include "framework/analytics/AnalyticsObject.h"
#include "framework/analytics/AnalyticsService.h"

namespace vantor {

using engine::Ptr;
using engine::Task;
using Parameters = std::vector<FirebaseParameter>;

void FirebaseProvider::Describe(engine::TypeBuilder& type) {
  type.Class<FirebaseProvider>("Zelkor.Analytics.FirebaseProvider").Base<IService>().Base<IServiceWithDependencies>();
}

std::vector<const engine::TypeInfo*> FirebaseProvider::GetDependencyClasses() const {
  return ServiceTypes<AnalyticsService, FirebaseInitializerService>();
}

Task<ServiceInitializationResponse> FirebaseProvider::AsyncInit() {
  BindService(_analytics);
  BindService(_initializer);
  // Subscribed before Firebase is known to be ready, so events from the start of the game are
  // caught as well; Log does the waiting.
  _analytics->OnEvent.Add(this, &FirebaseProvider::SendEvent);
  _analytics->OnIapRevenue.Add(this, &FirebaseProvider::SendIapRevenue);
  _analytics->OnAdRevenue.Add(this, &FirebaseProvider::SendAdRevenue);
  _analytics->OnConversionEvent.Add(this, &FirebaseProvider::SendConversionEvent);
  InitializeFirebase().Forget();
  co_return ServiceInitializationResponse::Success;
}

void FirebaseProvider::ResetService() {
  // Empty when the service was reset without having been started.
  if (!_analytics) return;
  _analytics->OnEvent.Remove(this, &FirebaseProvider::SendEvent);
  _analytics->OnIapRevenue.Remove(this, &FirebaseProvider::SendIapRevenue);
  _analytics->OnAdRevenue.Remove(this, &FirebaseProvider::SendAdRevenue);
  _analytics->OnConversionEvent.Remove(this, &FirebaseProvider::SendConversionEvent);
}

Task<> FirebaseProvider::InitializeFirebase() {
  co_await _initializer->StatusTask();
  const Ptr<IFirebaseSdk> sdk = PartnerSdk<IFirebaseSdk>::Current();
  if (!sdk) co_return;
  // To be decided before a real SDK comes in: events begin before the player is asked what his data may be used for,
  // and whatever he answers counts as a yes here. ConsentStorage knows better.
  sdk->SetCollectionEnabled(true);
  sdk->SetConsent(true, true);
}

// --- the form of the SDK ---

std::string FirebaseProvider::CleanEventName(std::string eventName) {
  // Bytes from 0x80 up are kept, so letters outside ASCII stay whole in UTF-8. The cast matters,
  // because std::isalnum is undefined for negative char values. "level-up 2" becomes "level_up_2".
  for (char& c : eventName) {
    const auto byte = static_cast<unsigned char>(c);
    if (std::isalnum(byte) == 0 && byte < 0x80) c = '_';
  }
  // "3d_start" becomes "event_3d_start"; an empty name stays empty.
  const bool beginsWithDigit = !eventName.empty() && std::isdigit(static_cast<unsigned char>(eventName.front())) != 0;
  return beginsWithDigit ? "event_" + eventName : eventName;
}

Parameters FirebaseProvider::ConvertIntoFirebaseParameters(const ParametersList& parameters, float eventValue) {
  // The value goes in first, so the limit below can't cut it off.
  Parameters converted = {{"value", static_cast<double>(eventValue)}};
  for (const AnalyticsAttribute& parameter : parameters) {
    // The value takes one of the 25 places, so an event with 30 parameters keeps its first 24 and
    // the rest are dropped silently. Order therefore matters to whoever fills the list.
    if (converted.size() == kMostParameters) break;
    converted.push_back({parameter.key, parameter.value});
  }
  return converted;
}

// Takes its arguments by value because it can be suspended long after the handler has returned;
// references to the handlers' temporaries would dangle by then.
Task<> FirebaseProvider::Log(std::vector<std::string> names, Parameters parameters) {
  if (!co_await _initializer->WaitToBeReady()) co_return;
  // The SDK is used without a null check: when there is none, the check answers with a failure and
  // the line above returns.
  for (const std::string& name : names) PartnerSdk<IFirebaseSdk>::Current()->LogEvent(name, parameters);
}

// --- what it hears ---

void FirebaseProvider::SendEvent(const Ptr<UserEvent>& event) {
  Log({CleanEventName(event->Key())}, ConvertIntoFirebaseParameters(event->Parameters(), event->EventValue())).Forget();
}

void FirebaseProvider::SendConversionEvent(const Ptr<ConversionEvent>& event) {
  Log({CleanEventName(event->EventName())}, ConvertIntoFirebaseParameters(event->Parameters(), event->EventValue()))
      .Forget();
}

void FirebaseProvider::SendIapRevenue(const Ptr<IapRevenueEvent>& event) {
  // Applied to the unit price and the total alike, so the two stay in proportion: with 0.5, a unit
  // price of 10 is told as 5.
  const double multiplier = event->revenueMultiplierAdjustFirebase;
  // Stored as int64_t, so the quantity goes out as a whole number and not as a double.
  Parameters parameters = {{"quantity", int64_t{event->quantity}},
                           {"price", event->unitPrice * multiplier},
                           {"value", event->Price() * multiplier},
                           {"currency", event->currency},
                           {"item_id", event->productId}};
  // Left out when unknown, so that no empty id is sent.
  if (!event->transactionId.empty()) parameters.push_back({"transaction_id", event->transactionId});
  Log({"purchase"}, std::move(parameters)).Forget();
}

void FirebaseProvider::SendAdRevenue(const Ptr<AdRevenueEvent>& event) {
  // One ad gives two events with the same parameters, sent in this order after a single wait.
  Log({"ad_impression", "custom_ad_impression"}, {{"ad_platform", event->mediationName},
                                                  {"ad_source", event->networkName},
                                                  {"ad_unit_name", event->adUnitIdentifier},
                                                  {"ad_format", event->placement},
                                                  {"currency", event->currency},
                                                  {"value", event->revenue},
                                                  {"value", static_cast<double>(event->EventValue())}})
      .Forget();
}

}  // namespace vantor
