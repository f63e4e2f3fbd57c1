#pragma once

#include "core/services/Service.h"

namespace engine {
class TypeBuilder;
}

namespace vantor {

class AnalyticsObject;
class AnalyticsService;
class DataCacheLocal;
class GeoLocationApi;
class IpAddressService;
class OnlineCheckerService;
class StoreLocationController;
enum class OnlineStatus;
struct GeoLocationData;

// Where the location comes from: nowhere, the last start, or the web service in this one.
ENGINE_ENUM(GeoLocationDataSource, DEFAULT, CACHE, SYNCED);

// Where the player is, by his public IP address, and the country of his store account. Analytics hears of both.
class GeoLocationService : public engine::Shared,
                           public IService,
                           public IServiceWithDependencies,
                           public IInitSensitiveService {
 public:
  static constexpr const char* GEO_LOCATION_CACHE_KEY = "cached_geo_location_data";

  static void Describe(engine::TypeBuilder& type);
  GeoLocationService();
  ~GeoLocationService() override;

  engine::Task<ServiceInitializationResponse> AsyncInit() override;
  void ResetService() override;
  std::vector<const engine::TypeInfo*> GetDependencyClasses() const override;

  // All "unknown" until something better is known.
  const std::shared_ptr<const GeoLocationData>& GetGeoLocationData() const { return _location; }
  GeoLocationDataSource GetGeoLocationDataSource() const { return _locationSource; }
  // Asks once more; the location is the one before when there is no better answer.
  engine::Task<std::shared_ptr<const GeoLocationData>> RefreshGeoLocation();

 private:
  engine::Task<> GetGeoLocation();
  engine::Task<> FetchFromInternetIfOnline();
  engine::Task<> FetchFromInternet();
  void InitializeAnalytics();
  void SetEventContext(AnalyticsObject& item);
  void SetUserPropertyContext(AnalyticsObject& item);
  void FetchUnlessSynced();
  void OnOnlineStatusChanged(OnlineStatus status);
  void OnFocusChanged(bool hasFocus);

  engine::Ref<AnalyticsService> _analytics;
  engine::Ref<DataCacheLocal> _dataCacheLocal;
  engine::Ref<IpAddressService> _ipAddressService;
  engine::Ref<OnlineCheckerService> _onlineChecker;
  engine::Ptr<GeoLocationApi> _geoLocationApi;
  engine::Ptr<StoreLocationController> _storeLocationController;
  engine::Subscription _statusChanged, _focusChanged;
  std::shared_ptr<const GeoLocationData> _location;
  GeoLocationDataSource _locationSource = GeoLocationDataSource::DEFAULT;
};

}  // namespace vantor
