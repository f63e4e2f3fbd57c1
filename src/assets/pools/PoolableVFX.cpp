/*
 * Plays particles and feedback when the effect is handed out, and releases it from OnFrame once
 * neither of them goes on.
 */
#include "assets/pools/PoolableVFX.h"

#include "engine/motion/FeedbackPlayer.h"
#include "engine/particles/ParticleSystem.h"
#include "engine/types/Describe.h"

namespace vantor {

void PoolableVFX::Describe(engine::TypeBuilder& type) {
  type.Class<PoolableVFX>("PoolingSystem.PoolableVFX")
      .Base<APoolable>()
      .Field("_particleSystem", &PoolableVFX::_particleSystem)
      .Field("_feedback", &PoolableVFX::_feedback);
}

void PoolableVFX::OnWake() {
  if (!_particleSystem) _particleSystem = GetInChildren<engine::ParticleSystem>();
  if (!_feedback) _feedback = GetInChildren<engine::FeedbackPlayer>();
}

void PoolableVFX::OnGet() {
  APoolable::OnGet();
  Play();
}

// One that no pool has handed out.
void PoolableVFX::OnStart() {
  // For an effect that was handed out before its start, OnGet has already cleared the flag, so it
  // doesn't play twice.
  if (m_isFinished) Play();
}

void PoolableVFX::Play() {
  m_isFinished = false;
  if (_particleSystem) _particleSystem->Play();
  if (_feedback) _feedback->Play(Transform().Position());
}

void PoolableVFX::Stop() {
  StopEmission();
  if (_feedback) _feedback->Stop();
}

void PoolableVFX::StopEmission() {
  if (_particleSystem) _particleSystem->Stop();
}

bool PoolableVFX::CheckIsFinished() const {
  // A part that is missing counts as finished, so an effect with neither is released on its next
  // frame.
  return !(_particleSystem && _particleSystem->IsAlive()) && !(_feedback && _feedback->IsPlaying());
}

void PoolableVFX::OnFrame() {
  if (m_isFinished || !CheckIsFinished()) return;
  // Set before Release, so that later frames don't release the same use again.
  m_isFinished = true;
  Release();
}

}  // namespace vantor
