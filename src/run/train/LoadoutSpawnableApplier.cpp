/*
 * Spawns the companions of the loadout, and replaces them all when its spawnable part or their
 * availability changes. Each round first removes what the last one brought and then makes a new
 * _requests object, to which its spawns are tied. Giving up that object calls off companions that
 * haven't arrived, while those already there are found by their tag and reset.
 */
#include "run/train/LoadoutSpawnableApplier.h"

#include "engine/types/Describe.h"
#include "entities/model/EntityEvents.h"
#include "entities/model/EntityService.h"
#include "loadout/items/LoadoutService.h"
#include "run/train/EntityMainMenuPlayer.h"
#include "world/gameplay/GameplayService.h"

namespace vantor {

void LoadoutSpawnableApplier::Describe(engine::TypeBuilder& type) {
  type.Class<LoadoutSpawnableApplier>().Base<EntityComponent>().Field("_spawnablesAvailable",
                                                                      &LoadoutSpawnableApplier::_spawnablesAvailable);
}

void LoadoutSpawnableApplier::OnInitialize() {
  _loadoutService->OnLoadoutChanged.Add(this, &LoadoutSpawnableApplier::OnLoadoutChanged);
  _defaultEventSubscriptions.Subscribe(this, &LoadoutSpawnableApplier::OnSpawnablesAvailabilityChanged);
  ReapplySpawnables();
}

void LoadoutSpawnableApplier::OnReset(bool) {
  _loadoutService->OnLoadoutChanged.Remove(this, &LoadoutSpawnableApplier::OnLoadoutChanged);
  _defaultEventSubscriptions.Clear();
}

void LoadoutSpawnableApplier::OnLoadoutChanged(ELoadoutMask mask) {
  if (Has(mask, ELoadoutMask::SPAWNABLE)) ReapplySpawnables();
}

void LoadoutSpawnableApplier::OnSpawnablesAvailabilityChanged(const SpawnablesAvabilityChanged& event) {
  // An event that repeats the present state is ignored, so the companions aren't removed and
  // spawned again for nothing.
  if (std::exchange(_spawnablesAvailable, event.isAvailable) != event.isAvailable) ReapplySpawnables();
}

void LoadoutSpawnableApplier::ReapplySpawnables() {
  // Comes before the check of availability, because this is also how companions are hidden.
  DestroyAllSpawnables();
  if (!_spawnablesAvailable) return;
  // Made only after the removal, which clears the old one; spawns of this round depend on the new
  // object alone.
  _requests = engine::New<engine::Shared>();
  for (const LoadoutConfigWithParameters& spawnable : _loadoutService->GetSpawnables()) ReapplySpawnable(spawnable);
}

void LoadoutSpawnableApplier::ReapplySpawnable(const LoadoutConfigWithParameters& spawnable) {
  const SpawnableConfigDTO& config = *spawnable.config;
  // The same code serves the train of the menu and that of a run; this component tells them apart,
  // and so which spawner to use.
  const bool isMenu = Controller().HasEntityComponent<EntityMainMenuPlayer>();
  // The additional tag is what DestroyAllSpawnables later finds the companion by.
  _gameplayService->SpawnEntity(SpawningData()
                                    .Tag(isMenu ? config.menuSpawnerTag : config.gameplaySpawnerTag)
                                    .EntityId(config.entityId)
                                    .CustomParameters(spawnable.parameters)
                                    .AdditionalEntityTag(EntityTags::spawneable)
                                    .ValidWhile(engine::Ref(_requests.Get())));
}

// With those that are still on their way.
void LoadoutSpawnableApplier::DestroyAllSpawnables() {
  // Cleared before the resets, so that spawns still under way are already invalid when listeners
  // react to them.
  _requests = nullptr;
  for (EntityController& companion : _entityService->GetControllers(EntityTags::spawneable)) {
    companion.EventDispatcher()->Raise<DoResetEntityEvent>();
  }
}

}  // namespace vantor
