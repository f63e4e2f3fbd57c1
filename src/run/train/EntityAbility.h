#pragma once

#include "core/services/ServicesManager.h"
#include "entities/model/EntityComponent.h"

namespace vantor {

class EntityEnergy;
class EventDispatcherService;
class GameplayService;
class SimulationService;
class UpgradeService;
struct AbilityConfigDTO;

// One of the player's abilities: an entity whose COOLDOWN tells when it can be used again.
class EntityAbility : public EntityComponent {
 public:
  static void Describe(engine::TypeBuilder& type);

  const AbilityConfigDTO& Config() const noexcept { return *_config; }
  const std::string& Id() const noexcept;

  void Init(const AbilityConfigDTO& config);
  // Its level may have changed. It's ready at once.
  void Reapply();

  int Cost() const noexcept { return _cost; }  // energy
  float CooldownLeft() const;                  // seconds
  bool IsAvailable(const EntityEnergy& energy) const;
  // For whoever uses it, once in each frame: it cools down while the simulation runs.
  void CoolDown();
  // Pays for it and brings what it does into the world; false when it isn't available.
  bool TryCast(EntityEnergy& energy);

  void OnReset(bool isBeingDestroyed) override;

 private:
  void ApplyLevel();

  const AbilityConfigDTO* _config = nullptr;
  int _cost = 0;
  std::string _entityId;  // of what it brings
  CachedService<UpgradeService> _upgradeService;
  CachedService<EventDispatcherService> _eventDispatcherService;
  CachedService<GameplayService> _gameplayService;
  CachedService<SimulationService> _simulationService;
};

// On the event bus, for the buttons of the abilities.
struct EntityAbilityCreated {
  EntityAbility& ability;
};
struct EntityAbilityUpdated {
  EntityAbility& ability;
};
struct EntityAbilityDestroyed {
  EntityAbility& ability;
};

}  // namespace vantor
