/*
 * Keeps a list that pairs biomes with templates and answers which one an entity has in a biome.
 * Lookup and adding work on the first entry for the biome, removal on all of them.
 */
#include "world/biomes/BiomeEntityContainer.h"

#include <algorithm>

#include "engine/types/Describe.h"

namespace vantor {

void BiomeEntityReference::Describe(engine::TypeBuilder& type) {
  type.Class<BiomeEntityReference>()
      .Field("biome", &BiomeEntityReference::biome)
      .Field("assetReference", &BiomeEntityReference::assetReference);
}

void BiomeEntityContainer::Describe(engine::TypeBuilder& type) {
  type.Class<BiomeEntityContainer>()
      .Base<engine::DataAsset>()
      .Field("_defaultEntityPrefab", &BiomeEntityContainer::_defaultEntityPrefab)
      .Field("_biomeEntityReferences", &BiomeEntityContainer::_biomeEntityReferences);
}

// The result refers to a member, so it mustn't be kept across changes to the list.
const PoolableAssetReference& BiomeEntityContainer::GetEntityPrefab(EBiome biome) const {
  const auto entry = std::ranges::find(_biomeEntityReferences, biome, &BiomeEntityReference::biome);
  return entry == _biomeEntityReferences.end() ? _defaultEntityPrefab : entry->assetReference;
}

void BiomeEntityContainer::AddEnemyToBiome(engine::AssetReference assetReference, EBiome biome) {
  auto entry = std::ranges::find(_biomeEntityReferences, biome, &BiomeEntityReference::biome);
  // The insertion may move the list, so the iterator is taken anew from its result. A biome
  // already listed has its template overwritten and gets no second entry.
  if (entry == _biomeEntityReferences.end()) entry = _biomeEntityReferences.insert(entry, {biome, {}});
  entry->assetReference = PoolableAssetReference(std::move(assetReference));
}

void BiomeEntityContainer::RemoveEnemyFromBiome(EBiome biome) {
  // A single entry left behind would still hide the default template.
  std::erase_if(_biomeEntityReferences, [biome](const BiomeEntityReference& entry) { return entry.biome == biome; });
}

}  // namespace vantor
