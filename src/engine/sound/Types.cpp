/*
 * Registers the sound classes by type and tells the content system how to handle each file ending:
 * recipes through their class, recordings through a loading function.
 */
#include "engine/content/Content.h"
#include "engine/sound/AudioListener.h"
#include "engine/sound/SoundFeedbacks.h"

namespace engine {

void RegisterSoundTypes() {
  TypeRegistry::Current()
      .Add<AudioClip, AudioListener, AudioMixer, AudioSource, SynthesizedClip, SoundFeedback, HapticFeedback>();
  Content& content = Content::Current();
  content.AddKind(".sound.json", TypeInfoOf<SynthesizedClip>());
  for (const char* ending : {".wav", ".ogg"}) content.AddKind(ending, &AudioClip::FromFile);
}

}  // namespace engine
