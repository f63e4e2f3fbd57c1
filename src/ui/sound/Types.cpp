#include "ui/sound/Types.h"

#include "ui/sound/AudioClipsCategoryLoader.h"
#include "ui/sound/AudioPlayerBehaviours.h"
#include "ui/sound/AudioServiceSettings.h"
#include "ui/sound/HapticFeedbackService.h"

void Zelkor::RegisterUiSoundTypes() {
  engine::TypeRegistry& types = engine::TypeRegistry::Current();
  types.Add<Audio::AudioService, Audio::AudioServiceSettings, Audio::AudioClipsCategoryLoader>();
  types.Add<Audio::AudioSfxPlayerBehaviour, Audio::AudioGroupSfxPlayerBehaviour, Audio::AudioMusicPlayerBehaviour>();
  types.Add<HapticFeedback::HapticFeedbackService, HapticFeedback::HapticFeedbackServiceConfig>();
}
