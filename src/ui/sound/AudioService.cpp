/*
 * Starts and ends the audio players and passes calls on to them. AsyncInit links the settings
 * asset with the service, creates the object whose runner the music player is given, finds the
 * mixer groups and then builds both players. Without players the playing calls do nothing, and the
 * volume calls work on the stored values. ResetService takes down the link first, then the
 * players, and the runner last.
 */
#include "ui/sound/AudioService.h"

#include "engine/base/App.h"
#include "engine/scene/Scene.h"
#include "engine/types/Describe.h"
#include "ui/sound/AudioServiceSettings.h"
#include "ui/sound/AudioVolume.h"
#include "ui/sound/MusicPlayer.h"
#include "ui/sound/SfxPlayer.h"

namespace vantor {

using namespace engine;

void AudioService::Describe(TypeBuilder& type) {
  type.Class<AudioService>("Zelkor.Audio.AudioService").Base<IService>();
}

void AudioService::UpdateRunner::Describe(TypeBuilder& type) {
  type.Class<UpdateRunner>("Zelkor.Audio.AudioService.UpdateRunner").Base<Component>();
}

void AudioService::UpdateRunner::OnFrame() { OnUpdate(Time().delta); }

AudioService::AudioService() = default;
AudioService::~AudioService() = default;

// --- start and reset ---

Task<ServiceInitializationResponse> AudioService::AsyncInit() {
  config = AudioServiceSettings::Instance();
  if (!config) co_return {ServiceStatus::FAILURE, "Config not found"};
  // Has to come before SetAudioService, because Reset clears that link. It also unloads the
  // categories that are still loaded.
  config->Reset();
  config->SetAudioService(Ref(this));
  const Ref<SceneObject> updater = SceneObject::Create("AudioServiceUpdater");
  // Keeps the runner through changes of scene.
  SceneWorld::Current().KeepForever(*updater);
  updateRunner = &updater->Add<UpdateRunner>();

  const auto group = [this](std::string_view name) {
    // A missing mixer and a missing group both end as null. Of several matches the first is used.
    const auto groups =
        config->OutputMixer ? config->OutputMixer->FindGroups(name) : std::vector<Ptr<AudioMixerGroup>>();
    return groups.empty() ? nullptr : groups.front();
  };
  // Read before the groups are checked, so Volume() has the stored value even when no players are
  // built.
  volume = kMasterVolume.Stored();
  const Ptr<AudioMixerGroup> music = group("Music"), sfx = group("SFX");
  // Without the group Music the service counts as started, only without players. Once Music is
  // there, a missing SFX or Master is a failure.
  if (!music) co_return ServiceInitializationResponse::Success;
  masterGroup = group("Master");
  if (!sfx || !masterGroup) co_return {ServiceStatus::FAILURE, "The output mixer lacks the group SFX or Master"};
  sfxPlayer = New<SfxPlayer>(config, sfx);
  musicPlayer = New<MusicPlayer>(config, updateRunner, music);
  // Hands the stored value to masterGroup, which must be set by now. The next two calls go through
  // the new players.
  SetVolume(volume);
  SetSfxVolume(kSfxVolume.Stored());
  SetMusicVolume(kMusicVolume.Stored());
  // Fills the lookups by id, and throws if two groups share one.
  config->InitializedSettings();
  co_return ServiceInitializationResponse::Success;
}

void AudioService::ResetService() {
  if (config) config->SetAudioService({});
  // The member is already empty when Dispose runs, so a call that comes in meanwhile finds no
  // player.
  if (const auto player = std::exchange(sfxPlayer, {})) player->Dispose();
  if (const auto player = std::exchange(musicPlayer, {})) player->Dispose();
  Destroy(Ref<Component>(updateRunner));
}

// --- volumes ---

void AudioService::SetVolume(float value) { volume = kMasterVolume.Set(value, masterGroup); }

float AudioService::MusicVolume() const { return musicPlayer ? musicPlayer->Volume() : kMusicVolume.Stored(); }
void AudioService::SetMusicVolume(float value) {
  if (musicPlayer) return musicPlayer->SetVolume(value);
  kMusicVolume.Set(value, {});
}

float AudioService::SfxVolume() const { return sfxPlayer ? sfxPlayer->Volume() : kSfxVolume.Stored(); }
void AudioService::SetSfxVolume(float value) {
  if (sfxPlayer) return sfxPlayer->SetVolume(value);
  kSfxVolume.Set(value, {});
}

// --- playing ---

void AudioService::PlayMusic(const ClipId& clipId, float fadeInSeconds) {
  if (musicPlayer) musicPlayer->Play(clipId, fadeInSeconds);
}
void AudioService::StopMusic(float fadeOutSeconds) {
  if (musicPlayer) musicPlayer->Stop(fadeOutSeconds);
}
void AudioService::CrossFadeMusic(const ClipId& clipId, float duration) {
  if (musicPlayer) musicPlayer->CrossFade(clipId, duration);
}

int AudioService::PlaySfx(const ClipId& clipId, const SfxOptions& options) {
  return sfxPlayer ? sfxPlayer->Play(clipId, options) : -1;
}
int AudioService::PlayGroupSfx(std::string_view groupId, const SfxOptions& options) {
  return sfxPlayer ? sfxPlayer->PlayGroup(groupId, options) : -1;
}
void AudioService::StopPlayingSfx(int id) {
  if (sfxPlayer) sfxPlayer->StopPlaying(id);
}
void AudioService::StopPlayingAllSfx() {
  if (sfxPlayer) sfxPlayer->StopPlayingAll();
}
void AudioService::UpdatePlayingClipVolume(int id, float newVolume) {
  if (sfxPlayer) sfxPlayer->UpdatePlayingClipVolume(id, newVolume);
}

void AudioService::LoadClipsForCategory(std::string_view categoryId, std::function<void()> onLoaded) {
  if (config) return config->LoadClipsForCategory(categoryId, std::move(onLoaded));
  // Without settings nothing gets loaded, but the callback still runs, so a caller that waits for
  // it can go on.
  if (onLoaded) onLoaded();
}
void AudioService::UnloadClipsForCategory(std::string_view categoryId) {
  if (config) config->UnloadClipsForCategory(categoryId);
}

}  // namespace vantor
