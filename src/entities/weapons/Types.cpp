/*
 * Makes the weapon types known to the current type registry, in one call that adds them group by
 * group.
 */
#include "entities/weapons/EntityAnimationSpeed.h"
#include "entities/weapons/EntityAttackAnimation.h"
#include "entities/weapons/EntityAttackInjectors.h"
#include "entities/weapons/EntityBallisticShield.h"
#include "entities/weapons/EntityMeleeWeapon.h"
#include "entities/weapons/EntityProjectile.h"
#include "entities/weapons/EntityRangeModifier.h"
#include "entities/weapons/ProjectileBehaviours.h"

namespace vantor {

void RegisterEntitiesWeaponsTypes() {
  engine::TypeRegistry& types = engine::TypeRegistry::Current();
  types.Add<EntityWeapon, EntityMeleeWeapon, EntityProjectile>();
  // The homing and raycast behaviours name ProjectileBehaviourSO as their base in their Describe,
  // so all three are registered together.
  types.Add<ProjectileBehaviourSO, HomingProjectileBehaviour, RaycastProjectileBehaviour>();
  types.Add<EntityAttackToDamageInjector, EntityAttackToCustomInjector, EntityAttackAnimation, EntityAnimationSpeed>();
  types.Add<EntityBallisticShield, EntityRangeModifier>();
}

}  // namespace vantor
