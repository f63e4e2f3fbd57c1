#pragma once

#include "entities/model/EntityComponent.h"
#include "entities/model/EntityService.h"
#include "world/gameplay/GameplayService.h"

namespace vantor {

// An entity that comes back as it was: at the end of its life it leaves its parameters to an entity of the group
// RESPAWN_DATA, whose spawner has the tag respawn_data, and the next one with its id takes them over.
class EntityRespawnable : public EntityComponent {
 public:
  static void Describe(engine::TypeBuilder& type);
  void OnInitialize() override;
  void OnReset(bool isBeingDestroyed) override;

 private:
  bool IsIgnored(const EntityParameter& parameter) const;

  std::vector<EntityParameter> _parametersToIgnore;
  engine::Ptr<EffectDefinitionSO> _respawnEffect;  // on what it leaves
  CachedService<GameplayService> _gameplayService;
  CachedService<EntityService> _entityService;
};

}  // namespace vantor
