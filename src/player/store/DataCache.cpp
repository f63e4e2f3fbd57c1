#include "player/store/DataCache.h"

#include "engine/types/Describe.h"
#include "player/store/DataCacheOnlineConfig.h"

namespace vantor {

using engine::Task;

void DataCache::Describe(engine::TypeBuilder& type) {
  type.Class<DataCache>("Zelkor.DataCacheNS.DataCache")
      .Base<IService>()
      .Base<IServiceWithDependencies>()
      .Base<IServiceTimeoutOverride>()
      .Base<IInitSensitiveService>();
}

DataCache::DataCache() = default;
DataCache::~DataCache() = default;

std::vector<const engine::TypeInfo*> DataCache::GetDependencyClasses() const { return ServiceTypes<DataCacheLocal>(); }

Task<ServiceInitializationResponse> DataCache::AsyncInit() {
  BindService(_dataCacheLocal);
  _settings = DataCacheOnlineConfig::Instance();
  if (!_settings) co_return {ServiceStatus::FAILURE, "There are no settings"};
  co_return ServiceInitializationResponse::Success;
}

void DataCache::ResetService() {}

bool DataCache::OfflineMode() const { return _settings->OfflineMode(); }

void DataCache::SetInt(std::string_view key, int value, bool, bool) { _dataCacheLocal->SetInt(key, value); }
void DataCache::SetBool(std::string_view key, bool value, bool saveOnline, bool saveNow) {
  SetInt(key, value ? 1 : 0, saveOnline, saveNow);
}
void DataCache::SetFloat(std::string_view key, float value, bool, bool) { _dataCacheLocal->SetFloat(key, value); }
void DataCache::SetLong(std::string_view key, int64_t value, bool saveOnline, bool saveNow) {
  if (_dataCacheLocal->SetLong(key, value)) TextChanged(key, saveOnline, saveNow);
}
void DataCache::SetStringInFile(std::string_view key, std::string value, bool saveOnline, bool saveNow) {
  if (_dataCacheLocal->SetStringInFile(key, std::move(value))) TextChanged(key, saveOnline, saveNow);
}
void DataCache::DeleteKey(const std::string& key, bool, bool) { _dataCacheLocal->DeleteKey(key); }
void DataCache::TextChanged(std::string_view, bool, bool) {}

void DataCache::Save() { _dataCacheLocal->Save(); }

Task<> DataCache::SaveAndUpload() {
  Save();
  co_return;
}

}  // namespace vantor
