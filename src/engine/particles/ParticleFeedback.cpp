/*
 * Starts a particle system when the feedback plays, and stops and empties it on reset.
 */
#include "engine/particles/ParticleFeedback.h"

#include "engine/motion/FeedbackPlayer.h"
#include "engine/scene/SceneObject.h"
#include "engine/types/Describe.h"

namespace engine {

void ParticleFeedback::Describe(TypeBuilder& type) {
  type.Class<ParticleFeedback>()
      .Base<Feedback>()
      .Field("particles", &ParticleFeedback::particles)
      .Field("moves", &ParticleFeedback::moves);
}

void ParticleFeedback::OnPlay(FeedbackPlayer& player) {
  // What is found is kept, so later plays don't search again.
  if (!particles) particles = player.GetInChildren<ParticleSystem>();
  if (!particles) throw InvalidOperationError("There are no particles to play: " + player.Name());
  // Moved before Play, which notes the place from which the first particles are spread.
  if (moves) particles->Transform().SetPosition(player.PlayPosition());
  particles->Play();
}

void ParticleFeedback::OnReset() {
  if (!particles) return;
  particles->Stop();
  particles->Clear();
}

}  // namespace engine
