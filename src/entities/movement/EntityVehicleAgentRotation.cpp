/*
 * Replaces the agent's velocity in each update with one that follows a heading of limited turning
 * rate. The heading, kept in _previousDirection between frames, turns towards the desired
 * direction, and the velocity then approaches that heading within the agent's acceleration.
 */
#include "entities/movement/EntityVehicleAgentRotation.h"

#include <algorithm>

#include "engine/base/App.h"
#include "engine/types/Describe.h"

namespace vantor {

using engine::Vector3;

void EntityVehicleAgentRotation::Describe(engine::TypeBuilder& type) {
  type.Class<EntityVehicleAgentRotation>().Base<EntityComponent>().Requires<NavMeshAgentWrapper>();
}

void EntityVehicleAgentRotation::OnInitialize() {
  _agent = engine::Ref(&Get<NavMeshAgentWrapper>()->Agent());
  _previousDirection = Transform().Forward();
}

void EntityVehicleAgentRotation::OnUpdate() {
  if (!_agent->IsOnGround()) return;
  const Vector3 desired = _agent->DesiredVelocity(), way = desired.Normalized();
  const float delta = engine::Time().delta;
  // About the world's up axis.
  const float turn = std::atan2(Dot(engine::kUp, Cross(_previousDirection, way)), Dot(_previousDirection, way));
  // At 5 of a top speed of 10, with 120 degrees per second and a frame of 0.02 seconds, the
  // heading may turn by 0.5 * 120 * 0.02 = 1.2 degrees. A standing agent cannot turn at all and
  // first pulls away along its old heading.
  const float drive = _agent->Speed() > 0 ? engine::Clamp01(_agent->Velocity().Length() / _agent->Speed()) : 0;
  const float most = drive * _agent->AngularSpeed() * delta;
  _previousDirection =
      engine::Quaternion::FromAxis(engine::kUp, std::clamp(turn * engine::kDegrees, -most, most)) * _previousDirection;
  const Vector3 velocity = _agent->Velocity(), change = _previousDirection * desired.Length() - velocity;
  const float step = _agent->Acceleration() * delta;
  // The last step lands exactly on the wanted velocity instead of swinging past it.
  _agent->SetVelocity(velocity + (change.Length() <= step ? change : change.Normalized() * step));
}

}  // namespace vantor
