/*
 * Answers each ShootEvent of the entity with an attack on its animator. It listens from
 * OnInitialize to OnReset, so the two have to name the same handler.
 */
#include "entities/weapons/EntityAttackAnimation.h"

#include "engine/base/Random.h"
#include "engine/motion/Animator.h"
#include "engine/types/Describe.h"
#include "entities/model/EntityEvents.h"

namespace vantor {

void EntityAttackAnimation::Describe(engine::TypeBuilder& type) {
  type.Class<EntityAttackAnimation>()
      .Base<EntityComponent>()
      .Field("_animator", &EntityAttackAnimation::_animator)
      .Field("m_attackTypesCount", &EntityAttackAnimation::m_attackTypesCount);
}

void EntityAttackAnimation::OnWake() {
  if (!_animator) _animator = GetInChildren<engine::Animator>(true);
}
void EntityAttackAnimation::OnInitialize() { Controller().AddListener(this, &EntityAttackAnimation::OnShoot); }
void EntityAttackAnimation::OnReset(bool) { Controller().RemoveListener(this, &EntityAttackAnimation::OnShoot); }

void EntityAttackAnimation::OnShoot(const ShootEvent&) {
  static constexpr engine::AnimatorId kAttack("Attack"), kAttackIndex("AttackIndex");
  // A graph with just one of the two parameters is left alone.
  if (!_animator || !_animator->HasParameter(kAttack) || !_animator->HasParameter(kAttackIndex)) return;
  // The index is set before the trigger, so the transition sees the new one. The upper end is
  // excluded: a count of 3 gives 0, 1 or 2.
  _animator->SetInt(kAttackIndex, engine::SharedRandom().Range(0, m_attackTypesCount));
  _animator->SetTrigger(kAttack);
}

}  // namespace vantor
