/*
 * Runs a shot from OnInitialize to its reset. Each update checks the distance and lets the
 * behaviour asset steer; a collision, an automatic impact or a delayed one leads to Impact, which
 * marks the shot and starts ImpactDeferred. That runs the impact behaviours, waits and asks for
 * the reset. Triggers run their own behaviours through the same Hit, but don't end the flight.
 */
#include "entities/weapons/EntityProjectile.h"

#include "core/values/MathHelper.h"
#include "engine/collision/Body.h"
#include "engine/types/Describe.h"
#include "entities/model/EntityEvents.h"
#include "entities/model/EntityView.h"
#include "entities/model/SpawnOfEntity.h"
#include "entities/model/TargetingEvent.h"
#include "entities/simulation/SimulationWaits.h"
#include "entities/weapons/ProjectileBehaviours.h"

namespace vantor {

using engine::Vector3;

void EntityProjectile::Describe(engine::TypeBuilder& type) {
  type.Class<EntityProjectile>()
      .Base<EntityComponent>()
      .Requires<engine::Body>()
      .Field("projectileBehaviourSo", &EntityProjectile::projectileBehaviourSo)
      .Field("_impactBehaviours", &EntityProjectile::_impactBehaviours)
      .Field("_triggerBehaviours", &EntityProjectile::_triggerBehaviours)
      .Field("_autoImpact", &EntityProjectile::_autoImpact)
      .Field("_elementaryType", &EntityProjectile::_elementaryType)
      .Field("_rigidbody", &EntityProjectile::_rigidbody)
      .Field("_speed", &EntityProjectile::_speed)
      .Field("_maxDistance", &EntityProjectile::_maxDistance)
      .Field("_defaultPushingForce", &EntityProjectile::_defaultPushingForce)
      .Field("_deathDelay", &EntityProjectile::_deathDelay)
      .Field("_impactVFX", &EntityProjectile::_impactVFX)
      .Field("_alignVFXWithProjectile", &EntityProjectile::_alignVFXWithProjectile);
}

void EntityProjectile::OnWake() {
  if (!_rigidbody) _rigidbody = Get<engine::Body>();
}

void EntityProjectile::OnInitialize() {
  Controller().AddListener(this, &EntityProjectile::OnSetTarget);
  // The maximum distance is measured from here.
  _initialPosition = Transform().Position();
  _updates = 0;
  // Set back for each life, or a shot used again would neither fly nor collide.
  _impacted = false;
  // At 0 the parameter keeps whatever the entity has.
  if (!FastApproximately(_defaultPushingForce, 0)) {
    Controller().InitializeParameter(EntityParameters::PUSHING_FORCE, _defaultPushingForce);
  }
}

void EntityProjectile::OnReset(bool) {
  Controller().RemoveListener(this, &EntityProjectile::OnSetTarget);
  // Without this the body would take its old velocity into the next life.
  Stop();
  _targetObject = nullptr;
}

void EntityProjectile::Stop() {
  _rigidbody->SetVelocity({});
  _rigidbody->SetAngularVelocity({});
}

void EntityProjectile::OnSetTarget(const DoSetTargetEntityEvent& event) {
  // The position is kept beside the target, so there is still a place to fly to when the target's
  // life is over.
  _targetObject = event.Target;
  _targetPosition = event.LastTargetPosition;
}

void EntityProjectile::ResetProjectile() { EventDispatcher()->Raise<DoResetEntityEvent>(); }

void EntityProjectile::OnUpdate() {
  // Counted before the return below: an impact may precede the first update, and ImpactDeferred
  // waits for this count.
  ++_updates;
  if (_impacted) return;
  const Vector3 position = Transform().Position();
  // Squares save the root: with a maximum of 10, an offset of (6, 0, 8) gives 100 >= 100 and ends
  // the flight. It is the straight distance from the start, not the length of the path.
  if (_maxDistance > 0 && SqrDistance(position, _initialPosition) >= _maxDistance * _maxDistance) {
    return ResetProjectile();
  }
  // The count is 1 by now, so this impact need not wait for another frame.
  if (_autoImpact) Impact(Owner(), position);
  if (projectileBehaviourSo && Controller().Enabled()) projectileBehaviourSo->UpdateBehaviour(*this);
}

// --- impacts ---

void EntityProjectile::OnCollisionEnter(engine::Collider& other) {
  // Only the first collision counts, even if several come in one step.
  if (!_impacted) Impact(other.Owner(), Transform().Position());
}

void EntityProjectile::OnTriggerEnter(engine::Collider& other) {
  // _impacted stays as it is, so the shot flies on and can hit the next thing too.
  if (!_triggerBehaviours.IsEmpty()) Hit(engine::Ref(&other.Owner()), _triggerBehaviours);
}

void EntityProjectile::Impact(engine::SceneObject& target, Vector3 impactPosition) {
  // Marked before the routine starts, so no second impact begins while it waits.
  _impacted = true;
  StartRoutine(&EntityProjectile::ImpactDeferred, Target(&target), impactPosition).Forget();
}

void EntityProjectile::DelayImpact(engine::SceneObject& target, Vector3 impactPosition, float delay) {
  StartRoutine(&EntityProjectile::DelayedImpactCoroutine, Target(&target), impactPosition, delay).Forget();
}

void EntityProjectile::DelayedReset(float delay) {
  StartRoutine(&EntityProjectile::DelayedResetCoroutine, delay).Forget();
}

// Never before the first update, when it knows its target and its weapon.
engine::Task<> EntityProjectile::ImpactDeferred(Target target, Vector3 impactPosition) {
  while (_updates < 1) co_await engine::NextFrame();
  // Without impact behaviours there is no effect to see either, just the delay and the reset.
  if (!_impactBehaviours.IsEmpty()) {
    const engine::Quaternion rotation = _alignVFXWithProjectile ? Transform().Rotation() : engine::Quaternion();
    Hit(target, _impactBehaviours);
    SpawnOfEntity(Controller(), _impactVFX, impactPosition, rotation);
  }
  // The object stays for this long after its impact; OnUpdate returns early meanwhile.
  co_await SimulationSeconds(_deathDelay);
  ResetProjectile();
}

engine::Task<> EntityProjectile::DelayedImpactCoroutine(Target target, Vector3 impactPosition, float delay) {
  // The shot rests where it is during the delay.
  Stop();
  co_await SimulationSeconds(delay);
  // The target may be gone after the delay; then only the reset is left.
  if (target) Impact(*target, impactPosition);
  ResetProjectile();
}

engine::Task<> EntityProjectile::DelayedResetCoroutine(float delay) {
  co_await SimulationSeconds(delay);
  ResetProjectile();
}

void EntityProjectile::Hit(const Target& target, ImpactBehaviours& behaviours) {
  // The collider may sit on a part of an entity, so the view is looked for among its parents.
  // Scenery has none.
  const auto view = target ? target->GetInParents<EntityView>() : engine::Ref<EntityView>();
  // Held by a Ptr, since the impact may end the entity's life and the event below still needs it.
  // A disabled entity counts as none.
  const engine::Ptr<EntityController> entity(view && view->Controller().Enabled() ? &view->Controller() : nullptr);
  // Runs without an entity too, so behaviours have to expect a null targetEntity.
  behaviours.OnImpact({.hitPoint = Position(),
                       .direction = Model().Transforms().root->Forward(),
                       .sourceEntity = &Controller(),
                       .targetEntity = entity.Get(),
                       .damage = Controller().GetParameterValue(EntityParameters::DAMAGE),
                       .elementaryType = _elementaryType,
                       .attackType = EAttackType::Projectile});
  if (entity) EventDispatcher()->Raise(TargetingEvent{ETargetingEventType::Local_Impact, *entity});
}

}  // namespace vantor
