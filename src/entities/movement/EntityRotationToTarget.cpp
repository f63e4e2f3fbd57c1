/*
 * Once the agent has come to rest at its destination, turns it step by step towards the last
 * position its attacker component aimed at. Until then, or without an attacker, the rotation is
 * left alone.
 */
#include "entities/movement/EntityRotationToTarget.h"

#include "core/values/MathHelper.h"
#include "engine/base/App.h"
#include "engine/types/Describe.h"
#include "entities/targeting/IAttacker.h"

namespace vantor {

using engine::Quaternion;
using engine::Vector3;

void EntityRotationToTarget::Describe(engine::TypeBuilder& type) {
  type.Class<EntityRotationToTarget>().Base<EntityComponent>().Requires<NavMeshAgentWrapper>();
}

void EntityRotationToTarget::OnInitialize() {
  _agent = engine::Ref(&Get<NavMeshAgentWrapper>()->Agent());
  _attacker = Get<IAttacker>();
}

bool EntityRotationToTarget::HasArrived() const {
  return _agent->IsOnGround() && !_agent->IsPathPending() &&
         _agent->RemainingDistance() <= _agent->StoppingDistance() &&
         (!_agent->HasPath() || _agent->Velocity() == engine::kZero);
}

void EntityRotationToTarget::OnUpdate() {
  if (!_attacker || !HasArrived()) return;
  engine::Transform& transform = _agent->Transform();
  Vector3 way = _attacker->LastTargetPosition() - transform.Position();
  // Height is dropped so that the entity turns without tilting. A target straight above or below
  // leaves no direction, and the rotation stays.
  way.y = 0;
  way = way.Normalized();
  if (way == engine::kZero) return;
  // An angular speed of 120 degrees and a frame of 0.02 seconds allow 2.4 degrees.
  transform.SetRotation(
      RotateTowards(transform.Rotation(), Quaternion::Look(way), _agent->AngularSpeed() * engine::Time().delta));
}

}  // namespace vantor
