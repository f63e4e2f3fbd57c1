/*
 * Asks the audio settings to load and unload the listed categories as the component is enabled and
 * disabled, if its two flags allow it. OnWake has to run first, as it fetches the settings that
 * Load needs. _loaded pairs the calls, so that Unload acts only after a Load.
 */
#include "ui/sound/AudioClipsCategoryLoader.h"

#include "engine/types/Describe.h"
#include "ui/sound/AudioServiceSettings.h"

namespace vantor {

void AudioClipsCategoryLoader::Describe(engine::TypeBuilder& type) {
  type.Class<AudioClipsCategoryLoader>("Zelkor.Audio.AudioClipsCategoryLoader")
      .Base<engine::Component>()
      .Field("categoriesToLoad", &AudioClipsCategoryLoader::categoriesToLoad)
      .Field("loadOnEnable", &AudioClipsCategoryLoader::loadOnEnable)
      .Field("unloadOnDisable", &AudioClipsCategoryLoader::unloadOnDisable)
      .Operation("Load", &AudioClipsCategoryLoader::Load)
      .Operation("Unload", &AudioClipsCategoryLoader::Unload);
}

void AudioClipsCategoryLoader::OnWake() { serviceSettings = AudioServiceSettings::Instance(); }
void AudioClipsCategoryLoader::OnEnable() {
  if (loadOnEnable) Load();
}
void AudioClipsCategoryLoader::OnDisable() {
  if (unloadOnDisable) Unload();
}

void AudioClipsCategoryLoader::Load() {
  // Without settings _loaded stays false, and a later call can try again.
  if (_loaded || !serviceSettings) return;
  for (const std::string& id : categoriesToLoad) serviceSettings->LoadClipsForCategory(id);
  // Set once the loads are asked for; the clips may still be on their way.
  _loaded = true;
}

void AudioClipsCategoryLoader::Unload() {
  if (!_loaded) return;
  for (const std::string& id : categoriesToLoad) serviceSettings->UnloadClipsForCategory(id);
  _loaded = false;
}

}  // namespace vantor
