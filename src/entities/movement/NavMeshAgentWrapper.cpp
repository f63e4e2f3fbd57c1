/*
 * Ties a navigation agent to the pauses of the simulation and to its entity's range. Enabling,
 * disabling, the start and pause events lead to UpdatePauseState, which acts only when the state
 * differs from the last one: a pause saves what the agent was doing and switches it off, and the
 * end of the pause gives it back. The range takes its own path, on initialization and with later
 * changes, into SetStoppingDistance.
 */
#include "entities/movement/NavMeshAgentWrapper.h"

#include "configuration/game/GameConfigDTO.h"
#include "configuration/game/GameConfigService.h"
#include "core/services/GetService.h"
#include "engine/types/Describe.h"

namespace vantor {

void NavMeshAgentWrapper::Describe(engine::TypeBuilder& type) {
  type.Class<NavMeshAgentWrapper>()
      .Base<EntityComponent>()
      .Single()
      .Requires<engine::NavigationAgent>()
      .Field("m_stoppingDistanceRangeFraction", &NavMeshAgentWrapper::m_stoppingDistanceRangeFraction)
      .Field("_customStoppingDistance", &NavMeshAgentWrapper::_customStoppingDistance)
      .Field("_customStoppingDistanceValue", &NavMeshAgentWrapper::_customStoppingDistanceValue)
      .Field("_agent", &NavMeshAgentWrapper::_agent);
}

void NavMeshAgentWrapper::OnWake() {
  if (!_agent) _agent = Get<engine::NavigationAgent>();
  _agent->SetEnabled(false);
}

void NavMeshAgentWrapper::OnStart() {
  if (const auto& config = TryGetService<GameConfigService>()) {
    _agent->SetAvoidanceQuality(config->GameConfig().combat.common.ObstacleAvoidanceQuality());
  }
  _eventDispatcherService->AddListener(this, &NavMeshAgentWrapper::OnSimulationPaused);
  // A pause that began before the listener was added sent no event here, so the state is asked for
  // once.
  UpdatePauseState();
}

void NavMeshAgentWrapper::OnDestroy() {
  if (const auto& bus = _eventDispatcherService.TryCache()) {
    bus->RemoveListener(this, &NavMeshAgentWrapper::OnSimulationPaused);
  }
}

void NavMeshAgentWrapper::OnInitialize() {
  Model().Parameters().Subscribe(EntityParameters::RANGE, {this, &NavMeshAgentWrapper::OnRangeChanged});
  SetStoppingDistance(Controller().GetParameterValue(EntityParameters::RANGE));
}

void NavMeshAgentWrapper::OnReset(bool) {
  Model().Parameters().Unsubscribe(EntityParameters::RANGE, {this, &NavMeshAgentWrapper::OnRangeChanged});
  _previousState.reset();  // the next life begins elsewhere
}

// An object that is switched off, as in a teleport, is no pause.
void NavMeshAgentWrapper::UpdatePauseState() {
  const auto& simulation = _simulationService.TryCache();
  const bool isPaused = !IsEnabled() || (simulation && simulation->IsPaused());
  // An empty _wasPaused equals neither true nor false, so the first call gets through. Later calls
  // without a change end here.
  if (!_agent || _wasPaused == isPaused) return;
  _wasPaused = isPaused;
  engine::NavigationAgent& agent = *_agent;
  if (isPaused) {
    if (agent.IsOnGround()) {
      // Must be read before the agent is switched off below.
      _previousState = {agent.IsStopped(), agent.Destination(), agent.Path(), agent.NextPosition(), agent.Velocity()};
    }
    agent.SetEnabled(false);
    return;
  }
  agent.SetEnabled(true);
  // Taking the state out leaves nothing behind, so it cannot be given back a second time after a
  // later pause in the air.
  const std::optional<NavMeshState> state = std::exchange(_previousState, std::nullopt);
  if (!state || !agent.IsOnGround()) return;
  agent.SetStopped(state->isStopped);
  agent.SetDestination(state->destination);
  agent.SetPath(state->path);
  agent.SetNextPosition(state->nextPosition);
  agent.SetVelocity(state->velocity);
}

void NavMeshAgentWrapper::SetStoppingDistance(float range) {
  // With the default fraction of 0.8, a range of 10 gives 8; a custom distance ignores the range.
  _agent->SetStoppingDistance(_customStoppingDistance ? _customStoppingDistanceValue
                                                      : m_stoppingDistanceRangeFraction * range);
}

}  // namespace vantor
