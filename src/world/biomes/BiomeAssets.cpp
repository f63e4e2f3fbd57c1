/*
 * Decides which asset a place shows in a biome: first the biome's container is found, then one of
 * its references is picked by weight. Both functions work on the containers passed in and keep no
 * state.
 */
#include "world/biomes/BiomeAssets.h"

#include <algorithm>

#include "core/values/RandomHelper.h"
#include "engine/types/Describe.h"

namespace vantor {

void BiomeAssetReference::Describe(engine::TypeBuilder& type) {
  type.Class<BiomeAssetReference>()
      .Field("assetReference", &BiomeAssetReference::assetReference)
      .Field("weight", &BiomeAssetReference::weight);
}

void BiomeAssetContainer::Describe(engine::TypeBuilder& type) {
  type.Class<BiomeAssetContainer>()
      .Field("biome", &BiomeAssetContainer::biome)
      .Field("assetReferences", &BiomeAssetContainer::assetReferences);
}

std::vector<BiomeAssetReference> BiomeAssets(const std::vector<BiomeAssetContainer>& containers, EBiome biome) {
  // The search runs from the back. Of two containers for ICE the later one counts; their lists
  // aren't merged.
  const auto container = std::find_if(containers.rbegin(), containers.rend(),
                                      [biome](const BiomeAssetContainer& each) { return each.biome == biome; });
  return container != containers.rend() ? container->assetReferences : std::vector<BiomeAssetReference>();
}

engine::AssetReference PickBiomeAsset(const std::vector<BiomeAssetContainer>& containers, EBiome biome) {
  const std::vector<BiomeAssetReference> assets = BiomeAssets(containers, biome);
  // The pick points into the local list, so its reference is copied out before the list goes.
  const BiomeAssetReference* picked = PickByWeight(assets, &BiomeAssetReference::weight).first;
  return picked ? picked->assetReference : engine::AssetReference();
}

}  // namespace vantor
