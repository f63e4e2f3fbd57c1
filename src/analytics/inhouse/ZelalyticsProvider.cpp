/*
 * Carries events from AnalyticsService to a Pub/Sub client, sorted by kind into four controllers.
 * The constructor subscribes at once, while the controllers come only in AsyncInit; what arrives
 * before that waits in _pending. AsyncInit then hands the waiting events over in their order and
 * starts FlushPendingData, which fetches a token if needed and sends. ResetService takes the
 * controllers away but keeps the client and the subscriptions, so later events wait again for the
 * next AsyncInit.
 */
#include "analytics/inhouse/ZelalyticsProvider.h"

#include "analytics/inhouse/DummyEvent.h"
#include "analytics/inhouse/GoogleServiceAccount.h"
#include "analytics/inhouse/PubSubClient.h"
#include "analytics/inhouse/ZelalyticsEventsController.h"
#include "analytics/inhouse/ZelalyticsUserPropertiesController.h"
#include "core/services/GetService.h"
#include "framework/analytics/AnalyticsObject.h"
#include "framework/analytics/AnalyticsService.h"

namespace vantor {

using engine::New;
using engine::Ptr;

void ZelalyticsProvider::Describe(engine::TypeBuilder& type) {
  type.Class<ZelalyticsProvider>("Zelkor.Zelalytics.ZelalyticsProvider").Base<IService>();
}

ZelalyticsProvider::ZelalyticsProvider() {
  const Ptr<GoogleServiceAccount> account = GoogleServiceAccount::Find();
  // From here on a null _pubSubClient is the sign that nothing is to be gathered: no listener is
  // added, and AsyncInit succeeds without controllers.
  if (!account) return;
  _pubSubClient = New<PubSubClient>(account);
  _dummyEvent = New<DummyEvent>(_pubSubClient);
  _dummyEvent->Send();

  AnalyticsService& analytics = *ServicesManager::Instance().GetService<AnalyticsService>(true);
  analytics.OnEvent.Add(this, &ZelalyticsProvider::Take<User, false, UserEvent>);
  analytics.OnEarlyEvent.Add(this, &ZelalyticsProvider::Take<User, true, UserEvent>);
  analytics.OnIapRevenue.Add(this, &ZelalyticsProvider::Take<Iap, true, IapRevenueEvent>);
  analytics.OnAdRevenue.Add(this, &ZelalyticsProvider::Take<Ad, true, AdRevenueEvent>);
  analytics.OnConversionEvent.Add(this, &ZelalyticsProvider::Take<Conversion, true, ConversionEvent>);
  analytics.OnUserProperty.Add(this, &ZelalyticsProvider::TakeProperties);
}
ZelalyticsProvider::~ZelalyticsProvider() = default;

std::vector<const engine::TypeInfo*> ZelalyticsProvider::GetDependencyClasses() const {
  return ServiceTypes<AnalyticsService, DataCacheLocal>();
}

engine::Task<ServiceInitializationResponse> ZelalyticsProvider::AsyncInit() {
  if (!_pubSubClient) co_return ServiceInitializationResponse::Success;
  const auto dataCache = GetService<DataCacheLocal>();
  // Indexed by Kind, so the order must follow the enum: Ad is 2 and gets
  // "ZelalyticsAdEventsBatches". A new kind needs its key at the same place.
  constexpr const char* kBatchCacheKeys[] = {"ZelalyticsUserEventsBatches", "ZelalyticsIapEventsBatches",
                                             "ZelalyticsAdEventsBatches", "ZelalyticsConversionEventsBatches"};
  for (size_t kind = 0; kind < Count; ++kind) {
    _eventsControllers[kind] = New<ZelalyticsEventsController>(kBatchCacheKeys[kind], dataCache, _pubSubClient);
  }
  _userPropertiesController = New<ZelalyticsUserPropertiesController>(dataCache, _pubSubClient);

  for (const auto& [kind, event] : std::exchange(_pending, {})) _eventsControllers[kind]->SendEvent(event);
  // TakeProperties drops what comes while there is no controller, so the whole set is fetched here
  // once.
  TakeProperties(GetService<AnalyticsService>()->UserProperties());
  FlushPendingData().Forget();
  co_return ServiceInitializationResponse::Success;
}

void ZelalyticsProvider::ResetService() {
  if (!_userPropertiesController) return;
  // Each pointer is emptied before its controller is disposed of, so that Take puts an event that
  // comes from now on into _pending.
  for (auto& controller : _eventsControllers) std::exchange(controller, nullptr)->Dispose();
  std::exchange(_userPropertiesController, nullptr)->Dispose();
  _pubSubClient->StopFetchToken();
}

engine::Task<> ZelalyticsProvider::FlushPendingData() {
  if (!_pubSubClient->IsTokenValid()) co_await _pubSubClient->FetchToken();
  if (!_userPropertiesController) co_return;  // a reset came first
  for (const auto& controller : _eventsControllers) controller->SendPendingEvents();
  _userPropertiesController->TriggerFlusher();
}

template <ZelalyticsProvider::Kind kind, bool isUrgent, class Event>
void ZelalyticsProvider::Take(const Ptr<Event>& event) {
  Take(kind, isUrgent, *event);
}

void ZelalyticsProvider::Take(Kind kind, bool isUrgent, const UserEvent& event) {
  const auto& controller = _eventsControllers[kind];
  // Both before AsyncInit and after a reset. Urgency isn't kept, as FlushPendingData sends for
  // each controller anyway.
  if (!controller) {
    _pending.emplace_back(kind, event);
    return;
  }
  controller->SendEvent(AnalyticsEvent(event));
  if (isUrgent) controller->SendPendingEvents();
}

void ZelalyticsProvider::TakeProperties(const Ptr<UserProperties>& properties) {
  if (_userPropertiesController) _userPropertiesController->SetUserProperty(*properties);
}

}  // namespace vantor
