/*
 * Stores the record of the settings document in use as a single object in DataCacheLocal. There is
 * one key, so each Set replaces the whole earlier record, and Get returns none until the first.
 */
#include "configuration/remote/PickedConfig.h"

#include "engine/types/Describe.h"
#include "framework/storage/DataCacheLocal.h"

namespace vantor {

namespace {

constexpr const char* kStoredKey = "RemoteSettingsPickedConfig";

}  // namespace

void PickedConfig::Describe(engine::TypeBuilder& type) {
  type.Class<PickedConfig>()
      .Field("configType", &PickedConfig::configType)
      .Field("baselineId", &PickedConfig::baselineId)
      .Field("abTestId", &PickedConfig::abTestId)
      .Field("abGroupId", &PickedConfig::abGroupId)
      .Field("localCacheKey", &PickedConfig::localCacheKey)
      .Field("remoteUrl", &PickedConfig::remoteUrl)
      .Field("etag", &PickedConfig::etag)
      .Field("moduleConfigTuples", &PickedConfig::moduleConfigTuples);
}

std::shared_ptr<PickedConfig> PickedConfig::Get(DataCacheLocal& dataCacheLocal) {
  return dataCacheLocal.GetObject<PickedConfig>(kStoredKey);
}

void PickedConfig::Set(DataCacheLocal& dataCacheLocal, PickedConfig config) {
  // The record was taken by value and is moved into an object of its own, so later changes to the
  // caller's record don't reach the store.
  dataCacheLocal.SetObject(kStoredKey, std::make_shared<PickedConfig>(std::move(config)));
}

}  // namespace vantor
