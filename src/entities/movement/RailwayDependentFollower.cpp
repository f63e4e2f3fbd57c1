/*
 * Places an object on the track at an offset from the train above it and derives its speed and
 * braking effects from how that place changes. The follower looks for the train among its parents,
 * on start and then in each late frame until it finds one, and registers with it. From then on the
 * train drives it through DoUpdate, which sets position and rotation, then the particle rate, and
 * last the parameters of the linked entity. Speed and acceleration come from values kept from the
 * previous update, so these must be forgotten or corrected when the place jumps.
 */
#include "entities/movement/RailwayDependentFollower.h"

#include <algorithm>
#include <utility>

#include "engine/collision/Body.h"
#include "engine/particles/ParticleSystem.h"
#include "engine/scene/SceneObject.h"
#include "engine/types/Describe.h"
#include "entities/movement/EntityRailsMovement.h"

namespace vantor {

using engine::Ref;
using engine::Vector3;

void RailwayDependentFollower::Describe(engine::TypeBuilder& type) {
  type.Class<RailwayDependentFollower>()
      .Base<Component>()
      .Field("_targetPoint", &RailwayDependentFollower::_targetPoint)
      .Field("_beginAnchor", &RailwayDependentFollower::_beginAnchor)
      .Field("_endAnchor", &RailwayDependentFollower::_endAnchor)
      .Field("_linearOffset", &RailwayDependentFollower::_linearOffset)
      .Field("_verticalOffset", &RailwayDependentFollower::_verticalOffset)
      .Field("_brakingVFX", &RailwayDependentFollower::_brakingVFX)
      .Field("_maxBrakingVFXRate", &RailwayDependentFollower::_maxBrakingVFXRate)
      .Field("_minBrakingDeceleration", &RailwayDependentFollower::_minBrakingDeceleration)
      .Field("_maxBrakingDeceleration", &RailwayDependentFollower::_maxBrakingDeceleration);
}

// A train that comes back from its pool knows no wagons, and begins elsewhere. Who was switched off on his way to it
// has nobody any more to bring him there.
void RailwayDependentFollower::OnEnable() {
  _lag = _relativeLinearSpeed = _localAdditionalLinearOffset = 0;
  // Without earlier values the first update yields a speed and an acceleration of 0, instead of a
  // leap from the old place.
  _previousLinearPosition = _previousLinearSpeed = std::nullopt;
  if (_entityRailsMovement) _entityRailsMovement->RegisterFollower(this);
}

void RailwayDependentFollower::OnStart() {
  // DoUpdate sets the place, so the physics must not move the body as well.
  if (const Ref<engine::Body> body = Owner().Get<engine::Body>()) body->SetKinematic(true);
  TryAttach();
}

void RailwayDependentFollower::OnLateFrame() {
  if (!_entityRailsMovement) TryAttach();
}

void RailwayDependentFollower::OnDestroy() {
  if (_entityRailsMovement) _entityRailsMovement->UnregisterFollower(this);
}

void RailwayDependentFollower::TryAttach() {
  _entityRailsMovement = GetInParents<EntityRailsMovement>();
  if (_entityRailsMovement) _entityRailsMovement->RegisterFollower(this);
}

void RailwayDependentFollower::SetLinearOffset(float offset) {
  _linearOffset = offset;
  if (_entityRailsMovement) _entityRailsMovement->InvalidateOffsets();
}

// Leaves out the lag, which DoUpdate does subtract. Without a train, the offset alone is the
// answer.
float RailwayDependentFollower::LinearPosition() const {
  return _entityRailsMovement ? _entityRailsMovement->LinearPosition() + _linearOffset : _linearOffset;
}

// Distance over ground, without height or sign: an anchor at local (3, 5, 4) gives 5, and a
// missing one gives 0.
float RailwayDependentFollower::OffsetOf(const Ref<engine::Transform>& anchor) const {
  if (!anchor) return 0;
  const Vector3 local = Transform().InverseTransformPoint(anchor->Position());
  return Vector3{local.x, 0, local.z}.Length();
}

void RailwayDependentFollower::DoUpdate(float linearPosition, float delta) {
  if (!_centerSearcher.IsValid()) {
    _beginSearcher = _endSearcher = _centerSearcher = RailwaySearcher(RailwaysController::Current());
  }
  // A train at 100 with an offset of -12 and a lag of 3 puts it at 85.
  const float position = linearPosition + _linearOffset - _lag;
  // Distances on a track that was joined anew are others; it rolls on as before.
  const int track = RailwaysController::Current()->Cache()->version;
  // Moves the previous place so that the old speed comes out again: at 500 with speed 20 and a
  // delta of 0.1 it becomes 498, and (500 - 498) / 0.1 is 20.
  if (std::exchange(_track, track) != track && _previousLinearPosition) {
    _previousLinearPosition = position - _previousLinearSpeed.value_or(0) * delta;
  }
  // Stores the new value and returns its change per second. This is 0 when there is no earlier
  // value, and also when no time has passed, which avoids a division by zero.
  const auto change = [delta](std::optional<float>& previous, float value) {
    const float before = std::exchange(previous, value).value_or(value);
    return delta > 0 ? (value - before) / delta : 0;
  };
  const float speed = change(_previousLinearPosition, position);
  const float acceleration = change(_previousLinearSpeed, speed);

  const RailwayPointReference center = _centerSearcher.SearchPoint(position);
  const Vector3 up = center.EvaluateUp();
  const Vector3 way = _beginSearcher.SearchPoint(position - OffsetOf(_beginAnchor)).EvaluatePosition() -
                      _endSearcher.SearchPoint(position - OffsetOf(_endAnchor)).EvaluatePosition();
  engine::Transform& transform = Transform();
  transform.SetPosition(center.EvaluatePosition() + up * _verticalOffset);
  // Without a distance between the two track points, as when both anchors are missing, it keeps
  // looking where it looked.
  transform.SetRotation(engine::Quaternion::Look(way != engine::kZero ? way : transform.Forward(), up));

  const float emission = AccelerationToBrakingEmissionFraction(acceleration) * _maxBrakingVFXRate;
  for (const Ref<engine::ParticleSystem>& system : _brakingVFX) {
    if (!system) break;
    system->rateMultiplier = emission;
  }
  if (!_targetPoint) return;
  EntityController& entity = _targetPoint->Controller();
  entity.SetParameter(EntityParameters::CURRENT_POSITION, position);
  entity.SetParameter(EntityParameters::CURRENT_SPEED, speed);
  entity.SetParameter(EntityParameters::IS_ON_RAILS, 1);
}

// Only slowing down gives sparks a share from 0 to 1. With limits of 2 and 10, an acceleration of
// -6 gives (6 - 2) / 8 = 0.5, -1 gives 0 and -12 gives 1. Equal limits give 0 before the division.
float RailwayDependentFollower::AccelerationToBrakingEmissionFraction(float acceleration) const {
  const float range = _maxBrakingDeceleration - _minBrakingDeceleration;
  if (acceleration >= 0 || range == 0) return 0;
  return engine::Clamp01((-acceleration - _minBrakingDeceleration) / range);
}

}  // namespace vantor
