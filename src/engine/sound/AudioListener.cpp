/*
 * Enabling puts a listener at the end of the current device's list and disabling takes it out, so
 * the list keeps the order of enabling.
 */
#include "engine/sound/AudioListener.h"

#include "engine/sound/AudioDevice.h"
#include "engine/types/Describe.h"

namespace engine {

void AudioListener::Describe(TypeBuilder& type) { type.Class<AudioListener>().Base<Component>(); }
void AudioListener::OnEnable() { AudioDevice::Current()._listeners.push_back(this); }
void AudioListener::OnDisable() { std::erase(AudioDevice::Current()._listeners, this); }

}  // namespace engine
