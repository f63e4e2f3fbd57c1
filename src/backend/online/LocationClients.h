#pragma once

#include "backend/clients/AbstractApiClient.h"
#include "engine/content/DataAsset.h"

namespace vantor {

struct GeoLocationData;

// Empty when the text is none, blanks around it aside.
std::string IpAddressIn(std::string_view text);

// The web services that know where a device is. One without an address isn't asked.
class LocationSettings : public engine::DataAsset {
 public:
  static void Describe(engine::TypeBuilder& type);
  // None, after a word to the log, when the asset is missing.
  static engine::Ptr<LocationSettings> Instance();

  std::string ipAddressUrl;    // answers the caller's public IP address as plain text
  std::string geoLocationUrl;  // the IP address is put behind it: "https://HOST/json.gp?ip="
};

class LocationClient : public AbstractApiClient {
 protected:
  LocationClient() { SetTimeout(2); }
  // Empty when there is no answer, whatever the reason.
  engine::Task<std::string> GetText(std::string address);
};

class IpAddressApi : public LocationClient {
 public:
  engine::Task<std::string> GetIpAddress();  // empty when there is none
};

class GeoLocationApi : public LocationClient {
 public:
  engine::Task<std::shared_ptr<GeoLocationData>> GetGeoLocation(std::string ipAddress);
};

}  // namespace vantor
