#pragma once

#include "engine/motion/Feedback.h"
#include "engine/particles/ParticleSystem.h"

namespace engine {

// Plays particles, which go on when the player has ended.
class ParticleFeedback : public Feedback {
 public:
  static void Describe(TypeBuilder& type);
  Ref<ParticleSystem> particles;  // those of the player's object, or below it, when there are none
  bool moves = false;             // to where the feedbacks play
  void OnPlay(FeedbackPlayer& player) override;
  void OnReset() override;
};

}  // namespace engine
