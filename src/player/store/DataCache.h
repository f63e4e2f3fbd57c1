#pragma once

#include "core/services/ServicesManager.h"
#include "framework/storage/DataCacheLocal.h"

namespace vantor {

class DataCacheController;
class DataCacheOnlineConfig;
class DataCachePatcher;
struct ServerPatch;

// What is known of the player, on the device and on the server. The values lie in DataCacheLocal, and the operations
// are the same. Setters take two flags more: whether the server gets the value too, and whether at once instead of
// after a burst of changes.
//
//   _dataCache->SetObject("PlayerInventory.Inventory", items, _settings->SaveDataOnline());
//
// Offline, which the settings tell, nothing goes to the server whatever the flags say.
//
// When another player signs in, such as a guest who has an account, his data take the place of all values but those
// that a rule of the settings leaves to the device, and the game starts anew.
class DataCache : public engine::Shared,
                  public IService,
                  public IServiceWithDependencies,
                  public IServiceTimeoutOverride,
                  public IInitSensitiveService {
 public:
  static void Describe(engine::TypeBuilder& type);
  DataCache();
  ~DataCache() override;

  std::vector<const engine::TypeInfo*> GetDependencyClasses() const override;
  int InitTimeoutDelay() const override { return -1; }
  engine::Task<ServiceInitializationResponse> AsyncInit() override;
  void ResetService() override;

  bool OfflineMode() const;
  // Whether the server knows a player of whom this device knew nothing at the start.
  bool IsReinstall() const;
  // Not while the player's account is being deleted, nor when the values aren't his any more.
  bool MayUpload() const;
  // Whether the fetch of the start succeeded.
  bool WasAbleToFetchData() const noexcept { return _wasAbleToFetchData; }

  // --- values ---

  bool HasDataKey(std::string_view key) const { return _dataCacheLocal->HasDataKey(key); }
  int GetInt(std::string_view key, int other = 0) const { return _dataCacheLocal->GetInt(key, other); }
  int64_t GetLong(std::string_view key, int64_t other = 0) const { return _dataCacheLocal->GetLong(key, other); }
  float GetFloat(std::string_view key, float other = 0) const { return _dataCacheLocal->GetFloat(key, other); }
  bool GetBool(std::string_view key, bool other = false) const { return _dataCacheLocal->GetBool(key, other); }
  std::string GetStringFromFile(std::string_view key, std::string other = {}) const {
    return _dataCacheLocal->GetStringFromFile(key, std::move(other));
  }
  template <class T>
  Stored<T> GetObject(std::string_view key, Stored<T> other = {}, bool wrapInCacheObject = true) const {
    return _dataCacheLocal->GetObject<T>(key, std::move(other), wrapInCacheObject);
  }
  template <class K, class V>
  Dictionary<K, V> GetDictionary(std::string_view key, Dictionary<K, V> other = {}) const {
    return _dataCacheLocal->GetDictionary<K, V>(key, std::move(other));
  }

  void SetInt(std::string_view key, int value, bool saveOnline, bool saveNow = false);
  void SetBool(std::string_view key, bool value, bool saveOnline, bool saveNow = false);
  void SetFloat(std::string_view key, float value, bool saveOnline, bool saveNow = false);
  void SetLong(std::string_view key, int64_t value, bool saveOnline, bool saveNow = false);
  void SetStringInFile(std::string_view key, std::string value, bool saveOnline, bool saveNow = false);
  template <class Pointer>
  void SetObject(std::string_view key, Pointer value, bool saveOnline, bool wrapInCacheObject = true,
                 bool saveNow = false) {
    if (_waitsForRestart) return;
    if (_dataCacheLocal->SetObject(key, std::move(value), wrapInCacheObject)) TextChanged(key, saveOnline, saveNow);
  }
  template <class K, class V>
  void SetDictionary(std::string_view key, Dictionary<K, V> value, bool saveOnline, bool saveNow = false) {
    SetObject(key, std::move(value), saveOnline, false, saveNow);
  }
  void DeleteKey(const std::string& key, bool skipOnlineDeletion = false, bool saveNow = false);

  // Everything is on the disk when it returns; the task ends with the upload.
  void Save();
  engine::Task<> SaveAndUpload();

  // --- the server's copy ---

  // Merges what the server has, all of it or some keys, into the device's values; what isn't uploaded yet stays. False
  // offline, and when it failed. By default the settings tell for each key whose value stays.
  engine::Task<bool> FetchData();
  engine::Task<bool> FetchKeys(std::vector<std::string> keys, bool forceKeepRemoteData = false);
  // False, and nothing is deleted, when the server can't be asked. Once local data are gone the game has to start anew;
  // until then nothing is stored, or those who keep some of them in memory would bring them back.
  engine::Task<bool> DeleteCurrentAccount(bool keepLocalData);

  std::vector<ServerPatch> GetNonAcknowledgedPatches() const;
  void AcknowledgePatch(const ServerPatch& patch);

  // --- all values as one text, without who is signed in. After a restore too the game has to start anew. ---

  std::string GetSnapshot() const;
  void RestoreFromSnapshot(const std::string& snapshot);  // throws FormatError, and nothing has changed
  // The same, and keeps the text in a file, from which it can be restored and uploaded once more.
  void ForceReloadFromSnapshot(const std::string& snapshot);
  engine::Task<bool> CheckRestoreFromSnapshot();  // false when there is no file

 private:
  engine::Task<ServiceInitializationResponse> StartOnline();
  void PlayerChanged();
  bool HasLocalDataKeys() const;
  void Changed(std::string_view key, ValueKind kind, bool saveOnline, bool saveNow);
  void TextChanged(std::string_view key, bool saveOnline, bool saveNow);
  void UploadInBackground();

  engine::Ref<DataCacheLocal> _dataCacheLocal;
  engine::Ptr<DataCacheOnlineConfig> _settings;
  engine::Ptr<DataCacheController> _controller;  // these two only online
  engine::Ptr<DataCachePatcher> _patcher;
  engine::Subscription _focusChanged, _quitting, _playerChanged;
  bool _isLocalProgressionDataEmpty = false;  // at the start
  bool _wasAbleToFetchData = false;
  bool _waitsForRestart = false;  // the values were deleted or replaced as a whole
};

}  // namespace vantor
