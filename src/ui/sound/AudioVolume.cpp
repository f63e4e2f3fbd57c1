/*
 * Reads a volume from the preferences, and stores a new one after applying it to the mixer.
 */
#include "ui/sound/AudioVolume.h"

#include <cmath>

#include "engine/system/Preferences.h"

namespace vantor {

float AudioVolume::Stored() const { return Possible(engine::Preferences::Current().GetFloat(key, 1)); }

float AudioVolume::Set(float volume, const engine::Ptr<engine::AudioMixerGroup>& group) const {
  volume = Possible(volume);
  // The lower bound keeps the logarithm finite: 0.0001 gives -80 decibels.
  if (group && group->Mixer()) group->Mixer()->SetFloat(parameter, 20 * std::log10(volume));
  engine::Preferences::Current().SetFloat(key, volume);
  return volume;
}

}  // namespace vantor
