#pragma once

#include "entities/model/EntityComponent.h"
#include "entities/simulation/SimulationService.h"

namespace engine {
class FeedbackPlayer;
}

namespace vantor {

class NavMeshAgentWrapper;

// Jumps over links of the ground where a plain agent would slide. A jump waits while the simulation is paused.
class EntityNavMeshJumper : public EntityComponent {
 public:
  static void Describe(engine::TypeBuilder& type);

  void OnInitialize() override;
  void OnReset(bool isBeingDestroyed) override;
  void OnFrame() override;

  // Heights on the way from y0 to y1, for t from 0 to 1.
  static float Parabola1D(float t, float y0, float y1, float peak);
  static engine::Vector3 Parabola(engine::Vector3 start, engine::Vector3 end, float t, float jumpHeight);

 private:
  enum class Status { Unknown, JumpPreparation, Jump };
  void Prepare();
  void BeginJump();
  void Jump();
  void HandleRotation();
  void Land();

  float _jumpHeightFactor = 0.5f, _jumpSpeedFactor = 3;
  float _minJumpHeight = 1, _maxJumpHeight = 5;
  float _gravityScale = 5, _maxJumpDuration = 1, _rotationSmoothTime = 0.3f;
  engine::Ref<engine::FeedbackPlayer> _jumpPreparationFeedback, _startJumpFeedback, _endJumpFeedback;

  engine::Ref<NavMeshAgentWrapper> _agentWrapper;
  Status _status = Status::Unknown;
  engine::Vector3 _jumpStartPosition, _jumpEndPosition;
  float _jumpTime = 0, _jumpDuration = 0, _jumpHeight = 0;
  float _rotationAngularVelocity = 0;
  CachedService<SimulationService> _simulationService;
};

}  // namespace vantor
