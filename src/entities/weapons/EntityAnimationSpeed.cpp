/*
 * Shows an entity's speed on its animator at each update, as a fraction of its maximum, and holds
 * a pause while the entity is stunned. The pause is a token: SetStunned takes it when a stun
 * begins and disposes of it when the stun ends or the component is destroyed.
 */
#include "entities/weapons/EntityAnimationSpeed.h"

#include <cmath>

#include "core/values/MathHelper.h"
#include "engine/base/Random.h"
#include "engine/motion/Animator.h"
#include "engine/navigation/NavigationAgent.h"
#include "engine/types/Describe.h"

namespace vantor {
namespace {

constexpr engine::AnimatorId kSpeed("Speed"), kRandomCycleOffset("RandomCycleOffset");

}  // namespace

void EntityAnimationSpeed::Describe(engine::TypeBuilder& type) {
  type.Class<EntityAnimationSpeed>()
      .Base<EntityComponent>()
      .Field("_simulationPausable", &EntityAnimationSpeed::_simulationPausable)
      .Field("_animator", &EntityAnimationSpeed::_animator)
      .Field("m_syncRotationAndSpeed", &EntityAnimationSpeed::m_syncRotationAndSpeed);
}

void EntityAnimationSpeed::OnWake() {
  // What the asset has set is kept; only an empty reference is searched for.
  if (!_simulationPausable) _simulationPausable = GetInChildren<ASimulationPausable>(true);
  if (!_animator) _animator = GetInChildren<engine::Animator>(true);
}

void EntityAnimationSpeed::OnInitialize() {
  _agent = GetInParents<engine::NavigationAgent>();
  ResetAnimator();
}

// So that those who come together don't step together.
void EntityAnimationSpeed::ResetAnimator() {
  if (!_animator) return;
  if (_animator->HasParameter(kSpeed)) _animator->SetFloat(kSpeed, 0);
  // Graphs may lack either parameter, so each is asked for before it is set.
  if (_animator->HasParameter(kRandomCycleOffset)) {
    _animator->SetFloat(kRandomCycleOffset, engine::SharedRandom().Value());
  }
}

void EntityAnimationSpeed::SetStunned(bool on) {
  // OnUpdate calls this every time, so the token check keeps a long stun to a single pause.
  if (on && !_stunToken && _simulationPausable) _stunToken = _simulationPausable->ManualPause();
  // The member is emptied before Dispose, so a call that comes back here finds nothing to dispose
  // of twice.
  if (!on && _stunToken) std::exchange(_stunToken, nullptr)->Dispose();
}

bool EntityAnimationSpeed::GoesBackwards() const {
  // With forward (0, 0, 1) a velocity of (0, 0, -2) gives -2, which is backwards; straight
  // sideways gives 0 and counts as forwards.
  return m_syncRotationAndSpeed && _agent && _agent->IsOnGround() && Dot(_agent->Velocity(), Transform().Forward()) < 0;
}

void EntityAnimationSpeed::OnUpdate() {
  if (!_animator || !_animator->HasParameter(kSpeed)) return;
  SetStunned(Controller().GetParameterValue(EntityParameters::STUNNED) > kEpsilon);
  const float speed = Controller().GetParameterValue(EntityParameters::CURRENT_SPEED),
              maxSpeed = Controller().GetParameterValue(EntityParameters::MAX_SPEED, EEntityParameterMode::Base);
  // 4 of 10 gives 0.4, 40 of 10 is clamped to 1, and a maximum of 0 gives 0 instead of a division
  // by it.
  const float fraction = FastApproximately(maxSpeed, 0) ? 0 : engine::Clamp01(std::abs(speed) / maxSpeed);
  _animator->SetFloat(kSpeed, GoesBackwards() ? -fraction : fraction);
}

}  // namespace vantor
