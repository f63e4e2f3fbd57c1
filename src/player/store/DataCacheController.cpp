#include "player/store/DataCacheController.h"

#include <algorithm>

#include "backend/clients/ApplicationIdStatic.h"
#include "backend/identity/ZelLogin.h"
#include "backend/online/OnlineCheckerService.h"
#include "core/log/ZelLog.h"
#include "engine/base/Format.h"
#include "engine/types/Describe.h"
#include "player/store/DataCacheAPIClient.h"
#include "player/store/DataCacheOnlineConfig.h"
#include "player/store/ReceivedValues.h"

namespace vantor {

using engine::Format;
using engine::Task;

namespace {

constexpr const char* kEmitter = "DataCacheController";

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
  // A text that isn't there was lost in a kill before it had a file, and not deleted: that has the kind of numbers.
  std::erase_if(_dirtyKeys, [this](const DirtyKey& dirty) {
    return dirty.type == static_cast<int>(ValueKind::FILE_STORAGE_STRING) && !_dataCacheLocal->HasDataKey(dirty.key);
  });
  if (!_dirtyKeys.empty()) _processor->Trigger().Forget();
}

void DataCacheController::Dispose() {
  _isDisposed = true;
  _processor->Cancel();
  _apiClient->CancelPendingRequests();
}

// As a preference, since numbers are too, and reach the disk before files do: a kill must not part them from their
// marks.
void DataCacheController::StoreDirtyKeys() {
  _dataCacheLocal->SetString(DIRTY_KEYS_CACHE_KEY, engine::ToJson(engine::ValueRecord{_dirtyKeys}));
}

// --- to the server ---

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
    StoreDirtyKeys();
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
  if (!_dirtyKeys.empty()) _processor->Trigger().Forget();
}

// False when it makes no sense to go on.
Task<bool> DataCacheController::UploadDirtyKeys() {
  if (_dirtyKeys.empty() || !_zelLogin->IsAuthenticated() || !co_await _onlineChecker->IsOnline() || _isDisposed)
    co_return false;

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
    _processor->Trigger().Forget();
    co_return false;
  }
  ++_uploads;
  std::erase_if(_dirtyKeys, [](const DirtyKey& dirty) { return dirty.isSending; });
  StoreDirtyKeys();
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
    MergeFetchedData(*response, false);
    StoreDirtyKeys();  // though there may be none: now the device has data to start with
    co_return true;
  } catch (const engine::Error& error) {
    ZelLog::Error(kEmitter, "[FetchData] Failed fetching data : " + error.Message());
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

void DataCacheController::MergeFetchedData(const GetPlayerDataResponse& response, bool forceKeepRemoteData) {
  const KeyComparerEntry remote{.AuthorityOverride = OverrideAuthorityType::SERVER_AUTHORITY};
  for (const StoredDataItem& item : *response.items) {
    const KeyComparerEntry* rule = forceKeepRemoteData ? &remote : _settings->FindRule(item.data_key);
    if (MustKeepRemoteData(item, rule)) StoreReceived(*_dataCacheLocal, item.data_key, item.data);
  }
  if (!_dirtyKeys.empty()) _processor->Trigger().Forget();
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
  co_await _processor->WaitForActionEnd();  // or its values would come after the deletion
  try {
    co_await _apiClient->DeletePlayerData();
  } catch (const engine::Error& error) {
    ZelLog::Error(kEmitter, "Failed to delete account | " + error.Message());
    co_return false;
  }
  if (!keepLocalData) Dispose();  // or the deleted values would go up again
  co_return true;
}

}  // namespace vantor
