#pragma once

#include <optional>

#include "engine/content/DataAsset.h"

namespace engine {

class AudioMixer;

// A group of sources that share a volume, such as "Master/Music". The volumes of the groups around it count too.
class AudioMixerGroup : public Shared {
 public:
  static void Describe(TypeBuilder& type);

  const std::string& Path() const noexcept { return _path; }
  // None when the mixer is gone.
  Ref<AudioMixer> Mixer() const { return _mixer; }
  // What a sound in this group is multiplied with.
  float Gain() const;

 private:
  friend class AudioMixer;
  std::string _path;
  float _volume = 0;
  std::string _parameter;  // under which the mixer exposes the volume; empty when it doesn't
  Ref<AudioMixer> _mixer;
  Ptr<AudioMixerGroup> _parent;
};

// The volumes of a program's sounds:
//
//   {"type": "engine.AudioMixer", "groups": [
//     {"path": "Master", "parameter": "masterVolume"},
//     {"path": "Master/Music", "parameter": "musicVolume", "volume": -3}]}
class AudioMixer : public DataAsset {
 public:
  static void Describe(TypeBuilder& type);

  // The groups whose path contains this text.
  std::vector<Ptr<AudioMixerGroup>> FindGroups(std::string_view path) const;

  // The exposed volumes, in dB. False and none for a name that isn't exposed.
  bool SetFloat(std::string_view parameter, float value);
  std::optional<float> GetFloat(std::string_view parameter) const;

 private:
  void LinkGroups();
  AudioMixerGroup* Exposed(std::string_view parameter) const;
  std::vector<Ptr<AudioMixerGroup>> _groups;
};

}  // namespace engine
