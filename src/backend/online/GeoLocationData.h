#pragma once

#include <string>

namespace engine {
class TypeBuilder;
}

namespace vantor {

// Where a device is, as the geolocation service answers it.
struct GeoLocationData {
  static constexpr const char* UNKNOWN = "unknown";
  static void Describe(engine::TypeBuilder& type);

  const std::string& City() const { return geoplugin_city; }
  const std::string& Region() const { return geoplugin_region; }
  const std::string& CountryCode() const { return geoplugin_countryCode; }
  const std::string& CountryName() const { return geoplugin_countryName; }
  const std::string& ContinentName() const { return geoplugin_continentName; }

  // Whether the country is known.
  bool AreCriticalPropertiesSet() const;
  // Whether the other record should take the place of this one. Without a country it only does when it knows at least
  // as much.
  bool ShouldChangeFor(const GeoLocationData* newerData) const;
  bool IsOtherMoreComplete(const GeoLocationData& otherData) const;
  std::string ToString() const;

  std::string geoplugin_request = UNKNOWN;
  int geoplugin_status = -1;
  std::string geoplugin_delay = UNKNOWN;
  std::string geoplugin_credit = UNKNOWN;
  std::string geoplugin_city = UNKNOWN;
  std::string geoplugin_region = UNKNOWN;
  std::string geoplugin_regionCode = UNKNOWN;
  std::string geoplugin_regionName = UNKNOWN;
  std::string geoplugin_areaCode = UNKNOWN;
  std::string geoplugin_dmaCode = UNKNOWN;
  std::string geoplugin_countryCode = UNKNOWN;
  std::string geoplugin_countryName = UNKNOWN;
  int geoplugin_inEU = -1;
  int geoplugin_euVATrate = -1;
  std::string geoplugin_continentCode = UNKNOWN;
  std::string geoplugin_continentName = UNKNOWN;
  std::string geoplugin_latitude = UNKNOWN;
  std::string geoplugin_longitude = UNKNOWN;
  std::string geoplugin_locationAccuracyRadius = UNKNOWN;
  std::string geoplugin_timezone = UNKNOWN;
  std::string geoplugin_currencyCode = UNKNOWN;
  std::string geoplugin_currencySymbol = UNKNOWN;
  std::string geoplugin_currencySymbol_UTF8 = UNKNOWN;
  float geoplugin_currencyConverter = -1;
};

}  // namespace vantor
