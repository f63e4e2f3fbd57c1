#pragma once

#include "core/services/ServicesManager.h"
#include "entities/model/EntityComponent.h"

namespace vantor {

class EventDispatcherService;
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

  void OnReset(bool isBeingDestroyed) override;

 private:
  void ApplyCooldown();

  const AbilityConfigDTO* _config = nullptr;
  CachedService<UpgradeService> _upgradeService;
  CachedService<EventDispatcherService> _eventDispatcherService;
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
