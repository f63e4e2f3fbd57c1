#include "player/store/DataCacheController.h"

#include <algorithm>

#include "backend/clients/ApplicationIdStatic.h"
#include "backend/identity/ZelLogin.h"
#include "backend/online/OnlineCheckerService.h"
#include "core/log/ZelLog.h"
#include "engine/base/Format.h"
#include "engine/types/Describe.h"
#include "framework/storage/SavedTogether.h"
#include "player/store/DataCacheAPIClient.h"
#include "player/store/DataCacheOnlineConfig.h"
#include "player/store/ReceivedValues.h"

namespace vantor {

using engine::Format;
using engine::Task;

namespace {

constexpr const char* kEmitter = "DataCacheController";

using Keys = std::vector<std::string>;

}  // namespace

void DirtyKey::Describe(engine::TypeBuilder& type) {
  type.Class<DirtyKey>().Field("key", &DirtyKey::key).Field("type", &DirtyKey::type);
}

DataCacheController::DataCacheController(engine::Ref<DataCacheLocal> dataCacheLocal,
                                         engine::Ref<OnlineCheckerService> onlineChecker,
                                         engine::Ref<ZelLogin> zelLogin, engine::Ptr<DataCacheAPIClient> apiClient,
                                         engine::Ptr<DataCacheOnlineConfig> settings)
    : _dataCacheLocal(std::move(dataCacheLocal)),
      _onlineChecker(std::move(onlineChecker)),
      _zelLogin(std::move(zelLogin)),
      _apiClient(std::move(apiClient)),
      _settings(std::move(settings)),
      _processor(engine::New<DebouncedProcessor>([self = engine::Ref(this)] { return self->PerformSave(); },
                                                 _settings->DebounceWindowMs(), _settings->DebounceMaxDelayMs())) {
  const auto stored = _dataCacheLocal->GetObject<std::vector<DirtyKey>>(DIRTY_KEYS_CACHE_KEY);
  if (stored) _dirtyKeys = *stored;
  if (const auto keys = _dataCacheLocal->GetObject<Keys>(REMOTE_KEYS_CACHE_KEY)) {
    _remoteKeys.insert(keys->begin(), keys->end());
  }
  // A text that isn't there was lost in a kill before it had a file, and not deleted: that has the kind of numbers.
  std::erase_if(_dirtyKeys, [this](const DirtyKey& dirty) {
    return dirty.type == static_cast<int>(ValueKind::FILE_STORAGE_STRING) && !_dataCacheLocal->HasDataKey(dirty.key);
  });
}

void DataCacheController::Begin() {
  _dataCacheLocal->SetString(PLAYER_CACHE_KEY, _zelLogin->GetAuthID());
  SaveSoon();
}

void DataCacheController::Dispose() {
  _isDisposed = true;
  _processor->Cancel();
  _apiClient->CancelPendingRequests();
}

// As a preference, since numbers are too, and reach the disk before files do: a kill must not part them from their
// marks.
void DataCacheController::StoreKeys() {
  const Keys remoteKeys(_remoteKeys.begin(), _remoteKeys.end());
  _dataCacheLocal->SetString(DIRTY_KEYS_CACHE_KEY, engine::ToJson(engine::ValueRecord{_dirtyKeys}));
  _dataCacheLocal->SetString(REMOTE_KEYS_CACHE_KEY, engine::ToJson(engine::ValueRecord{remoteKeys}));
}

// --- to the server ---

void DataCacheController::SaveSoon() {
  if (!_dirtyKeys.empty() && !_isDisposed) _processor->Trigger().Forget();
}

void DataCacheController::SetAllDirty() {
  for (const std::string& key : _remoteKeys) {
    const KeyComparerEntry* rule = _settings->FindRule(key);
    if (rule != nullptr && rule->IsReadOnly) continue;
    SetDirty(key, _dataCacheLocal->HasDataKey(key) ? ValueKind::FILE_STORAGE_STRING : ValueKind::PLAYER_PREF_INT,
             false);
  }
  StoreKeys();  // the stored ones may be another's
}

void DataCacheController::SetDirty(std::string_view key, ValueKind type, bool saveNow) {
  if (_isDisposed) return;
  if (const KeyComparerEntry* rule = _settings->FindRule(key); rule != nullptr && rule->IsReadOnly) {
    ZelLog::Error(kEmitter, Format("{0} belongs to the server and isn't sent.", key));
    return;
  }
  auto dirty = std::ranges::find(_dirtyKeys, key, &DirtyKey::key);
  const bool isWaiting = dirty != _dirtyKeys.end() && !dirty->isSending;
  if (dirty == _dirtyKeys.end()) dirty = _dirtyKeys.insert(dirty, {std::string(key)});
  dirty->isSending = false;
  if (dirty->type != static_cast<int>(type)) {
    dirty->type = static_cast<int>(type);
    StoreKeys();
  }
  if (saveNow) {
    SaveNow().Forget();
  } else if (!isWaiting) {
    _processor->Trigger().Forget();
  }
}

Task<> DataCacheController::SaveNow() {
  _isUrgent = true;  // for an upload under way, which has read the values already
  return _processor->ProcessNow();
}

Task<> DataCacheController::PerformSave() {
  do {
    _isUrgent = false;
    if (!co_await UploadDirtyKeys()) co_return;
  } while (_isUrgent);
  SaveSoon();
}

// False when it makes no sense to go on.
Task<bool> DataCacheController::UploadDirtyKeys() {
  if (_dirtyKeys.empty() || !_zelLogin->IsAuthenticated() || HasDataOfAnother()) co_return false;
  if (!co_await _onlineChecker->IsOnline()) {
    _onlineChecker->DoWhenOnline({this, &DataCacheController::SaveSoon});
    co_return false;
  }
  if (_isDeleting || _isDisposed) co_return false;

  _dataCacheLocal->Save();  // after a kill the server must not know more than the device
  UpsertPlayerDataParams parameters{ApplicationIdStatic::EntityId()};
  for (DirtyKey& dirty : _dirtyKeys) {
    parameters.items.push_back({dirty.key, _dataCacheLocal->GetStringFromFile(dirty.key)});
    dirty.isSending = true;
  }
  std::string problem;
  try {
    co_await _apiClient->UpsertPlayerData(parameters);
  } catch (const engine::Error& error) {
    problem = error.Message();
    if (problem.empty()) problem = "Unknown";
  }
  if (_isDisposed) co_return false;
  if (!problem.empty()) {
    ZelLog::Error(kEmitter, Format("SendDirtyKeys - Failed to send {0} keys | {1}. Will retry later.",
                                   parameters.items.size(), problem));
    for (DirtyKey& dirty : _dirtyKeys) dirty.isSending = false;
    SaveSoon();
    co_return false;
  }
  ++_uploads;
  for (const DataItem& item : parameters.items) _remoteKeys.insert(item.dataKey);
  std::erase_if(_dirtyKeys, [](const DirtyKey& dirty) { return dirty.isSending; });
  StoreKeys();
  co_return true;
}

// --- from the server ---

Task<bool> DataCacheController::CheckIfCanFetchDataAsync() {
  if (!_zelLogin->IsAuthenticated()) {
    ZelLog::Error(kEmitter, "[CheckIfCanFetchData] ZelLogin is not authenticated. Cannot fetch data online.");
    co_return false;
  }
  co_return co_await _onlineChecker->IsOnline();
}

// An answer from before an upload would bring back what that upload has replaced.
Task<std::optional<GetPlayerDataResponse>> DataCacheController::Fetch(std::vector<std::string> keys) {
  for (;;) {
    const int uploads = _uploads;
    auto response = co_await _apiClient->GetPlayerData(keys);
    if (uploads == _uploads) co_return response;
  }
}

Task<bool> DataCacheController::FetchData() {
  try {
    if (!co_await CheckIfCanFetchDataAsync()) co_return false;
    const auto response = co_await Fetch({});
    if (_isDisposed) co_return false;
    if (!response || !response->items) {
      ZelLog::Error(kEmitter, "[FetchData] Items list is null. Couldn't parse response data.");
      co_return false;
    }
    if (response->items->empty()) _hasEmptyRemoteData = true;
    const SavedTogether save;
    HasDataOfAnother() ? TakeOver(*response) : MergeFetchedData(*response, false);
    _dataCacheLocal->SetString(PLAYER_CACHE_KEY, _zelLogin->GetAuthID());
    StoreKeys();  // though there may be none: now the device has data to start with
    co_return true;
  } catch (const engine::Error& error) {
    if (!_isDisposed) ZelLog::Error(kEmitter, "[FetchData] Failed fetching data : " + error.Message());
    co_return false;
  }
}

Task<bool> DataCacheController::FetchKeys(bool forceKeepRemoteData, std::vector<std::string> keys) {
  try {
    if (!co_await CheckIfCanFetchDataAsync()) co_return false;
    const auto response = co_await Fetch(std::move(keys));
    if (_isDisposed || !response || !response->items || response->items->empty()) co_return false;
    MergeFetchedData(*response, forceKeepRemoteData);
    co_return true;
  } catch (...) {
    ZelLog::Exception(kEmitter, std::current_exception());
    co_return false;
  }
}

bool DataCacheController::HasDataOfAnother() const {
  const std::string player = _dataCacheLocal->GetString(PLAYER_CACHE_KEY);
  return !player.empty() && player != _zelLogin->GetAuthID();
}

void DataCacheController::TakeOver(const GetPlayerDataResponse& response) {
  if (response.items->empty()) return SetAllDirty();  // who has nothing yet goes on with what there is
  _dirtyKeys.clear();
  _remoteKeys.clear();
  std::vector<StoredDataItem> items = *response.items;
  for (const auto& [key, text] : _dataCacheLocal->GetAllData()) {
    const KeyComparerEntry* rule = _settings->FindRule(key);
    if (rule == nullptr || rule->AuthorityOverride != OverrideAuthorityType::CLIENT_AUTHORITY) continue;
    std::erase_if(items, [&](const StoredDataItem& item) { return item.data_key == key; });
    items.push_back({key, text});  // it is the device's, whoever signs in
  }
  ReplaceByReceived(*_dataCacheLocal, items);
  for (const StoredDataItem& item : *response.items) _remoteKeys.insert(item.data_key);
}

void DataCacheController::MergeFetchedData(const GetPlayerDataResponse& response, bool forceKeepRemoteData) {
  const KeyComparerEntry remote{.AuthorityOverride = OverrideAuthorityType::SERVER_AUTHORITY};
  for (const StoredDataItem& item : *response.items) {
    _remoteKeys.insert(item.data_key);
    const KeyComparerEntry* rule = forceKeepRemoteData ? &remote : _settings->FindRule(item.data_key);
    if (MustKeepRemoteData(item, rule)) StoreReceived(*_dataCacheLocal, item.data_key, item.data);
  }
  SaveSoon();
}

bool DataCacheController::MustKeepRemoteData(const StoredDataItem& item, const KeyComparerEntry* rule) const {
  if (item.data.empty() || IsLoginKey(item.data_key)) return false;
  if (std::ranges::find(_dirtyKeys, item.data_key, &DirtyKey::key) != _dirtyKeys.end()) return false;
  const std::string local = _dataCacheLocal->GetStringFromFile(item.data_key);
  if (local.empty()) return true;
  if (rule != nullptr) {
    if (rule->AuthorityOverride == OverrideAuthorityType::CLIENT_AUTHORITY) return false;
    if (rule->AuthorityOverride == OverrideAuthorityType::SERVER_AUTHORITY) return true;
    if (rule->Comparer) return rule->Comparer->ShouldKeepRemote(local, item.data);
  }
  return _settings->AuthorityType() == OnlineDataAuthorityType::SERVER_AUTHORITY;
}

Task<bool> DataCacheController::DeleteCurrentAccount(bool keepLocalData) {
  if (!co_await _onlineChecker->IsOnline()) co_return false;
  _isDeleting = true;
  bool isDeleted = false;
  try {
    co_await _processor->WaitForActionEnd();  // or its values would come after the deletion
    co_await _apiClient->DeletePlayerData();
    isDeleted = true;
  } catch (const engine::Error& error) {
    ZelLog::Error(kEmitter, "Failed to delete account | " + error.Message());
  }
  _isDeleting = false;
  if (isDeleted && !keepLocalData) Dispose();  // or the deleted values would go up again
  SaveSoon();
  co_return isDeleted;
}

}  // namespace vantor
