/*
 * Keeps a developer's choice of biome and applies it to the loaded scenes. BiomeService puts the
 * choice before the stage's own biome. SetCustomBiome compares the current biome before and after
 * storing the choice, and passes a change on to the asset replacers, the mesh replacers and the
 * weather, in that order.
 */
#include "world/biomes/BiomeDebugConfigSO.h"

#include "core/log/ZelLog.h"
#include "core/services/ConfigGetter.h"
#include "core/values/StringExtensions.h"
#include "engine/base/App.h"
#include "engine/base/Format.h"
#include "engine/types/Describe.h"
#include "world/biomes/BiomeAssetReplacer.h"
#include "world/biomes/BiomeMeshReplacer.h"
#include "world/biomes/BiomeService.h"
#include "world/biomes/LevelWeatherManager.h"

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
  // The slot belongs to the App, so the returned reference outlives the call. While no config is
  // found, each call searches again.
  auto& config = engine::App::Current().Static<Found>().config;
  if (!config) config = ConfigGetter::GetConfigOrCreateInEditor<BiomeDebugConfigSO>("", "BiomeDebugConfig");
  return config;
}

std::optional<EBiome> BiomeDebugConfigSO::CustomBiome() const {
  return _useCustomBiome ? std::optional(_customBiome) : std::nullopt;
}

void BiomeDebugConfigSO::SetCustomBiome(std::optional<EBiome> biome) {
  const CachedService<BiomeService> service;
  const EBiome before = BiomeService::GetCurrentBiomeEditorSafe(service);
  _useCustomBiome = biome.has_value();
  // None keeps the last biome in the field and only switches its use off.
  _customBiome = biome.value_or(_customBiome);
  const EBiome after = BiomeService::GetCurrentBiomeEditorSafe(service);
  // Choosing ICE on a stage that is ICE already changes nothing on screen, so nothing is loaded
  // again.
  if (after == before) return;

  const engine::SceneWorld& scenes = engine::SceneWorld::Current();
  const auto assetReplacers = scenes.FindAll<BiomeAssetReplacer>();
  const auto meshReplacers = scenes.FindAll<BiomeMeshReplacer>();
  if (assetReplacers.empty()) return ZEL_LOG(WARNING, "No BiomeAssetReplacer found in the scene.");
  for (const auto& replacer : assetReplacers) {
    // The clearing must come first, because it raises the counter that the load remembers. In the
    // other order the new load would count as outdated and place nothing.
    replacer->DestroyBiomeAsset();
    replacer->ReplaceBiomeAssetAsync(after).Forget();
  }
  if (meshReplacers.empty()) return ZEL_LOG(WARNING, "No BiomeMeshReplacer found in the scene.");
  for (const auto& replacer : meshReplacers) replacer->ReplaceBiome(after);

  const std::string name = engine::EnumText(after);
  std::string weatherId = "Weather" + name.substr(0, 1) + LowerCased(name.substr(1));  // in the manner of WeatherIce
  if (const auto weather = CachedManager<LevelWeatherManager>().Cache()) {
    weather->SetConfigAsync(std::move(weatherId), true).Forget();
  }
  ZEL_LOG(INFO, engine::Format("Replaced assets on {0} BiomeAssetReplacer instance(s) with biome: {1}",
                               assetReplacers.size(), name));
}

}  // namespace vantor
