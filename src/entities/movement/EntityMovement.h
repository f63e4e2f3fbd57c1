#pragma once

#include "entities/movement/NavMeshAgentWrapper.h"
#include "entities/targeting/TargetBehaviourContainer.h"

namespace vantor {

class MovementBehaviourSO;

// Walks to the best target of a query. The AMOUNT of an entity counts those who come for it.
class EntityMovement : public EntityComponent {
 public:
  static void Describe(engine::TypeBuilder& type);

  // From here to the target, as it was when the target was chosen.
  engine::Vector3 RelativePosition() const noexcept { return _relativePosition; }
  float RelativeDistance() const { return _relativePosition.Length(); }

  void OnWake() override;
  void OnFrame() override;  // also while the simulation is paused
  void OnInitialize() override;
  void OnReset(bool isBeingDestroyed) override;
  void OnUpdate() override;

 private:
  void UpdateSpeed(float delta);
  EntityController* ChooseTarget();
  bool IsTargetValid(const TargetBehaviourRequest& request) const;
  void OnTargetChanged(EntityController& target);
  void AddAmountToTarget(float amount);

  TargetBehaviourContainer targetBehaviour;
  engine::Ptr<MovementBehaviourSO> _movementBehaviour;
  engine::Ref<NavMeshAgentWrapper> _navMeshAgent;
  float _speedLimitFractionOfMaxSpeed = 1;  // for the speed over ground
  float _maxSpeedReversed = 3;              // of one who was pushed back
  // Otherwise it looks for a better target in each update.
  bool _updateTargetOnlyIfIsInvalid = false;
  float _validTargetTimeout = 1;  // in seconds of the simulation
  bool _firstTargetTimeoutIsRandom = true;
  TargetBehaviourContainer _currentTargetValidation;

  VersionedEntityController _target;
  float _targetSelectionTime = 0;
  engine::Vector3 _relativePosition;
  float _initialMaxSpeed = 0, _initialMaxAcceleration = 0;
  bool _isFirstTarget = true;
  CachedService<SimulationService> _simulationService;
};

}  // namespace vantor
