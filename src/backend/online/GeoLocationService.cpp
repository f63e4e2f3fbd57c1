/*
 * Finds the device's location from its public IP address, keeps it between starts and reports it
 * to analytics together with the store's country. At start a cached location is used at once and
 * refreshed in the background; without one, the start waits for the web service if the device is
 * online. Each fetched record must pass ShouldChangeFor before it replaces _location, goes to the
 * cache and marks the source as SYNCED. Until that mark is set, coming online or regaining focus
 * starts another fetch.
 */
#include "backend/online/GeoLocationService.h"

#include "backend/online/GeoLocationData.h"
#include "backend/online/IpAddressService.h"
#include "backend/online/LocationClients.h"
#include "backend/online/OnlineCheckerService.h"
#include "backend/online/StoreLocationController.h"
#include "core/services/ServicesManager.h"
#include "engine/base/App.h"
#include "engine/base/Waits.h"
#include "engine/types/Describe.h"
#include "framework/analytics/AnalyticsObject.h"
#include "framework/analytics/AnalyticsService.h"
#include "framework/storage/DataCacheLocal.h"

namespace vantor {

namespace {

constexpr const char* kEmitter = "GeoLocationService";
constexpr const char* ANALYTICS_EVENT_NAME = "fetched_location_data";
constexpr const char* ANALYTICS_ATTRIBUTE_COUNTRY_CODE = "country_code";
constexpr const char* ANALYTICS_ATTRIBUTE_STORE_COUNTRY_CODE = "store_country_code";
constexpr double kStoreLocationBudget = 2;  // seconds, the time for the location included
constexpr int kMostRequests = 4;            // of one fetch, until the answer names a country

}  // namespace

void GeoLocationService::Describe(engine::TypeBuilder& type) {
  type.Class<GeoLocationService>("Zelkor.GeoLocation.GeoLocationService").Base<IService>();
}

// _location starts as a record full of unknowns rather than null, so the code below reads it
// without a check.
GeoLocationService::GeoLocationService()
    : _geoLocationApi(engine::New<GeoLocationApi>()), _location(std::make_shared<GeoLocationData>()) {}

// Defined here because the header only declares the classes that the members hold.
GeoLocationService::~GeoLocationService() = default;

std::vector<const engine::TypeInfo*> GeoLocationService::GetDependencyClasses() const {
  return ServiceTypes<AnalyticsService, DataCacheLocal, IpAddressService, OnlineCheckerService>();
}

engine::Task<ServiceInitializationResponse> GeoLocationService::AsyncInit() {
  BindService(_onlineChecker);
  BindService(_analytics);
  BindService(_dataCacheLocal);
  BindService(_ipAddressService);
  // Comes after the binding above, as the controller is given the cache.
  _storeLocationController = engine::New<StoreLocationController>(_dataCacheLocal);

  const engine::CancellationTokenSource budget;
  // The clock starts before the location is fetched, so a slow fetch uses up the time for the
  // store. A fetch of 1.5 seconds leaves it 0.5. The fetch itself doesn't get the token and isn't
  // cut short.
  engine::Delay(kStoreLocationBudget, budget.Token()).OnDone([budget] { budget.Cancel(); });
  co_await GetGeoLocation();
  co_await _storeLocationController->GetStoreLocation(budget.Token());
  // The delay waits on the same token, so this ends it when both answers came early.
  budget.Cancel();

  InitializeAnalytics();
  // Subscribed only after the first fetch, so that a change of status during it doesn't start a
  // second one.
  _statusChanged = _onlineChecker->OnOnlineStatusChanged.Subscribe(this, &GeoLocationService::OnOnlineStatusChanged);
  _focusChanged = engine::App::Current().FocusChanged.Subscribe(this, &GeoLocationService::OnFocusChanged);
  co_return ServiceInitializationResponse::Success;
}

void GeoLocationService::ResetService() {
  _statusChanged.Dispose();
  _focusChanged.Dispose();
}

// --- the location ---

engine::Task<> GeoLocationService::GetGeoLocation() {
  const auto stored = _dataCacheLocal->GetObject<GeoLocationData>(GEO_LOCATION_CACHE_KEY);
  // With nothing stored, the start waits for the web service; offline it goes on with the
  // unknowns.
  if (!stored) co_return co_await FetchFromInternetIfOnline();
  _location = stored;
  _locationSource = GeoLocationDataSource::CACHE;
  // Started last, because the fetch may replace the location and source set just above.
  FetchFromInternetIfOnline().Forget();
}

engine::Task<std::shared_ptr<const GeoLocationData>> GeoLocationService::RefreshGeoLocation() {
  co_await FetchFromInternetIfOnline();
  co_return _location;
}

engine::Task<> GeoLocationService::FetchFromInternetIfOnline() {
  if (co_await _onlineChecker->IsOnline()) co_await FetchFromInternet();
}

engine::Task<> GeoLocationService::FetchFromInternet() {
  std::shared_ptr<GeoLocationData> answer;
  // Stops at the first answer with a country. Only the last answer is kept, so after four without
  // a country the fourth is the one compared below.
  for (int i = 0; i < kMostRequests && !(answer && answer->AreCriticalPropertiesSet()); ++i) {
    answer = co_await _geoLocationApi->GetGeoLocation(_ipAddressService->GetIpAddress());
  }
  // Covers a missing answer as well. A rejected answer leaves the source as it was, so a cached
  // location is asked for again at the next chance.
  if (!_location->ShouldChangeFor(answer.get())) co_return;
  _location = answer;
  _locationSource = GeoLocationDataSource::SYNCED;
  _dataCacheLocal->SetObject(GEO_LOCATION_CACHE_KEY, answer);
  // Sent after the new location is in place, because SetEventContext reads the country and source
  // from the members.
  _analytics->SendEvent(ANALYTICS_EVENT_NAME);
}

void GeoLocationService::FetchUnlessSynced() {
  // Once synced, only RefreshGeoLocation asks again.
  if (_locationSource != GeoLocationDataSource::SYNCED) FetchFromInternetIfOnline().Forget();
}
void GeoLocationService::OnOnlineStatusChanged(OnlineStatus status) {
  if (status == OnlineStatus::ONLINE) FetchUnlessSynced();
}
void GeoLocationService::OnFocusChanged(bool hasFocus) {
  if (hasFocus) FetchUnlessSynced();
}

// --- analytics ---

void GeoLocationService::InitializeAnalytics() {
  // These properties take the values known now, while the setters added below read the members
  // whenever they are called.
  _analytics->SetUserProperty("country", _location->CountryName());
  _analytics->SetUserProperty(ANALYTICS_ATTRIBUTE_COUNTRY_CODE, _location->CountryCode());
  _analytics->SetUserProperty("continent", _location->ContinentName());
  _analytics->SetUserProperty("region", _location->Region());
  _analytics->SetUserProperty("city", _location->City());
  _analytics->SetUserProperty(ANALYTICS_ATTRIBUTE_STORE_COUNTRY_CODE, _storeLocationController->StoreLocation());
  _analytics->AddEventContextSetter(kEmitter, {this, &GeoLocationService::SetEventContext});
  _analytics->AddUserPropertyContextSetter(kEmitter, {this, &GeoLocationService::SetUserPropertyContext});
  _analytics->SendEvent(ANALYTICS_EVENT_NAME);
}

void GeoLocationService::SetEventContext(AnalyticsObject& item) {
  AddParameter(item.Parameters(), ANALYTICS_ATTRIBUTE_COUNTRY_CODE, _location->CountryCode());
  AddParameter(item.Parameters(), "country_source", _locationSource);
  // An event thus carries the country code twice, in its parameters and in its attributes.
  SetUserPropertyContext(item);
}

void GeoLocationService::SetUserPropertyContext(AnalyticsObject& item) {
  AddParameter(item.Attributes(), ANALYTICS_ATTRIBUTE_COUNTRY_CODE, _location->CountryCode());
  AddParameter(item.Attributes(), ANALYTICS_ATTRIBUTE_STORE_COUNTRY_CODE, _storeLocationController->StoreLocation());
}

}  // namespace vantor
