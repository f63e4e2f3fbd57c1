#pragma once

#include "assets/address/Testing.h"
#include "core/services/Testing.h"
#include "engine/sound/AudioDevice.h"
#include "engine/sound/AudioSource.h"
#include "ui/sound/AudioService.h"

namespace vantor {

// An application with clips a, b and c of one second each, and the sound settings that a test writes. Loads wait until
// the test lets them go.
class TestSounds : public TestAssets {
 public:
  static constexpr const char* kGroups = R"([{"path": "Master", "parameter": "masterVolume"},
      {"path": "Master/Music", "parameter": "musicVolume"}, {"path": "Master/SFX", "parameter": "sfxVolume"}])";

  TestSounds() {
    engine::Content::Current().AddKind(".second", [](const std::filesystem::path&) -> engine::Ptr<engine::DataAsset> {
      return engine::New<Second>();
    });
    for (const char* name : {"a.second", "b.second", "c.second"}) Put(name, "");
    engine::AudioDevice::Current().Started.Add(
        [this](const engine::AudioSource& source) { started.push_back(source.Clip()->Id()); });
  }

  void PutSettings(const std::string& categories, const std::string& groups = "[]",
                   const std::string& mixerGroups = kGroups) {
    Put("Mixer.asset.json", R"({"type": "engine.AudioMixer", "groups": )" + mixerGroups + "}");
    Put("ZelkorServices/Audio/Audio service.asset.json",
        R"({"type": "Zelkor.Audio.AudioServiceSettings", "OutputMixer": "Mixer", "_categories": )" + categories +
            R"(, "_audioGroups": )" + groups + "}");
  }
  engine::Ref<AudioService> Serve() {
    Mount();
    return vantor::Serve<AudioService>(*this);
  }

  std::vector<std::string> started;  // the clips of sources that began to play

 private:
  class Second : public engine::AudioClip {
   public:
    Second() {
      SetSound(1, [] { return engine::SoundSamples{1, 48000, std::vector<int16_t>(48000)}; });
    }
  };
};

}  // namespace vantor
