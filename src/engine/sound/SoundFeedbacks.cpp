#include "engine/sound/SoundFeedbacks.h"

#include "engine/base/Random.h"
#include "engine/motion/FeedbackPlayer.h"
#include "engine/scene/SceneObject.h"
#include "engine/sound/AudioDevice.h"
#include "engine/types/Describe.h"

namespace engine {

void SoundFeedback::Describe(TypeBuilder& type) {
  type.Class<SoundFeedback>()
      .Base<Feedback>()
      .Field("source", &SoundFeedback::source)
      .Field("clips", &SoundFeedback::clips)
      .Field("pitch", &SoundFeedback::pitch)
      .Field("voices", &SoundFeedback::voices);
}

void HapticFeedback::Describe(TypeBuilder& type) {
  type.Class<HapticFeedback>().Base<Feedback>().Field("pattern", &HapticFeedback::pattern);
}

void SoundFeedback::OnPlay(FeedbackPlayer& player) {
  if (!source) source = player.Get<AudioSource>();
  if (!source) source = Ref<AudioSource>(&player.Owner().Add<AudioSource>());
  source->Stop();
  if (!clips.empty()) {
    const AudioDevice& device = AudioDevice::Current();
    if (device.CountPlaying(clips) >= voices) return;
    source->SetClip(clips[static_cast<size_t>(SharedRandom().Range(0, static_cast<int>(clips.size())))]);
  }
  if (pitch != Vector2{1, 1}) source->SetPitch(SharedRandom().Range(pitch.x, pitch.y));
  source->Play();
}

}  // namespace engine
