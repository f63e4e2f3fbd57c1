/*
 * Carries an entity over the links of the navigation mesh in a jump instead of letting the agent
 * cross them. Each frame moves a small state machine on: a link starts the preparation, the end of
 * its feedback starts the jump, and the landing leads back to waiting. The start and end positions
 * taken on the way drive both the curve and the turning. During the jump the transform is set
 * directly, so landing and reset have to bring the agent back to work. A pause of the simulation
 * halts all of it.
 */
#include "entities/movement/EntityNavMeshJumper.h"

#include <algorithm>
#include <cmath>

#include "core/values/MathHelper.h"
#include "engine/base/App.h"
#include "engine/collision/CollisionWorld.h"
#include "engine/motion/FeedbackPlayer.h"
#include "engine/scene/SceneObject.h"
#include "engine/types/Describe.h"
#include "entities/movement/NavMeshAgentWrapper.h"

namespace vantor {

using engine::Vector3;

void EntityNavMeshJumper::Describe(engine::TypeBuilder& type) {
  type.Class<EntityNavMeshJumper>()
      .Base<EntityComponent>()
      .Field("_jumpHeightFactor", &EntityNavMeshJumper::_jumpHeightFactor)
      .Field("_jumpSpeedFactor", &EntityNavMeshJumper::_jumpSpeedFactor)
      .Field("_minJumpHeight", &EntityNavMeshJumper::_minJumpHeight)
      .Field("_maxJumpHeight", &EntityNavMeshJumper::_maxJumpHeight)
      .Field("_gravityScale", &EntityNavMeshJumper::_gravityScale)
      .Field("_maxJumpDuration", &EntityNavMeshJumper::_maxJumpDuration)
      .Field("_rotationSmoothTime", &EntityNavMeshJumper::_rotationSmoothTime)
      .Field("_jumpPreparationFeedback", &EntityNavMeshJumper::_jumpPreparationFeedback)
      .Field("_startJumpFeedback", &EntityNavMeshJumper::_startJumpFeedback)
      .Field("_endJumpFeedback", &EntityNavMeshJumper::_endJumpFeedback);
}

void EntityNavMeshJumper::OnInitialize() {
  _agentWrapper = Controller().GetEntityComponent<NavMeshAgentWrapper>();
  _status = Status::Unknown;
  _rotationAngularVelocity = 0;
  // Otherwise the agent would cross the link by itself while the jump moves the same transform.
  if (_agentWrapper) _agentWrapper->Agent().SetCrossesLinks(false);
}

void EntityNavMeshJumper::OnReset(bool) {
  if (_agentWrapper) {
    engine::NavigationAgent& agent = _agentWrapper->Agent();
    // Frees an agent that is reset in the middle of a link, or it would begin its next life on it.
    if (agent.CurrentLink()) agent.CompleteLink();
    // It may rest because of the jump. In a pause it's the wrapper that switches it on again.
    if (_status == Status::Jump && !_simulationService->IsPaused()) agent.SetEnabled(true);
  }
  _status = Status::Unknown;
}

void EntityNavMeshJumper::OnFrame() {
  const auto& simulation = _simulationService.TryCache();  // gone before the scene when the game starts again
  if (!_agentWrapper || !simulation || simulation->IsPaused()) return;
  switch (_status) {
    case Status::Unknown:
      if (_agentWrapper->Agent().CurrentLink()) Prepare();
      break;
    case Status::JumpPreparation:
      // Somebody has thrown it off its way meanwhile.
      if (!_agentWrapper->Agent().CurrentLink()) {
        _status = Status::Unknown;
        break;
      }
      HandleRotation();
      // Without a preparation feedback the jump begins in the frame after the link was found.
      if (!_jumpPreparationFeedback || !_jumpPreparationFeedback->IsPlaying()) BeginJump();
      break;
    case Status::Jump:
      Jump();
      break;
  }
}

void EntityNavMeshJumper::Prepare() {
  _status = Status::JumpPreparation;
  // Needed already here, because the turning during the preparation uses both positions.
  _jumpStartPosition = _agentWrapper->Transform().Position();
  _jumpEndPosition = _agentWrapper->Agent().CurrentLink()->end;
  if (_jumpPreparationFeedback) _jumpPreparationFeedback->Play();
}

void EntityNavMeshJumper::BeginJump() {
  _status = Status::Jump;
  // Taken again, since the entity or its link may have changed during the preparation.
  _jumpStartPosition = _agentWrapper->Transform().Position();
  _jumpEndPosition = _agentWrapper->Agent().CurrentLink()->end;
  const Vector3 start = _jumpStartPosition, end = _jumpEndPosition;
  const float step = std::abs(start.y - end.y);
  _jumpHeight = std::clamp(_jumpHeightFactor * step, _minJumpHeight, _maxJumpHeight);
  const float gravity = std::abs(engine::CollisionWorld::Current().Gravity().y * _gravityScale);
  // The top lies above the higher end. From 0 to 2 with a height of 1 the rise is 3, from 2 to 0
  // it is 1.
  const float rise = std::max(start.y, end.y) + _jumpHeight - start.y;
  // Time up plus time down under constant gravity. From 2 down to 0 with a height of 1 and a
  // gravity of 10, that is about 0.45 + 0.77 = 1.22 seconds.
  const float vertical = std::sqrt(rise * 2 * gravity) / gravity + std::sqrt((step + _jumpHeight) * 2 / gravity);
  const float distance = Vector3{end.x - start.x, 0, end.z - start.z}.Length();
  // The floor of 0.1 keeps an agent without speed from dividing by zero.
  const float horizontal = distance / std::max(_agentWrapper->Agent().Speed() * _jumpSpeedFactor, 0.1f);
  // The slower of the two ways sets the duration, up to the limit.
  _jumpDuration = std::min(std::max(horizontal, vertical), _maxJumpDuration);
  _jumpTime = 0;
  if (_startJumpFeedback) _startJumpFeedback->Play();
}

void EntityNavMeshJumper::Jump() {
  // After a pause the agent stands on the ground again: it rests until the jump is over.
  engine::NavigationAgent& agent = _agentWrapper->Agent();
  if (!agent.CurrentLink() && agent.IsEnabled()) agent.SetEnabled(false);
  HandleRotation();
  // Asked before the division below, so a duration of 0 lands at once.
  if (_jumpTime >= _jumpDuration) return Land();
  _agentWrapper->Transform().SetPosition(
      Parabola(_jumpStartPosition, _jumpEndPosition, _jumpTime / _jumpDuration, _jumpHeight));
  // Added after placing, so the first frame of the jump shows its start.
  _jumpTime += engine::Time().delta;
}

void EntityNavMeshJumper::Land() {
  engine::NavigationAgent& agent = _agentWrapper->Agent();
  _status = Status::Unknown;
  _rotationAngularVelocity = 0;
  // The last step rarely falls on the exact end of the duration, so the place is set outright.
  _agentWrapper->Transform().SetPosition(_jumpEndPosition);
  if (agent.CurrentLink()) {
    agent.CompleteLink();
  } else {
    // The link was lost on the way and can't be completed; the agent is put down at the end and
    // switched on again.
    agent.Warp(_jumpEndPosition);
    agent.SetEnabled(true);
  }
  if (_endJumpFeedback) _endJumpFeedback->Play();
}

Vector3 EntityNavMeshJumper::Parabola(Vector3 start, Vector3 end, float t, float jumpHeight) {
  Vector3 place = engine::Lerp(start, end, t);
  // Replaces the straight height with the curve; x and z stay on the line between the ends.
  place.y = Parabola1D(engine::Clamp01(t), start.y, end.y, std::max(start.y, end.y) + jumpHeight);
  return place;
}

// Solves for the part of the way, top, at which a parabola through both heights reaches the peak.
// From 0 to 3 with a peak of 4, fall is -3 and square is 4, so top is 2/3 and a is -9, which gives
// 4 at 2/3 and 3 at the end.
float EntityNavMeshJumper::Parabola1D(float t, float y0, float y1, float peak) {
  const float height = peak - y0, fall = y0 - y1;
  const auto isNone = [](float value) { return FastApproximately(value, 0); };
  // Equal ends put the top in the middle and would divide by zero below.
  if (isNone(fall)) return isNone(height) ? y0 : y0 + height * (1 - 4 * (t - 0.5f) * (t - 0.5f));
  // This equals (peak - y0) * (peak - y1), so it is negative when the peak lies between the ends;
  // no such curve exists then, and the straight line serves.
  const float square = height * height + fall * height;
  const float straight = engine::Lerp(y0, y1, t);
  if (square < 0) return straight;
  const auto isBetween = [](float part) { return part > 0 && part < 1; };
  float top = (std::sqrt(square) - height) / fall;
  // Of the two solutions, the one inside the jump is wanted; the other top lies before its start
  // or after its end.
  if (!isBetween(top)) top = (-height - std::sqrt(square)) / fall;
  if (!isBetween(top)) return straight;
  // A top in the middle would make the divisor below zero.
  if (isNone(1 - 2 * top)) return y0 + height * (1 - (t - top) / top * ((t - top) / top));
  const float a = (y1 - y0) / (1 - 2 * top);
  return y0 + a * t * t - 2 * a * top * t;
}

void EntityNavMeshJumper::HandleRotation() {
  const Vector3 way = _jumpEndPosition - _jumpStartPosition;
  // The yaw is 0 along z and 90 along x. A jump straight up or down has no direction and turns to
  // 0.
  const float goal = way.x * way.x + way.z * way.z > 1e-15f ? std::atan2(way.x, way.z) * engine::kDegrees : 0;
  engine::Transform& transform = _agentWrapper->Transform();
  const float current = transform.Rotation().ToEuler().y;
  // Takes the short way round: from 170 to -170 the difference is 20, not -340.
  const float difference = std::remainder(goal - current, 360.0f);
  const float yaw = engine::SmoothDamp(current, current + difference, _rotationAngularVelocity, _rotationSmoothTime,
                                       engine::Time().delta);
  // Pitch and roll are set to 0, so the entity stays upright in the air.
  transform.SetRotation(engine::Quaternion::FromEuler({0, yaw, 0}));
}

}  // namespace vantor
