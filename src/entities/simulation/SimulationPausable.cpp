/*
 * Stops and restarts an animator, a particle system or a sound together with the simulation. The
 * base class gathers two causes, the pause of the simulation and its own tokens, and turns them
 * into calls of Pause or Unpause. It does so on enabling, on each pause event and when its own
 * token state changes; the derived classes find their target on waking and only carry the order
 * out.
 */
#include "entities/simulation/SimulationPausable.h"

#include "engine/motion/Animator.h"
#include "engine/particles/ParticleSystem.h"
#include "engine/sound/AudioSource.h"
#include "engine/types/Describe.h"

namespace vantor {

void ASimulationPausable::Describe(engine::TypeBuilder& type) {
  type.Class<ASimulationPausable>().Base<engine::Component>().Single().Order(1);  // after what it stops
}

ASimulationPausable::ASimulationPausable()
    : _pausedTokens([self = engine::Ref<ASimulationPausable>(this)](bool) {
        // Whoever holds a token may keep it longer than this component lives.
        if (self) self->UpdatePauseState();
      }) {}

void ASimulationPausable::OnEnable() {
  if (const auto& bus = _eventDispatcherService.TryCache()) {
    bus->AddListener(this, &ASimulationPausable::OnSimulationPaused);
  }
  // Events are not heard while it is disabled, so it catches up with the present state here.
  UpdatePauseState();
}

void ASimulationPausable::OnDisable() {
  if (const auto& bus = _eventDispatcherService.TryCache()) {
    bus->RemoveListener(this, &ASimulationPausable::OnSimulationPaused);
  }
}

// One cause is enough to pause; both must be gone to go on. Without a simulation service only the
// own tokens count.
void ASimulationPausable::UpdatePauseState() {
  const auto& simulation = _simulationService.TryCache();
  (simulation && simulation->IsPaused()) || _pausedTokens.IsStateActive() ? Pause() : Unpause();
}

void SimulationPausableAnimator::Describe(engine::TypeBuilder& type) {
  type.Class<SimulationPausableAnimator>().Base<ASimulationPausable>();
}

void SimulationPausableAnimator::OnWake() { _animator = GetInChildren<engine::Animator>(); }

void SimulationPausableAnimator::SetSpeed(float speed) {
  if (_animator) _animator->speed = speed;
}

void SimulationPausableParticleSystem::Describe(engine::TypeBuilder& type) {
  type.Class<SimulationPausableParticleSystem>().Base<ASimulationPausable>().Requires<engine::ParticleSystem>();
}

void SimulationPausableParticleSystem::OnWake() { _particleSystem = Get<engine::ParticleSystem>(); }

void SimulationPausableParticleSystem::Pause() { _particleSystem->Pause(); }

void SimulationPausableParticleSystem::Unpause() { _particleSystem->Resume(); }

void SimulationPausableAudioSource::Describe(engine::TypeBuilder& type) {
  type.Class<SimulationPausableAudioSource>().Base<ASimulationPausable>().Requires<engine::AudioSource>();
}

void SimulationPausableAudioSource::OnWake() { _source = Get<engine::AudioSource>(); }

void SimulationPausableAudioSource::Pause() {
  // A second Pause finds the sound already silent; a plain assignment would then forget that it
  // had been playing.
  _hasPaused |= _source->IsPlaying();
  _source->Pause();
}

void SimulationPausableAudioSource::Unpause() {
  // Unpause also comes without a pause before it, as on enabling, and must not start a silent
  // sound.
  if (std::exchange(_hasPaused, false)) _source->Play();
}

}  // namespace vantor
