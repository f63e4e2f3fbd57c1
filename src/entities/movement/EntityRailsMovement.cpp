/*
 * Turns speed and acceleration into a distance on the track, and that distance into places for the
 * train and its wagons. An update refreshes the offsets, works out the speed, moves and limits the
 * position, and then places the train, the slack of the couplings and the wagons, in this order.
 * Position and speed live in the controller's parameters, while the wagons' offsets are cached
 * here and recalculated on the next use after InvalidateOffsets. What is still unplaced at the end
 * of a frame is placed by OnLateFrame without moving on.
 */
#include "entities/movement/EntityRailsMovement.h"

#include <algorithm>
#include <cmath>

#include "core/log/ZelLog.h"
#include "engine/base/App.h"
#include "engine/scene/SceneObject.h"
#include "engine/types/Describe.h"
#include "entities/movement/RailwayDependentFollower.h"

namespace vantor {

using engine::Ref;

namespace {

// A level is there once its track is.
const RailwaysCache* Level() {
  const Ref<RailwaysController>& railways = RailwaysController::Current();
  return railways && railways->Cache()->IsValid() ? railways->Cache().Get() : nullptr;
}

// Without a valid track the length is 0, and a position set then is cut down to -_maxLinearOffset.
float RailwaysLength() { return Level() != nullptr ? Level()->length : 0; }

}  // namespace

void EntityRailsMovement::Describe(engine::TypeBuilder& type) {
  type.Class<EntityRailsMovement>()
      .Base<EntityComponent>()
      .Field("_maxSpeedReversed", &EntityRailsMovement::_maxSpeedReversed)
      .Field("_couplingSlackRangeMin", &EntityRailsMovement::_couplingSlackRangeMin)
      .Field("_couplingSlackRangeMax", &EntityRailsMovement::_couplingSlackRangeMax);
}

void EntityRailsMovement::OnInitialize() {
  _mainPositionSearcher = RailwaySearcher(RailwaysController::Current());
  Model().Parameters().AddValidator(EntityParameters::MAX_SPEED, {this, &EntityRailsMovement::ValidateMaxSpeed});
  Controller().SetParameter(EntityParameters::IS_ON_RAILS, 1);
}

void EntityRailsMovement::OnReset(bool) {
  _followers.clear();
  InvalidateOffsets();
  Model().Parameters().RemoveValidator(EntityParameters::MAX_SPEED, {this, &EntityRailsMovement::ValidateMaxSpeed});
}

void EntityRailsMovement::ValidateMaxSpeed(EEntityParameterMode, const ParameterChangeInfo&, float, float& value) {
  // The value is a reference, so the limit changes what is being set: -4 becomes 0.
  value = std::max(value, 0.0f);
}

float EntityRailsMovement::LinearPosition() {
  // Reading can write: after a change of the wagons the stored position may no longer fit the
  // track and is limited before it is returned.
  if (_followersChanged) {
    TryRecalculateOffsets();
    LimitLinearPosition();
  }
  return Value(EntityParameters::CURRENT_POSITION);
}

void EntityRailsMovement::SetLinearPosition(float position) {
  // The limit works on the stored parameter, so the position is written first. With a rearmost
  // offset of -12, a position of 0 becomes 12.
  Controller().SetParameter(EntityParameters::CURRENT_POSITION, position);
  TryRecalculateOffsets();
  LimitLinearPosition();
}

// Compares what the place was limited to, or rounding could keep the front off the end.
bool EntityRailsMovement::IsRailwayFinished() {
  // Read before the comparison, because the call may recalculate _maxLinearOffset.
  const float position = LinearPosition();
  return position >= RailwaysLength() - _maxLinearOffset;
}

void EntityRailsMovement::SnapWorldPositionToRailway() {
  const auto nearest = RailwaySearcher(RailwaysController::Current()).SearchNearestPoint(Transform().Position());
  if (!nearest.reference.IsValid()) return;
  SetLinearPosition(nearest.reference.EvaluateLinearPosition());
  // A delta of 0 places the wagons without letting the couplings move.
  ApplyLinearPosition(0);
}

void EntityRailsMovement::RegisterFollower(const Ref<RailwayDependentFollower>& follower) {
  if (!follower) return ZelLog::Error("Follower is null");
  // A wagon that is registered twice would count its slack twice and be updated twice.
  if (std::ranges::find(_followers, follower) != _followers.end()) return;
  _followers.push_back(follower);
  InvalidateOffsets();
}

void EntityRailsMovement::UnregisterFollower(const Ref<RailwayDependentFollower>& follower) {
  if (!follower) return ZelLog::Error("Follower is null");
  std::erase(_followers, follower);
  InvalidateOffsets();
}

void EntityRailsMovement::OnUpdate() {
  const engine::FrameTime& time = engine::Time();
  // Leaves before anything is limited: with no track the length is 0 and the stored position would
  // be lost.
  if (Level() == nullptr || time.delta == 0) return;
  // The searcher made in OnInitialize is invalid if the track came later.
  if (!_mainPositionSearcher.IsValid()) _mainPositionSearcher = RailwaySearcher(RailwaysController::Current());
  TryRecalculateOffsets();
  UpdatePhysicalParameters(time.delta);
  LimitLinearPosition();
  ApplyLinearPosition(time.delta);
}

// Wagons that are coupled on while the simulation is paused are in their places at once.
void EntityRailsMovement::OnLateFrame() {
  if (!_isPlaced && Level() != nullptr && Controller().Enabled()) ApplyLinearPosition(0);
}

void EntityRailsMovement::TryRecalculateOffsets() {
  if (!std::exchange(_followersChanged, false)) return;
  // Wagons that are gone must be dropped before the sort, which reads an offset from each entry.
  std::erase_if(_followers, [](const Ref<RailwayDependentFollower>& follower) { return !follower; });
  // Largest offset first, so the front wagon leads; equal offsets keep the order of registration.
  // TakeUpSlack and ApplyLinearPosition rely on this order.
  std::ranges::stable_sort(_followers, std::greater(),
                           [](const auto& follower) { return follower->MinLinearOffset(); });
  _minLinearOffset = _maxLinearOffset = 0;
  for (size_t i = 0; i < _followers.size(); ++i) {
    RailwayDependentFollower& follower = *_followers[i];
    // The first wagon replaces the 0 instead of being compared with it: offsets from -12 to -5
    // give a front of -5, not 0. Without wagons both stay 0.
    _minLinearOffset = i == 0 ? follower.MinLinearOffset() : std::min(_minLinearOffset, follower.MinLinearOffset());
    _maxLinearOffset = i == 0 ? follower.MaxLinearOffset() : std::max(_maxLinearOffset, follower.MaxLinearOffset());
  }
}

// Where the train is longer than the track, its front stays on it.
void EntityRailsMovement::LimitLinearPosition() {
  // The rear is limited first and the front last, so the front wins. With offsets from -12 to 0 on
  // a track of 10, a position of 5 becomes 12 and then 10.
  const float position = std::max(Value(EntityParameters::CURRENT_POSITION), -_minLinearOffset);
  Controller().SetParameter(EntityParameters::CURRENT_POSITION,
                            std::min(position, RailwaysLength() - _maxLinearOffset));
}

float EntityRailsMovement::SmoothLimitSpeed(float speed, float maxSpeed, float acceleration, float delta) const {
  // From 10 with a limit of 5 and an acceleration of 2, a second leads to 8. An acceleration of 0
  // or less takes nothing off here.
  if (speed > maxSpeed) return std::max(speed - std::max(acceleration, 0.0f) * delta, maxSpeed);
  return std::max(speed, -_maxSpeedReversed);
}

void EntityRailsMovement::UpdatePhysicalParameters(float delta) {
  const float maxSpeed = Value(EntityParameters::MAX_SPEED);
  const float acceleration = Value(EntityParameters::ACCELERATION);
  const float damping = Value(EntityParameters::SPEED_DAMPING);
  float speed = Value(EntityParameters::CURRENT_SPEED);
  // A train that is already too fast skips this, or the minimum would cut it to its highest speed
  // at once; SmoothLimitSpeed does that gradually.
  if (acceleration > 0 && speed < maxSpeed) {
    speed = std::min(speed + acceleration * delta, maxSpeed);
  } else if (acceleration < 0 && speed > -_maxSpeedReversed) {
    speed = std::max(speed + acceleration * delta, -_maxSpeedReversed);
  }
  // Damping is the share of speed lost in a second, whatever the frame rate: 0.5 halves it, in one
  // step or in many. At 1 the power is 0 and the train stops at once; the limit of 1 keeps the
  // base from going negative.
  if (damping >= 0 && delta > 0) speed *= std::pow(1 - std::min(damping, 1.0f), delta);
  speed = SmoothLimitSpeed(speed, maxSpeed, acceleration, delta);
  // At the end of the track the train can still go backwards.
  if (IsRailwayFinished()) speed = std::min(speed, 0.0f);
  SetLinearPosition(LinearPosition() + speed * delta);
  Controller().SetParameter(EntityParameters::CURRENT_SPEED, speed);
}

void EntityRailsMovement::ApplyLinearPosition(float delta) {
  if (!_mainPositionSearcher.IsValid()) return;
  // Set before the wagons are updated, so that a coupling changed by one of them clears it again
  // and OnLateFrame places the train anew.
  _isPlaced = true;
  const float position = LinearPosition();
  const RailwayPointReference point = _mainPositionSearcher.SearchPoint(position);
  Transform().SetPosition(point.EvaluatePosition());
  _signedSlopeAngle = point.EvaluateSlopeAngle();
  TakeUpSlack(delta);
  // Whoever hears of a wagon's place may couple or uncouple others.
  float slack = 0;  // of all couplings up to this wagon
  for (size_t i = 0; i < _followers.size(); ++i) {
    // The copy and the index, checked against the present size, stay usable when DoUpdate changes
    // the list.
    const Ref<RailwayDependentFollower> follower = _followers[i];
    if (!follower) continue;
    // Slack adds up towards the rear: with 0.3 in each coupling the second wagon is 0.3 further
    // back and the third 0.6.
    slack += follower->LocalAdditionalLinearOffset();
    follower->DoUpdate(position - slack, delta);
  }
}

void EntityRailsMovement::TakeUpSlack(float delta) {
  const RailwayDependentFollower* before = nullptr;
  for (const Ref<RailwayDependentFollower>& follower : _followers) {
    if (!follower) continue;
    // The wagon before has its new speed already, so a pull can run through several taut couplings
    // in one pass.
    const float speed = before != nullptr ? before->RelativeLinearSpeed() : Value(EntityParameters::CURRENT_SPEED);
    const float offset =
        before != nullptr ? follower->LocalAdditionalLinearOffset() + delta * (speed - follower->RelativeLinearSpeed())
                          : 0;
    // Slack above 0 means falling behind. If the one before goes at 2 and this one at 1, a tenth
    // of a second adds 0.1. With both ranges at 0 the coupling is taut at any time and the train
    // is rigid.
    const float held = std::clamp(offset, -_couplingSlackRangeMin, _couplingSlackRangeMax);
    const bool isTaut = held <= -_couplingSlackRangeMin || held >= _couplingSlackRangeMax;
    if (before == nullptr || isTaut) follower->SetRelativeLinearSpeed(speed);
    follower->SetLocalAdditionalLinearOffset(held);
    before = follower.Get();
  }
}

}  // namespace vantor
