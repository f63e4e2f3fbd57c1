#pragma once

#include "entities/model/EntityComponent.h"
#include "entities/simulation/SimulationPausable.h"

namespace engine {
class Animator;
class NavigationAgent;
}  // namespace engine

namespace vantor {

// Tells the entity's animator how fast it goes: "Speed" from -1, backwards, to 1. A stunned one stands still.
class EntityAnimationSpeed : public EntityComponent {
 public:
  static void Describe(engine::TypeBuilder& type);
  void OnWake() override;
  void OnDestroy() override { SetStunned(false); }
  void OnInitialize() override;
  void OnReset(bool isBeingDestroyed) override { ResetAnimator(); }
  void OnUpdate() override;

 private:
  void ResetAnimator();
  void SetStunned(bool on);
  bool GoesBackwards() const;

  engine::Ref<ASimulationPausable> _simulationPausable;
  engine::Ref<engine::Animator> _animator;
  bool m_syncRotationAndSpeed = true;  // whether it can go backwards
  engine::Ref<engine::NavigationAgent> _agent;
  engine::Ptr<IToken> _stunToken;
};

}  // namespace vantor
