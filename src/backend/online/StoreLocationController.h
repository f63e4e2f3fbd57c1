#pragma once

#include <optional>
#include <string>

#include "engine/base/Cancellation.h"
#include "engine/base/Task.h"

namespace vantor {

class DataCacheLocal;

// The platform's answer to where the player's store account is.
class INativeStoreLocation : public engine::Shared {
 public:
  virtual engine::Task<std::optional<std::string>>
  GetStoreCountry() = 0;  // none, after a word to the log, on a failure
};

class AndroidStoreLocation : public INativeStoreLocation {
 public:
  static constexpr const char* PACKAGE_NAME = "vantor.plugins.StoreLocation";
  engine::Task<std::optional<std::string>> GetStoreCountry() override;
};

// For runs outside a device.
class EditorStoreLocation : public INativeStoreLocation {
 public:
  engine::Task<std::optional<std::string>> GetStoreCountry() override { co_return "EDITOR_COUNTRY"; }
};

// The country of the player's store account. The one of the last start holds until the platform has answered.
class StoreLocationController : public engine::Shared {
 public:
  static constexpr const char* CACHED_STORE_LOCATION = "store_location";
  static constexpr const char* UNKNOWN_LOCATION = "UNKNOWN";

  explicit StoreLocationController(engine::Ref<DataCacheLocal> dataCacheLocal,
                                   engine::Ptr<INativeStoreLocation> native = engine::New<AndroidStoreLocation>());

  // Waits for the platform only when nothing is known from the last start, and doesn't ask it any more once the token
  // is cancelled.
  engine::Task<std::string> GetStoreLocation(engine::CancellationToken cancellation);
  engine::Task<std::string> FetchStoreLocation(engine::CancellationToken cancellation = {});
  const std::string& StoreLocation() const { return _cachedStoreLocation; }

 private:
  engine::Ref<DataCacheLocal> _dataCacheLocal;
  engine::Ptr<INativeStoreLocation> _nativeStoreLocation;
  std::string _cachedStoreLocation = UNKNOWN_LOCATION;
};

}  // namespace vantor
