/*
 * Damages the weapon's targets directly. Shoot either strikes each one at once or queues a delayed
 * damage, which OnUpdate counts down and then strikes. Both ways end in Strike, and both report
 * success once after their loop, however many were struck.
 */
#include "entities/weapons/EntityMeleeWeapon.h"

#include "engine/base/App.h"
#include "engine/motion/FeedbackPlayer.h"
#include "engine/types/Describe.h"
#include "entities/damage/ImpactHelper.h"
#include "entities/model/TargetingEvent.h"

namespace vantor {

using engine::Vector3;

void EntityMeleeWeapon::Describe(engine::TypeBuilder& type) {
  type.Class<EntityMeleeWeapon>()
      .Base<EntityWeapon>()
      .Field("_maxTargets", &EntityMeleeWeapon::_maxTargets)
      .Field("_damageDelay", &EntityMeleeWeapon::_damageDelay)
      .Field("_elementaryType", &EntityMeleeWeapon::_elementaryType);
}

void EntityMeleeWeapon::OnReset(bool isBeingDestroyed) {
  EntityWeapon::OnReset(isBeingDestroyed);
  // Strikes still waiting belong to the life that ends here.
  _delayedDamages.clear();
}

void EntityMeleeWeapon::Shoot(const engine::Transform& muzzle) {
  const Vector3 position = muzzle.Position();
  _shootVFX.Spawn(position, Model().Transforms().target->Rotation());
  if (_burstShootFeedback) _burstShootFeedback->Play(position);
  if (_singleShootFeedback) _singleShootFeedback->Play(position);
  TellShot();
  // Read once, so a delayed strike deals the damage of the moment of the shot.
  const float damage = Controller().GetParameterValue(EntityParameters::DAMAGE);
  bool hasStruck = false;
  // Whoever is struck may end the weapon's life, and with it the list.
  for (size_t i = 0; i < _targets.size() && static_cast<int>(i) < _maxTargets; ++i) {
    // A copy, since a strike may clear the list it came from.
    const VersionedEntityController target = _targets[i].target;
    if (target.IsOutdated()) continue;
    if (_damageDelay > 0) {
      _delayedDamages.push_back({engine::Ref(&muzzle), target, damage, _damageDelay});
    } else {
      Strike(*target, position, damage);
      hasStruck = true;
    }
    EventDispatcher()->Raise(TargetingEvent{ETargetingEventType::Local_Impact, *target.Entity()});
  }
  if (hasStruck) OnSuccessfulShootFinished();
}

void EntityMeleeWeapon::Strike(EntityController& target, Vector3 from, float damage) {
  const Vector3 direction = (target.TargetPosition() - from).Normalized();
  // Damage is a negative change of health: 5 damage adds -5.
  target.AddParameter(EntityParameters::CURRENT_HEALTH, -damage,
                      ParameterChangeInfo()
                          .HitRay(from, direction)
                          .SourceInstanceId(InstanceId())
                          .ElementaryType(_elementaryType)
                          .AttackType(EAttackType::Melee));
  ImpactHelper::SendImpactEvent(Controller(), target, ImpactType::Hit, from, direction);
}

void EntityMeleeWeapon::OnUpdate() {
  EntityWeapon::OnUpdate();
  bool hasStruck = false;
  // Backwards, so erasing one doesn't shift those still to come, and what a strike appends waits
  // for the next update.
  for (size_t i = _delayedDamages.size(); i-- > 0;) {
    if (i >= _delayedDamages.size()) continue;  // this life has ended meanwhile
    DelayedDamage& delayed = _delayedDamages[i];
    // A delay of 0.25 at 0.1 per update leaves 0.15, 0.05, then -0.05, and strikes at the third.
    // An outdated target goes on at once, to be erased without a strike.
    if ((delayed.timeLeft -= engine::Time().delta) > 0 && !delayed.target.IsOutdated()) continue;
    // Taken out before the strike, which may change the vector and leave the reference dangling.
    const DelayedDamage due = std::move(delayed);
    _delayedDamages.erase(_delayedDamages.begin() + static_cast<std::ptrdiff_t>(i));
    if (due.target.IsOutdated()) continue;
    // The muzzle's position now, not at the shot; if the muzzle is gone, the weapon's own.
    Strike(*due.target, due.spawnPosition ? due.spawnPosition->Position() : Position(), due.damage);
    hasStruck = true;
  }
  if (hasStruck) OnSuccessfulShootFinished();
}

}  // namespace vantor
