/*
 * Finds the store country through a plug-in and keeps it in the local data cache between runs. A
 * known country is returned while a new request refreshes it in the background. Otherwise the
 * caller waits for the platform, and a failed request leaves the held value as it was.
 */
#include "backend/online/StoreLocationController.h"

#include "backend/platform/Plugins.h"
#include "core/log/ZelLog.h"
#include "framework/storage/DataCacheLocal.h"

namespace vantor {

namespace {

// Some failures come as an answer, such as "NATIVE_ERROR", and earlier versions stored them.
bool IsFailure(const std::string& country) { return country.empty() || country.ends_with("_ERROR"); }

}  // namespace

engine::Task<std::optional<std::string>> AndroidStoreLocation::GetStoreCountry() {
  std::string failure;
  try {
    PluginReply reply = co_await Plugins::Current().Ask(PACKAGE_NAME, "GetStoreLocation");
    if (!reply.isError && !IsFailure(reply.text)) co_return std::move(reply.text);
    failure = std::move(reply.text);
  } catch (const engine::Error& error) {
    failure = error.Message();
  }
  ZelLog::Error("GeoLocationService", "Failed to call getCountryCode: " + failure);
  co_return std::nullopt;
}

StoreLocationController::StoreLocationController(engine::Ref<DataCacheLocal> dataCacheLocal,
                                                 engine::Ptr<INativeStoreLocation> native)
    : _dataCacheLocal(std::move(dataCacheLocal)), _nativeStoreLocation(std::move(native)) {}

engine::Task<std::string> StoreLocationController::GetStoreLocation(engine::CancellationToken cancellation) {
  _cachedStoreLocation = _dataCacheLocal->GetString(CACHED_STORE_LOCATION, UNKNOWN_LOCATION);
  // Turns a stored failure or empty text into the unknown location, so that the next line asks
  // again.
  if (IsFailure(_cachedStoreLocation)) _cachedStoreLocation = UNKNOWN_LOCATION;
  if (_cachedStoreLocation == UNKNOWN_LOCATION) co_return co_await FetchStoreLocation(cancellation);
  // This refresh gets no token, so cancelling the caller's doesn't stop it.
  FetchStoreLocation().Forget();
  co_return _cachedStoreLocation;
}

engine::Task<std::string> StoreLocationController::FetchStoreLocation(engine::CancellationToken cancellation) {
  // Checked before asking only: a cancel during the wait changes nothing.
  if (cancellation.IsCancellationRequested()) co_return _cachedStoreLocation;
  if (const auto country = co_await _nativeStoreLocation->GetStoreCountry()) {
    _cachedStoreLocation = *country;
    // "UNKNOWN" is no failure and is stored too, but the next GetStoreLocation then waits for the
    // platform again.
    _dataCacheLocal->SetString(CACHED_STORE_LOCATION, *country);
  }
  co_return _cachedStoreLocation;
}

}  // namespace vantor
