#include "engine/sound/SoundFeedbacks.h"

#include "engine/motion/FeedbackPlayer.h"
#include "engine/scene/SceneObject.h"
#include "engine/types/Describe.h"

namespace engine {

void SoundFeedback::Describe(TypeBuilder& type) {
  type.Class<SoundFeedback>()
      .Base<Feedback>()
      .Field("source", &SoundFeedback::source)
      .Field("clip", &SoundFeedback::clip);
}

void HapticFeedback::Describe(TypeBuilder& type) {
  type.Class<HapticFeedback>().Base<Feedback>().Field("pattern", &HapticFeedback::pattern);
}

void SoundFeedback::OnPlay(FeedbackPlayer& player) {
  if (!source) source = player.Get<AudioSource>();
  if (!source) source = Ref<AudioSource>(&player.Owner().Add<AudioSource>());
  if (clip) source->SetClip(clip);
  source->Play();
}

}  // namespace engine
