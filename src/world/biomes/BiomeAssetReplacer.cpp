/*
 * Swaps the children of a scene object for a template picked for a biome. Init clears the place,
 * then loads and places the pick. Each clearing raises _dressing, and a load remembers the value
 * it started with, so a load overtaken by a later clearing places nothing. The spline variant
 * takes the same path, but keeps the children and hands the template over as the original to copy.
 */
#include "world/biomes/BiomeAssetReplacer.h"

#include <ranges>

#include "engine/content/AssetLoader.h"
#include "engine/splines/SplineContainer.h"
#include "engine/types/Describe.h"
#include "world/biomes/BiomeService.h"

namespace vantor {

void BiomeAssetReplacer::Describe(engine::TypeBuilder& type) {
  type.Class<BiomeAssetReplacer>()
      .Base<engine::Component>()
      .Field("_biomeAssetContainers", &BiomeAssetReplacer::_biomeAssetContainers)
      .Field("_initOnStart", &BiomeAssetReplacer::_initOnStart);
}

void BiomeAssetReplacer::OnStart() {
  if (_initOnStart) Init().Forget();
}

engine::Task<> BiomeAssetReplacer::Init() {
  DestroyBiomeAsset();
  return ReplaceBiomeAssetAsync(BiomeService::GetCurrentBiomeEditorSafe(_biomeService));
}

engine::Task<> BiomeAssetReplacer::Preload() const {
  std::vector<std::string> addresses;
  // The pick is made later and by weight, so every candidate of the biome is loaded, not just one.
  for (const auto& asset : BiomeAssets(_biomeAssetContainers, BiomeService::GetCurrentBiomeEditorSafe(_biomeService))) {
    if (!asset.assetReference.IsEmpty()) addresses.push_back(asset.assetReference.AssetGuid());
  }
  co_await engine::AssetLoader::Current().LoadAll(std::move(addresses));
}

void BiomeAssetReplacer::DestroyBiomeAsset() {
  ++_dressing;
  if (!ControlsChildren()) return;
  for (engine::Transform* child : std::views::reverse(Transform().Children())) {
    engine::Destroy(engine::Ref(&child->Owner()));
  }
}

engine::Task<> BiomeAssetReplacer::ReplaceBiomeAssetAsync(EBiome biome) {
  const engine::AssetReference picked = PickBiomeAsset(_biomeAssetContainers, biome);
  if (picked.IsEmpty()) co_return;
  const int dressing = _dressing;
  // It is never given back: the next tiles show the same templates.
  const auto prefab = engine::As<engine::Template>(co_await engine::AssetLoader::Current().Load(picked)->Done());
  // After two calls of Init on a new replacer the first load holds 1 and the second 2. _dressing
  // is 2 when they end, so the first places nothing, whichever ends first.
  if (prefab && dressing == _dressing && !IsDying()) Place(prefab->Root());
}

void BiomeAssetReplacer::Place(engine::SceneObject& prefab) {
  engine::SceneObject::Instantiate(prefab, Transform().Position(), Transform().Rotation(), &Transform());
}

void BiomeSplineAssetReplacer::Describe(engine::TypeBuilder& type) {
  type.Class<BiomeSplineAssetReplacer>().Base<BiomeAssetReplacer>().Requires<engine::SplineCopies>();
}

void BiomeSplineAssetReplacer::Place(engine::SceneObject& prefab) {
  Get<engine::SplineCopies>()->SetOriginal(engine::Ref(&prefab));
}

}  // namespace vantor
