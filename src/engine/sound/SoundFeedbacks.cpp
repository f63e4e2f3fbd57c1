/*
 * Plays a feedback's sound on a source that it finds or adds, with a clip and pitch drawn at
 * random. The device's count of these clips decides whether it is heard and how late it begins.
 */
#include "engine/sound/SoundFeedbacks.h"

#include "engine/base/Random.h"
#include "engine/motion/FeedbackPlayer.h"
#include "engine/scene/SceneObject.h"
#include "engine/sound/AudioDevice.h"
#include "engine/types/Describe.h"

namespace engine {

namespace {

// Seconds between sounds of a kind that would begin together: they would add up to one much too loud.
constexpr float kRipple = 0.035f;

}  // namespace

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
  // What is found or added is kept in the field, so later plays use the same source.
  if (!source) source = player.Get<AudioSource>();
  if (!source) source = Ref<AudioSource>(&player.Owner().Add<AudioSource>());
  // Comes before the count, so that this source's previous sound doesn't take up one of the
  // voices.
  source->Stop();
  float delay = 0;
  if (!clips.empty()) {
    const auto playing = AudioDevice::Current().CountPlaying(clips);
    if (playing.all >= voices) return;
    // With two others just beginning, this one waits 0.07 s.
    delay = kRipple * static_cast<float>(playing.beginning);
    source->SetClip(clips[static_cast<size_t>(SharedRandom().Range(0, static_cast<int>(clips.size())))]);
  }
  // The default range leaves the source's own pitch as it is.
  if (pitch != Vector2{1, 1}) source->SetPitch(SharedRandom().Range(pitch.x, pitch.y));
  source->PlayDelayed(delay);
}

}  // namespace engine
