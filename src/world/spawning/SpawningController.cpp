/*
 * Splits a spawn request into single events and raises them on the spawners with its tag, in
 * rotation.
 */
#include "world/spawning/SpawningController.h"

#include <algorithm>

#include "engine/base/LogConsole.h"
#include "entities/model/EntityService.h"

namespace vantor {

SpawningController::SpawningController(engine::Ref<EntityService> entityService)
    : _entityService(std::move(entityService)) {}

std::vector<engine::Ptr<EntityController>> SpawningController::GetSpawners(const EntityTag& spawnerTag) const {
  std::vector<engine::Ptr<EntityController>> spawners;
  for (EntityController& spawner : _entityService->GetControllers(EEntityGroup::SPAWNER)) {
    if (spawner.Tags().Contains(spawnerTag)) spawners.emplace_back(&spawner);
  }
  return spawners;
}

void SpawningController::SpawnEntity(SpawningData data) {
  const std::vector<engine::Ptr<EntityController>> spawners = GetSpawners(data.tag);
  if (spawners.empty()) return engine::LogWarning("No spawners found for tag " + data.tag.ToString());
  const int amount = std::max(data.amount, 1);
  // The amount is spent by the loop, so each event asks for one entity; otherwise a request for 5
  // would carry 5 in each of its five events.
  data.amount = 1;
  const SpawnEntityEvent event{std::move(data)};
  for (int i = 0; i < amount; ++i) {
    // The initial index wraps from the largest size_t to 0. The modulo also brings an index left
    // by a longer list back into range.
    _lastSpawnerIndex = (_lastSpawnerIndex + 1) % spawners.size();
    // One that isn't there yet keeps a copy until it is.
    spawners[_lastSpawnerIndex]->Raise(event);
  }
}

}  // namespace vantor
