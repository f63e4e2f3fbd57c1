#pragma once

#include "assets/pools/APoolable.h"

namespace engine {
class FeedbackPlayer;
class ParticleSystem;
}  // namespace engine

namespace vantor {

// An effect that plays whenever it is handed out, and goes back when it is over. What it plays is found below it unless
// it is named.
class PoolableVFX : public APoolable {
 public:
  static void Describe(engine::TypeBuilder& type);

  void Play();
  void Stop();  // particles that are under way go on
  void StopEmission();
  bool CheckIsFinished() const;

  void LetGo() override { StopEmission(); }
  void OnGet() override;
  void OnRelease() override { Stop(); }
  void OnWake() override;
  void OnStart() override;
  void OnFrame() override;

 private:
  engine::Ref<engine::ParticleSystem> _particleSystem;
  engine::Ref<engine::FeedbackPlayer> _feedback;
  bool m_isFinished = true;
};

}  // namespace vantor
