#pragma once

#include "configuration/remote/SegmentationFile.h"
#include "engine/types/Enum.h"

namespace vantor {

class DataCacheLocal;

ENGINE_ENUM(CONFIG_TYPE, NONE, BASELINE, AB_TEST);

// Which settings document the device has, and where it came from.
struct PickedConfig {
  static void Describe(engine::TypeBuilder& type);
  static std::shared_ptr<PickedConfig> Get(DataCacheLocal& dataCacheLocal);  // none when it never had one
  static void Set(DataCacheLocal& dataCacheLocal, PickedConfig config);

  std::string ConfigTypeString() const { return engine::EnumText(configType); }
  std::string ConfigId() const { return configType == CONFIG_TYPE::BASELINE ? baselineId : abTestId + "/" + abGroupId; }

  CONFIG_TYPE configType = CONFIG_TYPE::NONE;
  std::string baselineId, abTestId, abGroupId;
  std::string localCacheKey;
  std::string remoteUrl;
  std::string etag;
  std::vector<ModuleConfigTuple> moduleConfigTuples;
};

}  // namespace vantor
