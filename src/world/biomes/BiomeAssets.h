#pragma once

#include <vector>

#include "configuration/types/EBiome.h"
#include "engine/content/AssetReference.h"

namespace engine {
class TypeBuilder;
}

namespace vantor {

struct BiomeAssetReference {
  static void Describe(engine::TypeBuilder& type);

  engine::AssetReference assetReference;
  float weight = 1;
};

// What a place may show in one biome.
struct BiomeAssetContainer {
  static void Describe(engine::TypeBuilder& type);

  EBiome biome = EBiome::DESERT;
  std::vector<BiomeAssetReference> assetReferences;
};

// What there is to show in a biome: that of its last container.
std::vector<BiomeAssetReference> BiomeAssets(const std::vector<BiomeAssetContainer>& containers, EBiome biome);
// One of them, by weight. Empty where there is nothing to show.
engine::AssetReference PickBiomeAsset(const std::vector<BiomeAssetContainer>& containers, EBiome biome);

}  // namespace vantor
