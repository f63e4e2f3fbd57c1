#pragma once

#include "core/services/ServicesManager.h"
#include "entities/model/EntityComponent.h"
#include "framework/events/EventSubscriptions.h"
#include "loadout/items/ELoadoutMask.h"

namespace vantor {

class EntityService;
class GameplayService;
class LoadoutService;
struct LoadoutConfigWithParameters;

// On the event bus: whether companions can be seen now. A screen hides them while it needs their place.
struct SpawnablesAvabilityChanged {
  bool isAvailable = false;
};

// Has the player's companions come to the train.
class LoadoutSpawnableApplier : public EntityComponent {
 public:
  static void Describe(engine::TypeBuilder& type);
  void OnInitialize() override;
  void OnReset(bool isBeingDestroyed) override;

 private:
  void OnLoadoutChanged(ELoadoutMask mask);
  void OnSpawnablesAvailabilityChanged(const SpawnablesAvabilityChanged& event);
  void ReapplySpawnables();
  void ReapplySpawnable(const LoadoutConfigWithParameters& spawnable);
  void DestroyAllSpawnables();

  bool _spawnablesAvailable = true;
  engine::Ptr<engine::Shared> _requests;  // those since the last change
  CachedService<LoadoutService> _loadoutService;
  CachedService<GameplayService> _gameplayService;
  CachedService<EntityService> _entityService;
  DefaultEventSubscriptions _defaultEventSubscriptions;
};

}  // namespace vantor
