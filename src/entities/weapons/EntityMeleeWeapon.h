/*
 * Declares a weapon that deals its damage itself. Shoot fills the list of delayed damages,
 * OnUpdate works it off and OnReset empties it.
 */
#pragma once

#include "entities/targeting/IAttacker.h"
#include "entities/weapons/EntityWeapon.h"

namespace vantor {

// Strikes its targets without a shot, at once or after a moment.
class EntityMeleeWeapon : public EntityWeapon, public IAttacker {
 public:
  static void Describe(engine::TypeBuilder& type);
  // Answers IAttacker with the position the weapon base holds.
  engine::Vector3 LastTargetPosition() const override { return EntityWeapon::LastTargetPosition(); }

  void OnReset(bool isBeingDestroyed) override;
  void OnUpdate() override;

 private:
  // Neither reference is sure to last through the delay, so both are checked when it is over.
  struct DelayedDamage {
    engine::Ref<const engine::Transform> spawnPosition;
    VersionedEntityController target;
    float damage, timeLeft;
  };
  void Shoot(const engine::Transform& muzzle) override;
  void Strike(EntityController& target, engine::Vector3 from, float damage);

  int _maxTargets = 1;
  // At 0 the strike falls within Shoot.
  float _damageDelay = 0;
  engine::Ptr<ElementaryDamageType> _elementaryType;
  std::vector<DelayedDamage> _delayedDamages;
};

}  // namespace vantor
