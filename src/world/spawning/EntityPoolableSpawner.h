#pragma once

#include "entities/model/EntityComponent.h"
#include "world/spawning/SpawnableEntity.h"

namespace vantor {

// Spawns objects around itself at each of its updates, without a request. They hang on it.
class EntityPoolableSpawner : public EntityComponent {
 public:
  static void Describe(engine::TypeBuilder& type);
  void OnUpdate() override { SpawnEntities(); }
  void SpawnEntities();

 private:
  int _amount = 0;
  float _spawnRadius = 0;
  std::vector<SpawnablePoolableEntity> _spawnableEntities;
  bool _spawnOnNavMesh = false;
};

}  // namespace vantor
