#pragma once

#include "world/spawning/SpawningData.h"

namespace vantor {

class EntityService;

// Finds the spawners for a request, and asks them in turn.
class SpawningController : public engine::Shared {
 public:
  explicit SpawningController(engine::Ref<EntityService> entityService);

  void SpawnEntity(SpawningData data);
  std::vector<engine::Ptr<EntityController>> GetSpawners(const EntityTag& spawnerTag) const;

 private:
  engine::Ref<EntityService> _entityService;
  size_t _lastSpawnerIndex = static_cast<size_t>(-1);  // whatever the tag was
};

}  // namespace vantor
