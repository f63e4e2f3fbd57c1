#pragma once

#include "engine/sound/AudioSource.h"
#include "ui/sound/AudioService.h"
#include "ui/sound/AudioServiceSettings.h"

namespace vantor {

// Plays one piece of music at a time. Fades take game time: they stand still while the game does.
class MusicPlayer : public engine::Shared {
 public:
  MusicPlayer(engine::Ptr<AudioServiceSettings> settings, engine::Ref<AudioService::UpdateRunner> updateRunner,
              engine::Ptr<engine::AudioMixerGroup> outputMixerGroup);

  float Volume() const noexcept { return volume; }
  void SetVolume(float value);

  // From the request on; empty when there is no music.
  std::string PlayingClipId() const { return playingClip ? playingClip->ClipId : std::string(); }
  bool IsPlaying() const { return source && source->IsPlaying(); }
  bool HasEnded() const { return playingClip && !_isLoading && !IsPlaying(); }

  // Music that plays already isn't begun anew, but fades in again.
  void Play(const ClipId& clipId, float fadeInSeconds);
  void Play(const ClipId& clipId);
  void Stop(float fadeOutTime);
  // Half of the time for the old music, half for the new one. Music that plays already goes on.
  void CrossFade(const ClipId& clipId, float duration);
  // Goes on from there, in seconds.
  void UpdateSourceTimer(float time);

  void Dispose();

 private:
  // The routines. A new operation stops them.
  static engine::Task<> FadeIn(engine::Ptr<MusicPlayer> player, float duration);
  static engine::Task<> FadeOut(engine::Ptr<MusicPlayer> player, float duration);
  static engine::Task<> CrossFadeTo(engine::Ptr<MusicPlayer> player, ClipId clipId, float duration);
  static engine::Task<> WaitForSource(engine::Ptr<MusicPlayer> player);
  template <class... Args>
  auto Run(engine::Task<> (*routine)(engine::Ptr<MusicPlayer>, Args...), Args... arguments) {
    return updateRunner->StartRoutine(routine, engine::Ptr(this), std::move(arguments)...);
  }
  void EndMusic();

  float volume = 1;
  engine::Ref<AudioClipData> playingClip;
  engine::Ref<engine::AudioSource> source;
  engine::Ptr<AudioServiceSettings> settings;
  engine::Ref<AudioService::UpdateRunner> updateRunner;
  engine::Ptr<engine::AudioMixerGroup> outputMixerGroup;
  engine::Ref<engine::SceneObject> requester;  // holds the clip of the current music
  bool _isLoading = false;
};

}  // namespace vantor
