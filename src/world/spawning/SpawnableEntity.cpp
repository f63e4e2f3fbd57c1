/*
 * Describes both kinds of weighted spawn entries to the type system, and resolves a biome entry to
 * its prefab.
 */
#include "world/spawning/SpawnableEntity.h"

#include "engine/types/Describe.h"
#include "world/biomes/BiomeService.h"

namespace vantor {

void SpawnableEntity::Describe(engine::TypeBuilder& type) {
  type.Class<SpawnableEntity>()
      .Field("_biomeEntity", &SpawnableEntity::_biomeEntity)
      .Option("Required")
      .Field("Amount", &SpawnableEntity::Amount)
      .Field("Weight", &SpawnableEntity::Weight);
}

// The biome is looked up on each call, so the same entry can give another prefab once the biome
// has changed.
PoolableAssetReference SpawnableEntity::GetPrefab() const {
  return _biomeEntity ? _biomeEntity->GetEntityPrefab(BiomeService::GetCurrentBiomeEditorSafe({}))
                      : PoolableAssetReference();
}

void SpawnablePoolableEntity::Describe(engine::TypeBuilder& type) {
  type.Class<SpawnablePoolableEntity>()
      .Field("Prefab", &SpawnablePoolableEntity::Prefab)
      .Field("Weight", &SpawnablePoolableEntity::Weight);
}

}  // namespace vantor
