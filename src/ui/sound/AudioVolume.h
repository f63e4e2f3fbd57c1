#pragma once

#include <algorithm>

#include "engine/sound/AudioMixer.h"

namespace vantor {

// One of the volumes that players set, from silence to 1. It is kept in the preferences.
struct AudioVolume {
  const char* key;        // in the preferences
  const char* parameter;  // of the mixer
  float lowest;           // what counts as silence

  float Possible(float volume) const { return volume >= lowest ? std::min(volume, 1.0f) : lowest; }
  float Stored() const;
  // Keeps the nearest possible volume, applies it when there is a mixer, and answers it.
  float Set(float volume, const engine::Ptr<engine::AudioMixerGroup>& group) const;
};

inline constexpr AudioVolume kMasterVolume{"MASTER_VOLUME", "masterVolume", 0.001f};
inline constexpr AudioVolume kMusicVolume{"MUSIC_VOLUME", "musicVolume", 0.0001f};
inline constexpr AudioVolume kSfxVolume{"SFX_VOLUME", "sfxVolume", 0.0001f};

}  // namespace vantor
