/*
 * Moves an entity towards a target through its navigation agent. Each update first brings speed
 * and velocity in line with the entity's parameters, then keeps or chooses a target and hands it
 * to the movement behaviour, or stops the agent when there is none. The chosen target's AMOUNT
 * goes up by one and comes down again when the target changes or this entity is reset. OnWake has
 * to run before the others, since they rely on the agent and the initial speeds it stores.
 */
#include "entities/movement/EntityMovement.h"

#include <algorithm>

#include "engine/base/App.h"
#include "engine/base/Random.h"
#include "engine/types/Describe.h"
#include "entities/movement/MovementBehaviours.h"

namespace vantor {

using engine::NavigationAgent;
using engine::Vector3;

void EntityMovement::Describe(engine::TypeBuilder& type) {
  type.Class<EntityMovement>()
      .Base<EntityComponent>()
      .Requires<NavMeshAgentWrapper>()
      .Field("targetBehaviour", &EntityMovement::targetBehaviour)
      .Field("_movementBehaviour", &EntityMovement::_movementBehaviour)
      .Option("Required")
      .Field("_navMeshAgent", &EntityMovement::_navMeshAgent)
      .Field("_speedLimitFractionOfMaxSpeed", &EntityMovement::_speedLimitFractionOfMaxSpeed)
      .Field("_maxSpeedReversed", &EntityMovement::_maxSpeedReversed)
      .Field("_updateTargetOnlyIfIsInvalid", &EntityMovement::_updateTargetOnlyIfIsInvalid)
      .Field("_validTargetTimeout", &EntityMovement::_validTargetTimeout)
      .Field("_firstTargetTimeoutIsRandom", &EntityMovement::_firstTargetTimeoutIsRandom)
      .Field("_currentTargetValidation", &EntityMovement::_currentTargetValidation);
}

void EntityMovement::OnWake() {
  if (!_navMeshAgent) _navMeshAgent = Get<NavMeshAgentWrapper>();
  const auto agent = _navMeshAgent->Get<NavigationAgent>();
  // Read once, before UpdateSpeed overwrites the agent's values with the parameters; each later
  // life starts from these.
  _initialMaxSpeed = agent->Speed();
  _initialMaxAcceleration = agent->Acceleration();
}

void EntityMovement::OnInitialize() {
  _isFirstTarget = true;
  Controller().SetParameter(EntityParameters::MAX_SPEED, _initialMaxSpeed);
  Controller().SetParameter(EntityParameters::ACCELERATION, _initialMaxAcceleration);
}

void EntityMovement::OnReset(bool) {
  // Has to come before the target is cleared, or the target would go on counting this entity.
  AddAmountToTarget(-1);
  _target = nullptr;
  _relativePosition = {};
  NavigationAgent& agent = _navMeshAgent->Agent();
  agent.SetSpeed(_initialMaxSpeed);
  agent.SetAcceleration(_initialMaxAcceleration);
}

// --- speed ---

void EntityMovement::UpdateSpeed(float delta) {
  NavigationAgent& agent = _navMeshAgent->Agent();
  const auto get = [this](const EntityParameter& parameter) { return Controller().GetParameterValue(parameter); };
  Vector3 velocity = agent.Velocity();
  // The speed is written back below as a length, which isn't negative, so one push turns the
  // velocity round once. At 10 metres a second and a limit of 3 it leaves with 3.
  if (get(EntityParameters::CURRENT_SPEED) < 0) {  // a hit has pushed it back
    velocity = -velocity.Normalized() * std::min(velocity.Length(), _maxSpeedReversed);
  }
  // Outside 0 to 1 the power below could grow the speed or become NaN.
  const float damping = std::clamp(get(EntityParameters::SPEED_DAMPING), 0.f, 1.f);
  // The power makes the loss independent of the step length: a damping of 0.5 halves the speed in
  // a second, however many steps that takes. A damping of 1 stops it in one step of any length
  // above 0.
  velocity *= std::pow(1 - damping, delta);
  agent.SetVelocity(velocity);
  agent.SetSpeed(get(EntityParameters::MAX_SPEED));
  agent.SetAcceleration(get(EntityParameters::ACCELERATION));
  Controller().SetParameter(EntityParameters::CURRENT_SPEED, agent.CurrentLink() ? agent.Speed() : velocity.Length());
}

void EntityMovement::OnFrame() {
  NavigationAgent& agent = _navMeshAgent->Agent();
  if (!agent.IsOnGround() || agent.CurrentLink()) return;
  const Vector3 velocity = agent.Velocity();
  const float speed = engine::Vector2(velocity.x, velocity.z).Length();
  const float maxSpeed = std::max(Controller().GetParameterValue(EntityParameters::MAX_SPEED), 0.f);
  const float limit = maxSpeed * _speedLimitFractionOfMaxSpeed;
  // Scales x and z alike, which keeps the direction, and leaves the vertical part alone. With a
  // limit of 4, {6, 1, 8} becomes {2.4, 1, 3.2}.
  if (speed > limit) agent.SetVelocity({velocity.x * limit / speed, velocity.y, velocity.z * limit / speed});
}

// --- targets ---

void EntityMovement::OnUpdate() {
  UpdateSpeed(engine::Time().delta);
  NavigationAgent& agent = _navMeshAgent->Agent();
  if (EntityController* target = ChooseTarget()) {
    if (_movementBehaviour) _movementBehaviour->Move(agent, Controller(), *target, *this);
  } else if (agent.IsOnGround()) {
    agent.SetStopped(true);
  }
}

EntityController* EntityMovement::ChooseTarget() {
  const TargetBehaviourRequest request(*this);
  if (IsTargetValid(request)) return _target.Get();
  const auto found = targetBehaviour.TryGettingTarget(request);
  if (found.empty()) return nullptr;
  // An outdated target reads as none, so the same entity in a new life counts as a change and is
  // counted anew.
  if (found.front() != _target.Get()) OnTargetChanged(*found.front());
  _targetSelectionTime = _simulationService->SimulationTime();
  // So that those who come together don't look for others together.
  if (std::exchange(_isFirstTarget, false) && _firstTargetTimeoutIsRandom) {
    // Moves the choice into the past: with a timeout of 1 and a draw of 0.7, the first target is
    // looked at again after 0.3 seconds.
    _targetSelectionTime -= engine::SharedRandom().Range(0.f, _validTargetTimeout);
  }
  return _target.Get();
}

bool EntityMovement::IsTargetValid(const TargetBehaviourRequest& request) const {
  // The test of the target itself guards the access after it, which throws for an outdated one. A
  // pooled entity isn't outdated, hence the question whether it is enabled.
  return _updateTargetOnlyIfIsInvalid && _target && _target->Enabled() &&
         _simulationService->SimulationTime() - _targetSelectionTime < _validTargetTimeout &&
         _currentTargetValidation.TryFilterTarget(request, _target);
}

void EntityMovement::OnTargetChanged(EntityController& target) {
  // Gives back the share in the old target while _target still names it.
  AddAmountToTarget(-1);
  _target = target;
  _relativePosition = target.TargetPosition() - Position();
  AddAmountToTarget(1);
}

void EntityMovement::AddAmountToTarget(float amount) {
  EntityController* const target = _target.Get();
  if (target == nullptr) return;
  // Works on the base value, so that what modifiers add isn't written into it. The floor of 0
  // covers a target whose AMOUNT was set back meanwhile.
  const float before = target->GetParameterValue(EntityParameters::AMOUNT, EEntityParameterMode::Base);
  target->SetParameter(EntityParameters::AMOUNT, std::max(before + amount, 0.f));
}

}  // namespace vantor
