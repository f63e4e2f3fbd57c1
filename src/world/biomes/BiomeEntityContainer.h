#pragma once

#include "assets/pools/PoolableAssetReference.h"
#include "configuration/types/EBiome.h"
#include "engine/content/DataAsset.h"

namespace vantor {

struct BiomeEntityReference {
  static void Describe(engine::TypeBuilder& type);

  EBiome biome = EBiome::DESERT;
  PoolableAssetReference assetReference;
};

// Which template an entity has in each biome.
class BiomeEntityContainer : public engine::DataAsset {
 public:
  static void Describe(engine::TypeBuilder& type);

  const std::vector<BiomeEntityReference>& BiomeEntityReferences() const noexcept { return _biomeEntityReferences; }
  // That of the first entry for the biome, or the default one.
  const PoolableAssetReference& GetEntityPrefab(EBiome biome) const;

  // For tools that write content.
  void AddEnemyToBiome(engine::AssetReference assetReference, EBiome biome);
  void RemoveEnemyFromBiome(EBiome biome);

 private:
  PoolableAssetReference _defaultEntityPrefab;
  std::vector<BiomeEntityReference> _biomeEntityReferences;
};

}  // namespace vantor
