#pragma once

#include "core/services/Service.h"
#include "engine/scene/Component.h"
#include "ui/sound/ClipId.h"
#include "ui/sound/SfxOptions.h"

namespace engine {
class AudioMixerGroup;
}

namespace vantor {

class AudioServiceSettings;
class MusicPlayer;
class SfxPlayer;

// Plays the sounds of the settings asset "ZelkorServices/Audio/Audio service" by their ids:
//
//   service->PlaySfx({"Coins"});
//
// Without a mixer there are no players: nothing is heard, and volumes are only stored.
class AudioService : public engine::Shared, public IService {
 public:
  static void Describe(engine::TypeBuilder& type);
  AudioService();
  ~AudioService() override;

  engine::Task<ServiceInitializationResponse> AsyncInit() override;
  void ResetService() override;

  // None without a mixer.
  const engine::Ptr<MusicPlayer>& Music() const noexcept { return musicPlayer; }
  const engine::Ptr<SfxPlayer>& Sfx() const noexcept { return sfxPlayer; }

  // From silence to 1; they last from one start of the program to the next.
  float Volume() const noexcept { return volume; }
  void SetVolume(float volume);
  float MusicVolume() const;
  void SetMusicVolume(float volume);
  float SfxVolume() const;
  void SetSfxVolume(float volume);

  // One piece of music at a time. Times are seconds.
  void PlayMusic(const ClipId& clipId, float fadeInSeconds);
  void StopMusic(float fadeOutSeconds);
  void CrossFadeMusic(const ClipId& clipId, float duration);

  // They answer a number by which the sound can be stopped until it ends, or -1.
  int PlaySfx(const ClipId& clipId, const SfxOptions& options = {});
  int PlayGroupSfx(std::string_view groupId, const SfxOptions& options = {});  // one of the group's clips
  void StopPlayingSfx(int id);
  void StopPlayingAllSfx();
  void UpdatePlayingClipVolume(int id, float newVolume);

  // See AudioServiceSettings.
  void LoadClipsForCategory(std::string_view categoryId, std::function<void()> onLoaded = {});
  void UnloadClipsForCategory(std::string_view categoryId);

  class UpdateRunner;

 private:
  float volume = 1;
  engine::Ptr<MusicPlayer> musicPlayer;
  engine::Ptr<SfxPlayer> sfxPlayer;
  engine::Ptr<AudioServiceSettings> config;
  engine::Ptr<engine::AudioMixerGroup> masterGroup;
  engine::Ref<UpdateRunner> updateRunner;
};

// Lives as long as the service runs, through all scenes, for what takes several frames.
class AudioService::UpdateRunner : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder& type);

  std::function<void(float)> OnUpdate = [](float) {};  // in each frame, with its time
  std::function<void()> OnDestroyed = [] {};

  void OnFrame() override;
  void OnDestroy() override { OnDestroyed(); }
};

}  // namespace vantor
