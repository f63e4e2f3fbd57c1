#pragma once

#include <string>
#include <vector>

namespace engine {
class TypeBuilder;
}

namespace vantor {

class DataCacheLocal;
class GeoLocationService;

// Which device this is, as far as its settings depend on it.
struct Segment {
  // Made once each time that the game begins.
  static const Segment& GetCurrent(const DataCacheLocal& dataCacheLocal, const GeoLocationService& geoLocation);

  std::string environment = "prod";
  std::string platform = "android";
  std::string appVersion;
  std::string countryCode;
  bool IsNewUser = true;
};

// Which devices something is for.
struct SegmentFilter {
  static void Describe(engine::TypeBuilder& type);
  bool Matches(const Segment& segment) const;

  std::vector<std::string> environments, platforms;
  std::string minVersion, maxVersion;  // both included; empty for no bound
  std::vector<std::string> countries;
  bool isCountriesWhitelist = false;  // only these countries, or else all but these
};

}  // namespace vantor
