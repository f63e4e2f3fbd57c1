/*
 * Turns the volumes of nested groups into one factor for a sound. After a mixer is read,
 * LinkGroups finds each group's parent from the paths alone, and Gain later climbs those links.
 * SetFloat and GetFloat reach a group's own volume by its parameter, and since Gain keeps no
 * result, a change counts from the next call on.
 */
#include "engine/sound/AudioMixer.h"

#include <algorithm>
#include <cmath>

#include "engine/types/Describe.h"

namespace engine {

void AudioMixerGroup::Describe(TypeBuilder& type) {
  type.Class<AudioMixerGroup>()
      .Field("path", &AudioMixerGroup::_path)
      .Field("volume", &AudioMixerGroup::_volume)
      .Field("parameter", &AudioMixerGroup::_parameter);
}

void AudioMixer::Describe(TypeBuilder& type) {
  type.Class<AudioMixer>().Base<DataAsset>().Field("groups", &AudioMixer::_groups).AfterRead(&AudioMixer::LinkGroups);
}

float AudioMixerGroup::Gain() const {
  float decibels = 0;
  // Decibels add up where factors would multiply: -3 here and -3 in the parent make -6, a gain of
  // about 0.5.
  for (const AudioMixerGroup* group = this; group != nullptr; group = group->_parent.Get()) decibels += group->_volume;
  return std::pow(10.0f, decibels / 20);
}

void AudioMixer::LinkGroups() {
  std::erase(_groups, nullptr);
  for (const auto& group : _groups) {
    group->_mixer = Ref<AudioMixer>(this);
    group->_parent = nullptr;
    for (const auto& other : _groups) {
      // The slash keeps "Master/Mus" from being taken for a parent of "Master/Music".
      const bool around = group->_path.starts_with(other->_path + "/");
      // The longest path around it is the nearest: "A/B/C" gets "A/B", not "A".
      if (around && (!group->_parent || other->_path.size() > group->_parent->_path.size())) group->_parent = other;
    }
  }
}

std::vector<Ptr<AudioMixerGroup>> AudioMixer::FindGroups(std::string_view path) const {
  std::vector<Ptr<AudioMixerGroup>> found;
  std::copy_if(_groups.begin(), _groups.end(), std::back_inserter(found),
               [path](const auto& group) { return group->_path.find(path) != std::string::npos; });
  return found;
}

AudioMixerGroup* AudioMixer::Exposed(std::string_view parameter) const {
  for (const auto& group : _groups) {
    // Groups that expose nothing have an empty parameter, so an empty name would match the first
    // of them.
    if (!parameter.empty() && group->_parameter == parameter) return group.Get();
  }
  return nullptr;
}

bool AudioMixer::SetFloat(std::string_view parameter, float value) {
  AudioMixerGroup* group = Exposed(parameter);
  if (group != nullptr) group->_volume = value;
  return group != nullptr;
}

std::optional<float> AudioMixer::GetFloat(std::string_view parameter) const {
  const AudioMixerGroup* group = Exposed(parameter);
  return group != nullptr ? std::optional(group->_volume) : std::nullopt;
}

}  // namespace engine
