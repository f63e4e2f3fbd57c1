#pragma once

#include <optional>
#include <set>
#include <string>
#include <vector>

#include "core/async/DebouncedProcessor.h"
#include "framework/storage/DataCacheLocal.h"

namespace vantor {

class DataCacheAPIClient;
class DataCacheOnlineConfig;
class OnlineCheckerService;
class ZelLogin;
struct GetPlayerDataResponse;
struct KeyComparerEntry;
struct StoredDataItem;

// A key whose value the server doesn't know yet.
struct DirtyKey {
  static void Describe(engine::TypeBuilder& type);
  std::string key;
  int type = 0;            // a ValueKind
  bool isSending = false;  // it has not changed since the upload under way began
};

// Keeps the device's and the server's copy of the player's data alike. What isn't uploaded yet is known from one start
// to the next, and no fetch touches it. Failures are logged and answered as false.
class DataCacheController : public engine::Shared {
 public:
  static constexpr const char* DIRTY_KEYS_CACHE_KEY = "OnlineDataCache.DirtyKeys";
  static constexpr const char* PLAYER_CACHE_KEY = "OnlineDataCache.Player";  // whose data the device has
  static constexpr const char* REMOTE_KEYS_CACHE_KEY = "OnlineDataCache.RemoteKeys";

  DataCacheController(engine::Ref<DataCacheLocal> dataCacheLocal, engine::Ref<OnlineCheckerService> onlineChecker,
                      engine::Ref<ZelLogin> zelLogin, engine::Ptr<DataCacheAPIClient> apiClient,
                      engine::Ptr<DataCacheOnlineConfig> settings);
  // Nothing is written or sent from now on.
  void Dispose();

  // The value goes out after a burst of changes, or at once.
  void SetDirty(std::string_view key, ValueKind type, bool saveNow);
  // Ends when all that is dirty now has been sent, or couldn't be.
  engine::Task<> SaveNow();
  // The device may have another value now for whatever the server has.
  void SetAllDirty();

  // When the device has the data of another player than the one who is signed in, the server's take their place.
  engine::Task<bool> FetchData();
  bool HasDataOfAnother() const;
  // The player goes on with what the device has now.
  void Begin();
  engine::Task<bool> FetchKeys(bool forceKeepRemoteData, std::vector<std::string> keys);
  engine::Task<bool> DeleteCurrentAccount(bool keepLocalData);
  bool HasEmptyRemoteData() const noexcept { return _hasEmptyRemoteData; }
  bool IsDeleting() const noexcept { return _isDeleting; }

 private:
  engine::Task<> PerformSave();
  engine::Task<bool> UploadDirtyKeys();
  engine::Task<bool> CheckIfCanFetchDataAsync();
  engine::Task<std::optional<GetPlayerDataResponse>> Fetch(std::vector<std::string> keys);
  void MergeFetchedData(const GetPlayerDataResponse& response, bool forceKeepRemoteData);
  void TakeOver(const GetPlayerDataResponse& response);
  bool MustKeepRemoteData(const StoredDataItem& item, const KeyComparerEntry* rule) const;
  void SaveSoon();
  void StoreKeys();

  const engine::Ref<DataCacheLocal> _dataCacheLocal;
  const engine::Ref<OnlineCheckerService> _onlineChecker;
  const engine::Ref<ZelLogin> _zelLogin;
  const engine::Ptr<DataCacheAPIClient> _apiClient;
  const engine::Ptr<DataCacheOnlineConfig> _settings;
  const engine::Ptr<DebouncedProcessor> _processor;
  std::vector<DirtyKey> _dirtyKeys;   // by their first change
  std::set<std::string> _remoteKeys;  // that the server has, as far as is known
  int _uploads = 0;                   // that succeeded
  bool _isUrgent = false;             // something may not wait for another burst
  bool _hasEmptyRemoteData = false;
  bool _isDeleting = false;  // nothing is sent meanwhile
  bool _isDisposed = false;
};

}  // namespace vantor
