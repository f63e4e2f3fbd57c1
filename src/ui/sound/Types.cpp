#include "ui/sound/Types.h"

#include "ui/sound/AudioClipsCategoryLoader.h"
#include "ui/sound/AudioPlayerBehaviours.h"
#include "ui/sound/AudioServiceSettings.h"
#include "ui/sound/HapticFeedbackService.h"

namespace vantor {

void RegisterUiSoundTypes() {
  engine::TypeRegistry& types = engine::TypeRegistry::Current();
  types.Add<AudioService, AudioServiceSettings, AudioClipsCategoryLoader>();
  types.Add<AudioSfxPlayerBehaviour, AudioGroupSfxPlayerBehaviour, AudioMusicPlayerBehaviour>();
  types.Add<HapticFeedbackService, HapticFeedbackServiceConfig>();
}

}  // namespace vantor
