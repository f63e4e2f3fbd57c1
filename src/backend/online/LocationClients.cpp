/*
 * Asks one web service for the device's public IP address and another for the location of an
 * address. Both requests go through GetText, which gives an empty text when a request doesn't
 * succeed, so callers test for empty before they read the answer. The settings are looked up on
 * each call.
 */
#include "backend/online/LocationClients.h"

#include <arpa/inet.h>

#include "backend/online/GeoLocationData.h"
#include "core/log/ZelLog.h"
#include "core/services/ConfigGetter.h"
#include "core/values/StringExtensions.h"
#include "engine/network/HttpRequest.h"
#include "engine/types/Describe.h"

namespace vantor {

std::string IpAddressIn(std::string_view text) {
  std::string address(Trimmed(text));
  in6_addr parsed;
  const bool isOne = address.find('\0') == address.npos && (inet_pton(AF_INET, address.c_str(), &parsed) == 1 ||
                                                            inet_pton(AF_INET6, address.c_str(), &parsed) == 1);
  return isOne ? address : "";
}

void LocationSettings::Describe(engine::TypeBuilder& type) {
  type.Class<LocationSettings>("Zelkor.GeoLocation.LocationSettings")
      .Base<engine::DataAsset>()
      .Field("ipAddressUrl", &LocationSettings::ipAddressUrl)
      .Field("geoLocationUrl", &LocationSettings::geoLocationUrl);
}

engine::Ptr<LocationSettings> LocationSettings::Instance() {
  return ConfigGetter::GetConfigOrCreateInEditor<LocationSettings>("ZelkorServices/Core", "Location");
}

engine::Task<std::string> LocationClient::GetText(std::string address) {
  std::string text;
  try {
    const Request request = co_await SendGetRequest(std::move(address));
    // The request may be disposed of while this waits, so that is tested before its result is
    // read.
    if (!IsDisposed(request) && request->Result() == engine::HttpResult::Success) text = request->Body();
    DisposeRequest(request);
  } catch (const engine::ArgumentError& error) {
    ZelLog::Error("GeoLocationService", error.Message());  // a mistake in the settings
  }
  co_return text;
}

engine::Task<std::string> IpAddressApi::GetIpAddress() {
  const auto settings = LocationSettings::Instance();
  if (!settings || settings->ipAddressUrl.empty()) co_return "";
  co_return IpAddressIn(co_await GetText(settings->ipAddressUrl));
}

engine::Task<std::shared_ptr<GeoLocationData>> GeoLocationApi::GetGeoLocation(std::string ipAddress) {
  const auto settings = LocationSettings::Instance();
  if (!settings || settings->geoLocationUrl.empty()) co_return nullptr;
  const std::string answer = co_await GetText(settings->geoLocationUrl + ipAddress);
  if (answer.empty()) co_return nullptr;
  try {
    // An answer that isn't readable JSON ends as null, like no answer at all, but leaves a
    // warning.
    co_return std::make_shared<GeoLocationData>(engine::FromJson<GeoLocationData>(answer));
  } catch (const engine::FormatError& error) {
    ZEL_LOG(WARNING, "GeoLocationService", "The location can't be read: " + error.Message());
    co_return nullptr;
  }
}

}  // namespace vantor
