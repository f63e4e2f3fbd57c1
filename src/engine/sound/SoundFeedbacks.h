#pragma once

#include "engine/motion/Feedback.h"
#include "engine/sound/AudioSource.h"
#include "engine/sound/Haptics.h"

namespace engine {

// Plays a sound, which rings on when the player has ended.
class SoundFeedback : public Feedback {
 public:
  static void Describe(TypeBuilder& type);
  Ref<AudioSource> source;            // one on the player's object when there is none
  std::vector<Ptr<AudioClip>> clips;  // one of them at random; what the source has when there are none
  Vector2 pitch{1, 1};                // the least and the most
  int voices = 6;                     // of these clips at once, whoever plays them; one more stays silent
  void OnPlay(FeedbackPlayer& player) override;
};

class HapticFeedback : public Feedback {
 public:
  static void Describe(TypeBuilder& type);
  HapticPattern pattern = HapticPattern::LightImpact;
  void OnPlay(FeedbackPlayer&) override { Haptics::Current().Play(pattern); }
};

}  // namespace engine
