#pragma once

#include "assets/pools/PoolableAssetReference.h"
#include "entities/model/EntityComponent.h"
#include "framework/events/EventDispatcherService.h"
#include "progress/missions/MissionTracker.h"
#include "progress/missions/MissionTypes.h"

namespace vantor {

// Lets an entity live as long as it has health, the base value of CURRENT_HEALTH. Whoever hurts or heals it changes
// that parameter; this component scales and limits the change, and tells others of hits and of the death.
class EntityHealth : public EntityComponent {
 public:
  static void Describe(engine::TypeBuilder& type);
  void OnInitialize() override;
  void OnReset(bool isBeingDestroyed) override;
  void OnUpdate() override;

 private:
  void Validate(EEntityParameterMode mode, const ParameterChangeInfo& info, float previous, float& value);
  void OnHealthChanged(const EntityParameterDTO& change);
  void OnMaxHealthChanged(const EntityParameterDTO& change);
  void Die();

  int _health = 0;  // for one whose MAX_HEALTH nobody has set
  PoolableAssetReference _deathVFX;
  float _drainRate = 0;   // which part of the maximum it loses in a second,
  float _drainDelay = 0;  // from so many seconds after its birth on
  bool _spawnAtTargetTransform = false;

  float _drainTimer = 0;
  bool _isScaling = false;  // to another maximum
  EntityParameterValue *_indestructible = nullptr, *_currentHealth = nullptr, *_maxHealth = nullptr,
                       *_damageMultiplier = nullptr;
  CachedService<EventDispatcherService> _eventDispatcher;
  MissionTracker _defeats{MissionTypes::DefeatEntities}, _cures{MissionTypes::HealEntity};
};

}  // namespace vantor
