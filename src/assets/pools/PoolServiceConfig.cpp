/*
 * Makes the pool settings readable from content and finds an entry by the text of its template
 * reference. InitializePools goes through the list to make its pools.
 */
#include "assets/pools/PoolServiceConfig.h"

#include "core/services/ConfigGetter.h"
#include "engine/base/App.h"
#include "engine/base/LogConsole.h"
#include "engine/types/Describe.h"

namespace vantor {

void PoolConfig::Describe(engine::TypeBuilder& type) {
  type.Class<PoolConfig>("PoolingSystem.PoolConfig")
      .Field("name", &PoolConfig::name)
      .Field("prefab", &PoolConfig::prefab)
      .Field("size", &PoolConfig::size)
      .Field("maxSize", &PoolConfig::maxSize)
      .Field("preLoadAddressable", &PoolConfig::preLoadAddressable)
      .Field("preWarm", &PoolConfig::preWarm);
}

void PoolServiceConfig::Describe(engine::TypeBuilder& type) {
  type.Class<PoolServiceConfig>("PoolingSystem.PoolServiceConfig")
      .Base<engine::DataAsset>()
      .Field("PoolConfigs", &PoolServiceConfig::PoolConfigs);
}

const engine::Ref<PoolServiceConfig>& PoolServiceConfig::Instance() {
  struct Found {
    engine::Ref<PoolServiceConfig> config;
  };
  // Kept with the App and not in a C++ static, so another App looks for its own config. As long as
  // the reference is empty, each call searches again.
  auto& config = engine::App::Current().Static<Found>().config;
  if (!config) {
    config = ConfigGetter::GetConfigOrCreateInEditor<PoolServiceConfig>("", "PoolServiceConfig");
  }
  return config;
}

const PoolConfig* PoolServiceConfig::Find(std::string_view assetGuid) const {
  for (const PoolConfig& config : PoolConfigs) {
    // Compares the exact text, and the first match wins. The pointer leads into PoolConfigs and
    // holds until that vector changes.
    if (config.prefab.AssetGuid() == assetGuid) return &config;
  }
  return nullptr;
}

const PoolConfig* PoolServiceConfig::GetPoolConfig(std::string_view assetGuid) const {
  const PoolConfig* config = Find(assetGuid);
  // DoesPoolExist calls Find directly, so a mere question logs no error.
  if (config == nullptr) engine::LogError("'" + std::string(assetGuid) + "' not found in pools config");
  return config;
}

}  // namespace vantor
