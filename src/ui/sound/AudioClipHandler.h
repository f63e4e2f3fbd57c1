#pragma once

#include "engine/sound/AudioSource.h"
#include "ui/sound/AudioServiceSettings.h"
#include "ui/sound/SfxOptions.h"

namespace vantor {

// Plays one sound effect at a time on an object of its own, and then waits for the next.
class AudioClipHandler : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder& type);

  int Id = -1;  // given by the player

  // From a play on until the sound has ended, was stopped, or couldn't be loaded.
  bool IsBusy() const noexcept { return _isBusy; }
  // The clip may leave it to chance whether something is heard.
  void Play(const engine::Ref<AudioClipData>& data, const SfxOptions& options);
  void ResetHandler();
  void UpdateVolume(float newVolume);
  void SetOutput(engine::Ptr<engine::AudioMixerGroup> group) { GetAudioSource().SetOutput(std::move(group)); }
  engine::AudioSource& GetAudioSource();

  void OnFrame() override;

 private:
  void Load();
  void Start(engine::Ptr<engine::AudioClip> clip);

  engine::Ref<AudioClipData> _data;
  bool _isBusy = false;
  engine::Ref<engine::Transform> _toFollow;
  engine::Ref<engine::AudioSource> _source;
  float _elapsed = 0, _duration = 0;            // seconds since the clip was ready
  engine::Ref<engine::SceneObject> _requester;  // holds the clip when it was loaded for this play alone
};

}  // namespace vantor
