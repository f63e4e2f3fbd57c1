/*
 * Tells which biome is current and dresses objects for it. A developer's choice comes first, then
 * the biome of the actual stage; DESERT is the answer when there is neither a choice nor a
 * service. BiomeHelper starts the replacers below a root, or the preloading of their assets, and
 * waits for all of them together.
 */
#include "world/biomes/BiomeService.h"

#include "configuration/game/Level_designConfigDTO.h"
#include "engine/base/Waits.h"
#include "engine/scene/SceneObject.h"
#include "engine/types/Describe.h"
#include "progress/chapters/StagesService.h"
#include "world/biomes/BiomeAssetReplacer.h"
#include "world/biomes/BiomeDebugConfigSO.h"
#include "world/biomes/BiomeMeshReplacer.h"

namespace vantor {
namespace {

std::optional<EBiome> CustomBiome() {
  const auto& config = BiomeDebugConfigSO::Instance();
  // A missing config counts as no choice.
  return config ? config->CustomBiome() : std::nullopt;
}

}  // namespace

void BiomeService::Describe(engine::TypeBuilder& type) {
  type.Class<BiomeService>().Base<IService>().Base<IServiceWithDependencies>();
}

std::vector<const engine::TypeInfo*> BiomeService::GetDependencyClasses() const {
  return ServiceTypes<StagesService>();
}

engine::Task<ServiceInitializationResponse> BiomeService::AsyncInit() {
  BindService(_stagesService);
  co_return ServiceInitializationResponse::Success;
}

EBiome BiomeService::GetCurrentBiome() const {
  const auto custom = CustomBiome();
  // The stages are asked only when there is no choice, and AsyncInit must have bound them by then.
  return custom ? *custom : _stagesService->GetCurrentStageConfig(EStageVisibility::Actual).Biome();
}

EBiome BiomeService::GetCurrentBiomeEditorSafe(const CachedService<BiomeService>& handle) {
  const auto& service = handle.TryCache();
  // Before the service is there, a choice of ICE still gives ICE.
  return service ? service->GetCurrentBiome() : CustomBiome().value_or(EBiome::DESERT);
}

engine::Task<> BiomeHelper::InitBiomeAsync(engine::Ref<engine::SceneObject> root) {
  for (const auto& replacer : root->GetAllInChildren<BiomeMeshReplacer>()) replacer->Init();
  // The tasks are collected first and awaited together, so the loads overlap instead of queueing.
  std::vector<engine::TaskBase> inits;
  for (const auto& replacer : root->GetAllInChildren<BiomeAssetReplacer>()) {
    // A replacer that another one has just put away stays as it is.
    if (replacer && !replacer->IsDying()) inits.push_back(replacer->Init());
  }
  co_await engine::WhenAll(std::move(inits));
}

engine::Task<> BiomeHelper::PreloadAsync(engine::Ref<engine::SceneObject> root) {
  std::vector<engine::TaskBase> loads;
  // Preload only reads the replacers, so the template itself stays unchanged.
  for (const auto& replacer : root->GetAllInChildren<BiomeAssetReplacer>(true)) loads.push_back(replacer->Preload());
  co_await engine::WhenAll(std::move(loads));
}

}  // namespace vantor
