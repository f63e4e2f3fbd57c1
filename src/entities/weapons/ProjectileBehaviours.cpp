/*
 * Steers shots by setting the state of the projectile that is passed in; the behaviours keep only
 * their settings, since many shots share one. The plain behaviour sets the velocity along the
 * forward direction. The homing one turns the projectile first and then calls the plain one, while
 * the beam casts a ray and hands the projectile its delayed end.
 */
#include "entities/weapons/ProjectileBehaviours.h"

#include "core/values/MathHelper.h"
#include "engine/base/App.h"
#include "engine/collision/Body.h"
#include "engine/collision/CollisionWorld.h"
#include "engine/types/Describe.h"
#include "entities/weapons/EntityProjectile.h"

namespace vantor {

using engine::Vector3;

void ProjectileBehaviourSO::Describe(engine::TypeBuilder& type) {
  type.Class<ProjectileBehaviourSO>().Base<engine::DataAsset>();
}

// Replaces the whole velocity, so whatever a collision or another force did to it is gone after
// the call.
void ProjectileBehaviourSO::UpdateBehaviour(EntityProjectile& projectile) {
  projectile.Rigidbody().SetVelocity(projectile.Transform().Forward() * projectile.Speed());
}

// --- to a target ---

void HomingProjectileBehaviour::Describe(engine::TypeBuilder& type) {
  type.Class<HomingProjectileBehaviour>().Base<ProjectileBehaviourSO>().Field(
      "_rotationSpeed", &HomingProjectileBehaviour::_rotationSpeed);
}

void HomingProjectileBehaviour::UpdateBehaviour(EntityProjectile& projectile) {
  engine::Transform& transform = projectile.Transform();
  const Vector3 position = transform.Position(), forward = transform.Forward();
  const EntityController* target = projectile.TargetObject();
  if (target != nullptr && target->Enabled()) {
    projectile.SetTargetPosition(target->TargetPosition());
  } else {
    // A target that is there but not enabled leaves its last known place, brought down to height
    // 0.
    if (target != nullptr) projectile.SetTargetPosition(WithY(projectile.TargetPosition(), 0));
    // Once it has missed an empty place it flies on, or it would circle there for ever.
    const Vector3 way = projectile.TargetPosition() - position;
    // The diameter of the tightest circle the shot can fly: twice the speed over the turning rate
    // in radians. Speed 25 at 10 degrees a second gives about 286. The lower bound avoids a
    // division by zero when the shot cannot turn.
    const float turn = 2 * projectile.Speed() / std::max(_rotationSpeed * engine::kRadians, kEpsilon);
    if (Dot(way, forward) <= 0 && way.Length() < turn) projectile.SetTargetPosition(position + forward * 1000);
  }
  // Worked out again, as the target position may just have changed.
  const Vector3 way = (projectile.TargetPosition() - position).Normalized();
  transform.SetRotation(
      RotateTowards(transform.Rotation(), engine::Quaternion::Look(way), _rotationSpeed * engine::Time().delta));
  // Comes after the turn, so that the velocity follows the new forward direction.
  ProjectileBehaviourSO::UpdateBehaviour(projectile);
}

// --- beams ---

void RaycastProjectileBehaviour::Describe(engine::TypeBuilder& type) {
  type.Class<RaycastProjectileBehaviour>()
      .Base<ProjectileBehaviourSO>()
      .Field("_maxDistance", &RaycastProjectileBehaviour::_maxDistance)
      .Field("_layerMask", &RaycastProjectileBehaviour::_layerMask)
      .Field("_animationCurve", &RaycastProjectileBehaviour::_animationCurve)
      .Field("_scaleBasedOnDistance", &RaycastProjectileBehaviour::_scaleBasedOnDistance);
}

void RaycastProjectileBehaviour::UpdateBehaviour(EntityProjectile& projectile) {
  engine::Transform& transform = projectile.Transform();
  const auto hit =
      engine::CollisionWorld::Current().Raycast({transform.Position(), transform.Forward()}, _maxDistance, _layerMask);
  const float length = hit ? hit->distance : _maxDistance;
  if (_scaleBasedOnDistance) transform.SetLocalScale(WithZ(transform.LocalScale(), length));
  // The curve is read at the part of the distance that was covered: a hit at 25 of 100 reads it at
  // 0.25, a miss at 1.
  const float delay = _animationCurve.Evaluate(hit ? length / _maxDistance : 1);
  hit ? projectile.DelayImpact(hit->Object(), hit->point, delay) : projectile.DelayedReset(delay);
}

}  // namespace vantor
