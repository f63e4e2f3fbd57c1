#include "world/biomes/BiomeDebugConfigSO.h"

#include "core/services/ConfigGetter.h"
#include "engine/base/App.h"
#include "engine/types/Describe.h"

namespace vantor {

void BiomeDebugConfigSO::Describe(engine::TypeBuilder& type) {
  type.Class<BiomeDebugConfigSO>()
      .Base<engine::DataAsset>()
      .Field("_useCustomBiome", &BiomeDebugConfigSO::_useCustomBiome)
      .Field("_customBiome", &BiomeDebugConfigSO::_customBiome);
}

const engine::Ref<BiomeDebugConfigSO>& BiomeDebugConfigSO::Instance() {
  struct Found {
    engine::Ref<BiomeDebugConfigSO> config;
  };
  auto& config = engine::App::Current().Static<Found>().config;
  if (!config) config = ConfigGetter::GetConfigOrCreateInEditor<BiomeDebugConfigSO>("", "BiomeDebugConfig");
  return config;
}

std::optional<EBiome> BiomeDebugConfigSO::CustomBiome() const {
  return _useCustomBiome ? std::optional(_customBiome) : std::nullopt;
}

}  // namespace vantor
