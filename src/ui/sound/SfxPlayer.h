#pragma once

#include "ui/sound/AudioServiceSettings.h"
#include "ui/sound/SfxOptions.h"

namespace vantor {

class AudioClipHandler;

// Plays sound effects on a pool of handlers, which grows when more sounds overlap than ever before. Ids are those of
// the handlers: an id stands for whatever its handler plays.
class SfxPlayer : public engine::Shared {
 public:
  SfxPlayer(engine::Ptr<AudioServiceSettings> settings, engine::Ptr<engine::AudioMixerGroup> outputMixerGroup);

  float Volume() const noexcept { return volume; }
  void SetVolume(float value);

  // They answer the id, or -1 when there is no such clip.
  int Play(const ClipId& clipId, const SfxOptions& options = {});
  int PlayGroup(std::string_view groupId, const SfxOptions& options = {});
  // Ids that no handler has are ignored.
  void StopPlaying(int id);
  void StopPlaying(AudioClipHandler& handler);
  void StopPlayingAll();
  void UpdatePlayingClipVolume(int id, float newVolume);

  // None, after a word to the log, when there is no such clip.
  engine::Ref<AudioClipData> GetClipToPlay(const ClipId& clipId) const;
  const ClipId& GetClipByGroupId(std::string_view groupId) const { return settings->GetClipByGroupId(groupId); }

  engine::Ref<AudioClipHandler> GetAudioClipHandlerById(int handlerId) const;
  AudioClipHandler& CreateHandler();
  AudioClipHandler& GetFreeHandler();

  void Dispose();

 private:
  float volume = 1;
  engine::Ptr<AudioServiceSettings> settings;
  engine::Ptr<engine::AudioMixerGroup> outputMixerGroup;
  std::vector<engine::Ref<AudioClipHandler>> handlers;  // by their ids
};

}  // namespace vantor
