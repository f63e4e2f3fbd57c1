#include "player/store/DataCache.h"

#include "backend/identity/ZelLogin.h"
#include "backend/online/OnlineCheckerService.h"
#include "core/log/ZelLog.h"
#include "engine/base/App.h"
#include "engine/system/Application.h"
#include "engine/system/Files.h"
#include "engine/types/Describe.h"
#include "framework/scenes/ScenesCommands.h"
#include "framework/startup/ServicesInitializer.h"
#include "framework/storage/IsFirstSessionService.h"
#include "framework/storage/SavedTogether.h"
#include "player/store/DataCacheAPIClient.h"
#include "player/store/DataCacheController.h"
#include "player/store/DataCacheOnlineConfig.h"
#include "player/store/DataCachePatcher.h"
#include "player/store/ReceivedValues.h"

namespace vantor {

using engine::Task;

namespace {

constexpr const char* kEmitter = "DataCache";

std::filesystem::path SnapshotFile() {
  return engine::Application::Current().DataFolder() / "DataCacheLocalSnapshot.json";
}

}  // namespace

void DataCache::Describe(engine::TypeBuilder& type) {
  type.Class<DataCache>("Zelkor.DataCacheNS.DataCache")
      .Base<IService>()
      .Base<IServiceWithDependencies>()
      .Base<IServiceTimeoutOverride>()
      .Base<IInitSensitiveService>();
}

DataCache::DataCache() = default;
DataCache::~DataCache() = default;

std::vector<const engine::TypeInfo*> DataCache::GetDependencyClasses() const {
  return ServiceTypes<DataCacheLocal, IsFirstSessionService, ZelLogin, OnlineCheckerService>();
}

// --- start and end ---

Task<ServiceInitializationResponse> DataCache::AsyncInit() {
  _waitsForRestart = false;
  BindService(_dataCacheLocal);
  _settings = DataCacheOnlineConfig::Instance();
  if (!_settings) co_return {ServiceStatus::FAILURE, "There are no settings"};
  if (!_settings->OfflineMode()) co_return co_await StartOnline();
  co_return ServiceInitializationResponse::Success;
}

Task<ServiceInitializationResponse> DataCache::StartOnline() {
  engine::Ref<IsFirstSessionService> isFirstSession;
  engine::Ref<OnlineCheckerService> onlineChecker;
  engine::Ref<ZelLogin> zelLogin;
  BindService(isFirstSession);
  BindService(onlineChecker);
  BindService(zelLogin);
  const auto apiClient =
      engine::New<DataCacheAPIClient>(_dataCacheLocal, _settings, isFirstSession->Detected() ? 5 : 2);
  const auto controller =
      engine::New<DataCacheController>(_dataCacheLocal, onlineChecker, zelLogin, apiClient, _settings);
  _controller = controller;
  _patcher = engine::New<DataCachePatcher>(_dataCacheLocal, controller);
  _isLocalProgressionDataEmpty = !HasLocalDataKeys();
  _playerChanged = zelLogin->OnAuthIDChangedAfterAlias.Subscribe(this, [this](const std::string&) { PlayerChanged(); });

  // Reset, or another player has signed in: his start comes next.
  const auto isOver = [this, &controller] { return _controller != controller || _waitsForRestart; };
  const bool hasDataOfAnother = controller->HasDataOfAnother();
  if (hasDataOfAnother || _settings->FetchOnlineDataAtStart()) {
    const bool isFetched = co_await controller->FetchData();
    if (isOver()) co_return ServiceInitializationResponse::Failure;
    _wasAbleToFetchData = isFetched;
    if (!isFetched) {
      const bool isServers = _settings->AuthorityType() == OnlineDataAuthorityType::SERVER_AUTHORITY;
      if (hasDataOfAnother || isServers || !HasLocalDataKeys()) {
        co_return {ServiceStatus::FAILURE, "Could not fetch player progression"};
      }
      co_await onlineChecker->IsOnline();
      if (isOver()) co_return ServiceInitializationResponse::Failure;
    }
  }
  controller->Begin();
  _patcher->ApplyPatches();
  if (_settings->UploadDataAfterUnfocus()) {
    engine::App& app = engine::App::Current();
    _focusChanged = app.FocusChanged.Subscribe(this, [this](bool) { UploadInBackground(); });
    _quitting = app.Quitting.Subscribe(this, &DataCache::UploadInBackground);
  }
  co_return ServiceInitializationResponse::Success;
}

// The next start fetches what is his.
void DataCache::PlayerChanged() {
  _waitsForRestart = true;
  _controller->Dispose();
  engine::App::Current().Post([] {
    if (ServicesInitializer::Instance()) ScenesCommands::RestartGame();
  });
}

void DataCache::ResetService() {
  _wasAbleToFetchData = false;
  _playerChanged.Dispose();
  _focusChanged.Dispose();
  _quitting.Dispose();
  if (_controller) _controller->Dispose();
  _controller = nullptr;
  _patcher = nullptr;
}

bool DataCache::HasLocalDataKeys() const {
  return HasDataKey("OnlineDataCache_Keys") || HasDataKey(DataCacheController::DIRTY_KEYS_CACHE_KEY);
}

bool DataCache::OfflineMode() const { return _settings->OfflineMode(); }

bool DataCache::MayUpload() const { return !_waitsForRestart && (!_controller || !_controller->IsDeleting()); }

bool DataCache::IsReinstall() const {
  return _controller && !_controller->HasEmptyRemoteData() && _isLocalProgressionDataEmpty;
}

// --- values ---

void DataCache::Changed(std::string_view key, ValueKind kind, bool saveOnline, bool saveNow) {
  if (saveOnline && _controller) _controller->SetDirty(key, kind, saveNow);
}
void DataCache::TextChanged(std::string_view key, bool saveOnline, bool saveNow) {
  Changed(key, ValueKind::FILE_STORAGE_STRING, saveOnline, saveNow);
}

void DataCache::SetInt(std::string_view key, int value, bool saveOnline, bool saveNow) {
  if (!_waitsForRestart && _dataCacheLocal->SetInt(key, value))
    Changed(key, ValueKind::PLAYER_PREF_INT, saveOnline, saveNow);
}
void DataCache::SetBool(std::string_view key, bool value, bool saveOnline, bool saveNow) {
  SetInt(key, value ? 1 : 0, saveOnline, saveNow);
}
void DataCache::SetFloat(std::string_view key, float value, bool saveOnline, bool saveNow) {
  if (!_waitsForRestart && _dataCacheLocal->SetFloat(key, value))
    Changed(key, ValueKind::PLAYER_PREF_FLOAT, saveOnline, saveNow);
}
void DataCache::SetLong(std::string_view key, int64_t value, bool saveOnline, bool saveNow) {
  if (!_waitsForRestart && _dataCacheLocal->SetLong(key, value)) TextChanged(key, saveOnline, saveNow);
}
void DataCache::SetStringInFile(std::string_view key, std::string value, bool saveOnline, bool saveNow) {
  if (!_waitsForRestart && _dataCacheLocal->SetStringInFile(key, std::move(value)))
    TextChanged(key, saveOnline, saveNow);
}
void DataCache::DeleteKey(const std::string& key, bool skipOnlineDeletion, bool saveNow) {
  if (!_waitsForRestart && _dataCacheLocal->DeleteKey(key))
    Changed(key, ValueKind::PLAYER_PREF_INT, !skipOnlineDeletion, saveNow);
}

void DataCache::Save() { _dataCacheLocal->Save(); }

Task<> DataCache::SaveAndUpload() {
  Save();
  if (_controller) co_await _controller->SaveNow();
}

void DataCache::UploadInBackground() { SaveAndUpload().Forget(); }

// --- the server's copy ---

Task<bool> DataCache::FetchData() { return _controller ? _controller->FetchData() : Task<bool>::From(false); }

Task<bool> DataCache::FetchKeys(std::vector<std::string> keys, bool forceKeepRemoteData) {
  if (!_controller) return Task<bool>::From(false);
  std::erase_if(keys, [](const std::string& key) {
    const bool hasComma = key.find(',') != key.npos;
    if (hasComma) ZelLog::Error(kEmitter, "[FetchKeys] Key contains a comma, which is not allowed: " + key);
    return hasComma;
  });
  if (keys.empty()) {
    ZelLog::Error(kEmitter, "[FetchKeys] No valid keys provided. Fetch operation aborted.");
    return Task<bool>::From(false);
  }
  return _controller->FetchKeys(forceKeepRemoteData, std::move(keys));
}

Task<bool> DataCache::DeleteCurrentAccount(bool keepLocalData) {
  if (_controller && !co_await _controller->DeleteCurrentAccount(keepLocalData)) co_return false;
  if (!keepLocalData) {
    DataCacheLocal::ClearAllLocalData();
    _waitsForRestart = true;
  }
  co_return true;
}

std::vector<ServerPatch> DataCache::GetNonAcknowledgedPatches() const {
  return _patcher ? _patcher->GetNonAcknowledgedPatches() : std::vector<ServerPatch>();
}

void DataCache::AcknowledgePatch(const ServerPatch& patch) {
  if (_patcher) _patcher->AcknowledgePatch(patch);
}

// --- snapshots ---

std::string DataCache::GetSnapshot() const {
  GetPlayerDataResponse snapshot{.items{std::in_place}};
  for (const auto& [key, text] : _dataCacheLocal->GetAllData()) {
    if (!IsLoginKey(key)) snapshot.items->push_back({key, text});
  }
  return engine::ToJson(snapshot);
}

void DataCache::RestoreFromSnapshot(const std::string& snapshot) {
  const auto response = engine::FromJson<GetPlayerDataResponse>(snapshot);
  const SavedTogether save;
  ReplaceByReceived(*_dataCacheLocal, response.items.value_or(std::vector<StoredDataItem>()));
  if (_controller) _controller->SetAllDirty();
  _waitsForRestart = true;
}

void DataCache::ForceReloadFromSnapshot(const std::string& snapshot) {
  engine::WriteFile(SnapshotFile(), snapshot);
  RestoreFromSnapshot(snapshot);
}

Task<bool> DataCache::CheckRestoreFromSnapshot() {
  const auto snapshot = engine::ReadText(SnapshotFile());
  if (!snapshot) co_return false;
  RestoreFromSnapshot(*snapshot);
  co_await SaveAndUpload();
  std::filesystem::remove(SnapshotFile());
  co_return true;
}

}  // namespace vantor
