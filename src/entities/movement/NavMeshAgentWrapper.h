#pragma once

#include <optional>

#include "engine/navigation/NavigationAgent.h"
#include "entities/model/EntityComponent.h"
#include "entities/simulation/SimulationService.h"

namespace vantor {

// Lets an entity's agent rest while the simulation is paused or this component is switched off, and go on afterwards.
// The agent stops within the entity's range of its destination.
class NavMeshAgentWrapper : public EntityComponent {
 public:
  static void Describe(engine::TypeBuilder& type);

  engine::NavigationAgent& Agent() const { return *_agent; }

  void OnWake() override;
  void OnEnable() override { UpdatePauseState(); }
  void OnStart() override;
  void OnDisable() override { UpdatePauseState(); }
  void OnDestroy() override;
  void OnInitialize() override;
  void OnReset(bool isBeingDestroyed) override;

 private:
  struct NavMeshState {
    bool isStopped;
    engine::Vector3 destination;
    engine::NavigationPath path;
    engine::Vector3 nextPosition, velocity;
  };
  void UpdatePauseState();
  void OnSimulationPaused(const SimulationPaused&) { UpdatePauseState(); }
  void OnRangeChanged(const EntityParameterDTO& change) { SetStoppingDistance(change.modifiedValue); }
  void SetStoppingDistance(float range);

  float m_stoppingDistanceRangeFraction = 0.8f;
  bool _customStoppingDistance = false;
  float _customStoppingDistanceValue = 0.5f;
  engine::Ref<engine::NavigationAgent> _agent;

  std::optional<bool> _wasPaused;
  std::optional<NavMeshState> _previousState;  // of an agent that was on the ground
  CachedService<SimulationService> _simulationService;
  CachedService<EventDispatcherService> _eventDispatcherService;
};

}  // namespace vantor
