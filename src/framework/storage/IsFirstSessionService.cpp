/*
 * Decides once, while services start, whether this run is the first session, by looking for keys
 * in the local data cache. AsyncInit binds the cache, reads the config and keeps the answer in
 * _detected. If the default key decided and the config allows it, a handler on the
 * services-initialized event writes that key for the next start to find; ResetService takes the
 * handler off again.
 */
#include "framework/storage/IsFirstSessionService.h"

#include <algorithm>

#include "core/services/ConfigGetter.h"
#include "core/services/ServicesManager.h"
#include "core/services/ServicesManagerEvents.h"
#include "engine/types/Describe.h"
#include "framework/storage/DataCacheLocal.h"

namespace vantor {

void IsFirstSessionConfig::Describe(engine::TypeBuilder& type) {
  type.Class<IsFirstSessionConfig>("Zelkor.IsFirstSessionConfig")
      .Base<DataAsset>()
      .Field("markFirstSessionPassAutomatically", &IsFirstSessionConfig::markFirstSessionPassAutomatically)
      .Field("customDetectionKeys", &IsFirstSessionConfig::customDetectionKeys);
}

engine::Ptr<IsFirstSessionConfig> IsFirstSessionConfig::Instance() {
  return ConfigGetter::GetConfigOrCreateInEditor<IsFirstSessionConfig>("ZelkorServices/Core", "IsFirstSession");
}

void IsFirstSessionService::Describe(engine::TypeBuilder& type) {
  type.Class<IsFirstSessionService>("Zelkor.IsFirstSessionService").Base<IService>();
}

std::vector<const engine::TypeInfo*> IsFirstSessionService::GetDependencyClasses() const {
  return ServiceTypes<DataCacheLocal>();
}

engine::Task<ServiceInitializationResponse> IsFirstSessionService::AsyncInit() {
  BindService(_dataCacheLocal);
  const auto config = IsFirstSessionConfig::Instance();
  const auto isMissing = [&](const std::string& key) { return !_dataCacheLocal->HasDataKey(key); };
  if (!config->customDetectionKeys.empty()) {
    // One missing key is enough: with two keys of which one is stored, this is still a first
    // session. The service doesn't write these keys itself, so the session counts as the first
    // until others have stored them all.
    _detected = std::ranges::any_of(config->customDetectionKeys, isMissing);
  } else {
    _detected = isMissing(DefaultDetectionKey);
    if (_detected && config->markFirstSessionPassAutomatically) {
      // The flag waits for the event, so a start that breaks off earlier leaves it unset and the
      // next one counts as the first again.
      ServicesManagerEvents::OnServicesInitialized().Add(this, &IsFirstSessionService::MarkFirstSessionPass);
    }
  }
  co_return ServiceInitializationResponse::Success;
}

void IsFirstSessionService::ResetService() {
  ServicesManagerEvents::OnServicesInitialized().Remove(this, &IsFirstSessionService::MarkFirstSessionPass);
}

void IsFirstSessionService::MarkFirstSessionPass() { _dataCacheLocal->SetBool(DefaultDetectionKey, true); }

}  // namespace vantor
