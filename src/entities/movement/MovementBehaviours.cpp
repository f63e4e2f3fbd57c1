/*
 * Steers agents towards a target in several ways that share one frame. Move calls the virtual
 * Steer, which sets the agent's destination and returns the place where the entity ought to be.
 * That place then decides whether the entity has fallen so far back that it teleports, unless it
 * is despawned first. The variants keep a distance, keep an offset, or run to a predicted meeting
 * point, on the track if the target is on rails.
 */
#include "entities/movement/MovementBehaviours.h"

#include <algorithm>

#include "engine/base/App.h"
#include "engine/base/Random.h"
#include "engine/navigation/Navigation.h"
#include "engine/types/Describe.h"
#include "entities/model/EntityEvents.h"
#include "entities/model/EntityView.h"
#include "entities/movement/EntityMovement.h"

namespace vantor {

using engine::NavigationAgent;
using engine::Vector3;

void MovementBehaviourSO::Describe(engine::TypeBuilder& type) {
  type.Class<MovementBehaviourSO>()
      .Base<DataAsset>()
      .Field("teleportIfTooFar", &MovementBehaviourSO::teleportIfTooFar)
      .Field("teleportDistance", &MovementBehaviourSO::teleportDistance)
      .Field("teleportVFX", &MovementBehaviourSO::teleportVFX)
      .Field("minTeleportRadius", &MovementBehaviourSO::minTeleportRadius)
      .Field("maxTeleportRadius", &MovementBehaviourSO::maxTeleportRadius)
      .Field("_despawnIfTooFar", &MovementBehaviourSO::_despawnIfTooFar)
      .Field("_despawnDistanceZ", &MovementBehaviourSO::_despawnDistanceZ);
}

void MovementBehaviourSO::Move(NavigationAgent& agent, EntityController& entity, EntityController& target,
                               const EntityMovement& movement) {
  // Serves an agent that is off the ground and cannot steer; it may still be despawned or
  // teleported.
  Vector3 destination = target.TargetPosition();
  if (agent.IsOnGround()) {
    agent.SetStopped(false);
    destination = Steer(agent, entity, target, movement);
  }
  // An entity that has just been told to reset must not be warped and switched on again.
  if (!UpdateDespawn(entity, target)) UpdateTeleport(destination, agent, entity);
}

Vector3 MovementBehaviourSO::Steer(NavigationAgent& agent, EntityController&, EntityController& target,
                                   const EntityMovement&) {
  agent.SetDestination(target.TargetPosition());
  return target.TargetPosition();
}

bool MovementBehaviourSO::UpdateDespawn(EntityController& entity, const EntityController& target) const {
  // Measured along z alone, so an entity ahead of its target gives a negative value. With the
  // target at 120, the entity at 60 and a limit of 50, 60 is too far behind.
  const float behind = target.Transforms().root->Position().z - entity.Transforms().root->Position().z;
  if (!_despawnIfTooFar || behind <= _despawnDistanceZ) return false;
  entity.EventDispatcher()->Raise<DoResetEntityEvent>();
  return true;
}

void MovementBehaviourSO::UpdateTeleport(Vector3 destination, NavigationAgent& agent, EntityController& entity) const {
  if (!teleportIfTooFar || Distance(destination, entity.TargetPosition()) <= teleportDistance) return;
  // Taken before the warp, since the effect marks the place that was left.
  const Vector3 before = agent.Transform().Position();
  engine::SceneObject& object = entity.View()->Owner();
  object.SetActive(false);
  agent.Warp(GetRandomTeleportPosition(destination));
  object.SetActive(true);
  if (!teleportVFX.IsEmpty()) teleportVFX.Spawn(before, {});
}

Vector3 MovementBehaviourSO::GetRandomTeleportPosition(Vector3 base) const {
  if (maxTeleportRadius <= 0) return base;
  engine::Random& random = engine::SharedRandom();
  const float angle = random.Range(0.f, 360.f) * engine::kRadians;
  // A minimum above the maximum is cut down to it, so the range is never reversed: 8 and 5 give a
  // radius of 5.
  const float radius = random.Range(std::min(minTeleportRadius, maxTeleportRadius), maxTeleportRadius);
  const Vector3 point = base + Vector3(std::cos(angle), 0, std::sin(angle)) * radius;
  // The random point may miss the walkable ground. If none is found within the maximum radius, the
  // point itself is used.
  return engine::NearestGround(point, maxTeleportRadius).value_or(point);
}

// --- beside the target ---

void KeepDistanceMovementBehaviourSO::Describe(engine::TypeBuilder& type) {
  type.Class<KeepDistanceMovementBehaviourSO>().Base<MovementBehaviourSO>().Field(
      "catchUpSpeed", &KeepDistanceMovementBehaviourSO::catchUpSpeed);
}

Vector3 KeepDistanceMovementBehaviourSO::Steer(NavigationAgent& agent, EntityController& entity,
                                               EntityController& target, const EntityMovement& movement) {
  constexpr float kAhead = 10;  // so that it never arrives
  const Vector3 place = target.TargetPosition() - movement.RelativePosition();
  // The agent is sent to a point ahead of its place, while the place itself is returned, so the
  // distance for teleporting is not lengthened by those 10.
  agent.SetDestination(place + target.Transforms().target->Forward() * kAhead);
  const float change = catchUpSpeed * engine::Time().delta;
  // Speed is trimmed bit by bit, down when ahead of the place along z and up otherwise. A
  // catchUpSpeed of 4 and a frame of 0.02 seconds change it by 0.08.
  agent.SetSpeed(agent.Speed() + (entity.TargetPosition().z > place.z ? -change : change));
  return place;
}

void KeepOffsetMovementBehaviourSO::Describe(engine::TypeBuilder& type) {
  type.Class<KeepOffsetMovementBehaviourSO>().Base<MovementBehaviourSO>().Field(
      "_offset", &KeepOffsetMovementBehaviourSO::_offset);
}

Vector3 KeepOffsetMovementBehaviourSO::Steer(NavigationAgent& agent, EntityController&, EntityController& target,
                                             const EntityMovement&) {
  // The offset's y is used along z and subtracted: (0, 5) means 5 behind the target on that axis.
  const Vector3 place = target.TargetPosition() - Vector3(_offset.x, 0, _offset.y);
  agent.SetDestination(place);
  return place;
}

// --- to where they meet ---

void PredictiveMovementBehaviourSO::Describe(engine::TypeBuilder& type) {
  type.Class<PredictiveMovementBehaviourSO>().Base<MovementBehaviourSO>().Field(
      "_iterationCount", &PredictiveMovementBehaviourSO::_iterationCount);
}

Vector3 PredictiveMovementBehaviourSO::Steer(NavigationAgent& agent, EntityController& entity, EntityController& target,
                                             const EntityMovement&) {
  const Vector3 place = PredictPosition(agent, entity, target);
  agent.SetDestination(place);
  return place;
}

Vector3 PredictiveMovementBehaviourSO::PredictPosition(const NavigationAgent& agent, EntityController& entity,
                                                       EntityController& target) {
  constexpr float kEpsilon = 1e-4f;
  const Vector3 from = agent.Transform().Position();
  // The greatest of the three, so a lowered MAX_SPEED or a momentary standstill does not push the
  // meeting point far away.
  const float ownSpeed = std::max({entity.GetParameterValue(EntityParameters::MAX_SPEED),
                                   entity.GetParameterValue(EntityParameters::MAX_SPEED, EEntityParameterMode::Base),
                                   agent.Velocity().Length()});
  const float speed = target.GetParameterValue(EntityParameters::CURRENT_SPEED);
  const Vector3 velocity = target.Transforms().target->Forward() * speed;
  const Vector3 way = from - target.TargetPosition();

  // A target that comes nearer is met sooner, and before it has passed.
  const float approach = std::max(Dot(velocity, way.Normalized()), 0.f);
  const bool approaches = approach > kEpsilon;
  const float closingSpeed = approaches ? ownSpeed + approach : ownSpeed;
  // The time until the target draws level with the agent. An approach above kEpsilon implies a
  // speed other than zero, so the division holds; a target that does not approach sets no limit.
  const float latest = approaches ? std::max(Dot(way, velocity.Normalized()), 0.f) / std::abs(speed) : INFINITY;
  const auto timeFor = [&](float distance) { return closingSpeed > kEpsilon ? distance / closingSpeed : 0; };

  Vector3 place = target.TargetPosition();
  float seconds = timeFor(way.Length());
  // Each round places the target after the estimated time, then estimates the time to that place.
  // For a target 20 away fleeing at 5 from an agent with speed 10, the times are 2, 3 and 3.5,
  // closing in on 4. Without rounds, the target's present position is returned.
  for (int i = 0; i < _iterationCount; ++i) {
    place = Evaluate(target, speed, seconds);
    seconds = std::min(timeFor(Distance(from, place)), latest);
  }
  return place;
}

Vector3 PredictiveMovementBehaviourSO::Evaluate(EntityController& target, float speed, float seconds) {
  const float way = speed * seconds;
  const engine::Ref<RailwaysController>& railway = RailwaysController::Current();
  // Without a valid track, or off the rails, the target is taken to go straight on.
  if (!railway || !railway->Cache()->IsValid() || target.GetParameterValue(EntityParameters::IS_ON_RAILS) <= 0) {
    return target.TargetPosition() + target.Transforms().target->Forward() * way;
  }
  // The searcher is kept between calls and replaced when another railway becomes current.
  if (_railway != railway) {
    _railway = railway;
    _searcher = RailwaySearcher(railway);
  }
  // Adds the way to the distance along the track, so the prediction follows its curves; a negative
  // speed leads backwards.
  return _searcher.SearchPoint(target.GetParameterValue(EntityParameters::CURRENT_POSITION) + way).EvaluatePosition();
}

}  // namespace vantor
