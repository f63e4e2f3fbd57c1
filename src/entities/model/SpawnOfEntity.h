#pragma once

#include "assets/pools/PoolableAssetReference.h"
#include "entities/model/EntityController.h"

namespace vantor {

// Spawns what belongs to an entity, such as the explosion that it ends in. An entity gets it as its parent, whose
// parameters it can take over.
void SpawnOfEntity(EntityController& entity, const PoolableAssetReference& reference, engine::Vector3 position,
                   engine::Quaternion rotation);

}  // namespace vantor
