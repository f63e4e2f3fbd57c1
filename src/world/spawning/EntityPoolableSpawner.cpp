/*
 * Spawns weighted picks at random points in a ball around the entity and hands them its transform
 * as the parent.
 */
#include "world/spawning/EntityPoolableSpawner.h"

#include "engine/navigation/Navigation.h"
#include "engine/scene/SceneObject.h"
#include "engine/types/Describe.h"

namespace vantor {

void EntityPoolableSpawner::Describe(engine::TypeBuilder& type) {
  type.Class<EntityPoolableSpawner>()
      .Base<EntityComponent>()
      .Field("_amount", &EntityPoolableSpawner::_amount)
      .Field("_spawnRadius", &EntityPoolableSpawner::_spawnRadius)
      .Field("_spawnableEntities", &EntityPoolableSpawner::_spawnableEntities)
      .Field("_spawnOnNavMesh", &EntityPoolableSpawner::_spawnOnNavMesh);
}

void EntityPoolableSpawner::SpawnEntities() {
  for (int i = 0; i < _amount; ++i) {
    const SpawnablePoolableEntity* entry = PickSpawnable(_spawnableEntities);
    // A pick without a prefab uses up its turn, so an empty entry with a weight thins the crowd.
    if (entry == nullptr || entry->Prefab.IsEmpty()) continue;
    engine::Vector3 point = Transform().Position() + engine::SharedRandom().InsideUnitSphere() * _spawnRadius;
    // Where no ground is found, the random point stays as it is.
    if (_spawnOnNavMesh) point = engine::NearestGround(point, 100).value_or(point);
    entry->Prefab.Spawn(&Transform(), point, {});
  }
}

}  // namespace vantor
