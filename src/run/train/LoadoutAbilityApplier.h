/*
 * Declares the component that keeps the train's ability entities in step with the loadout, from
 * its initialization to its reset.
 */
#pragma once

#include "core/services/ServicesManager.h"
#include "entities/model/EntityComponent.h"
#include "loadout/items/ELoadoutMask.h"

namespace vantor {

class EntityAbility;
class LoadoutService;
struct AbilityConfigDTO;

// Keeps an ability under the train for each that the player has.
class LoadoutAbilityApplier : public EntityComponent {
 public:
  static void Describe(engine::TypeBuilder& type);
  void OnInitialize() override;
  void OnReset(bool isBeingDestroyed) override;

 private:
  void OnLoadoutChanged(ELoadoutMask mask);
  void ReapplyAbilities();
  // Keeps those whose configuration is in the list; an empty list removes them all.
  void RemoveOldAbilities(const std::vector<const AbilityConfigDTO*>& current);

  engine::Ref<EntityAbility> _abilityPrefab;
  engine::Ref<engine::Transform> _abilityParent;
  // May hold empty references until RemoveOldAbilities next runs.
  std::vector<engine::Ref<EntityAbility>> _abilities;
  CachedService<LoadoutService> _loadoutService;
};

}  // namespace vantor
