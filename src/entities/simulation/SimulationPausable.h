#pragma once

#include "engine/scene/Component.h"
#include "entities/simulation/SimulationService.h"

namespace engine {
class Animator;
class AudioSource;
class ParticleSystem;
}  // namespace engine

namespace vantor {

// Stops one thing on its object while the simulation is paused, or somebody holds a token of its own.
class ASimulationPausable : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder& type);

  engine::Ptr<IToken> ManualPause() { return _pausedTokens.RequestToken(); }

  void OnEnable() override;
  void OnDisable() override;

 protected:
  ASimulationPausable();
  // Each may come again while it is so already.
  virtual void Pause() = 0;
  virtual void Unpause() = 0;

 private:
  void UpdatePauseState();
  void OnSimulationPaused(const SimulationPaused&) { UpdatePauseState(); }

  CachedService<SimulationService> _simulationService;
  CachedService<EventDispatcherService> _eventDispatcherService;
  TokenFactory _pausedTokens;
};

class SimulationPausableAnimator : public ASimulationPausable {
 public:
  static void Describe(engine::TypeBuilder& type);
  void OnWake() override;

 private:
  void Pause() override { SetSpeed(0); }
  void Unpause() override { SetSpeed(1); }
  void SetSpeed(float speed);
  engine::Ref<engine::Animator> _animator;
};

// With the systems below it.
class SimulationPausableParticleSystem : public ASimulationPausable {
 public:
  static void Describe(engine::TypeBuilder& type);
  void OnWake() override;

 private:
  void Pause() override;
  void Unpause() override;
  engine::Ref<engine::ParticleSystem> _particleSystem;
};

// For sounds that loop as long as something in the run goes on.
class SimulationPausableAudioSource : public ASimulationPausable {
 public:
  static void Describe(engine::TypeBuilder& type);
  void OnWake() override;

 private:
  void Pause() override;
  void Unpause() override;
  engine::Ref<engine::AudioSource> _source;
  bool _hasPaused = false;
};

}  // namespace vantor
