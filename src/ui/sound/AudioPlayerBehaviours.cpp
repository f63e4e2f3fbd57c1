/*
 * Turns the enabling and disabling of scene objects into calls of the audio service. The base
 * class fetches the service in OnWake, and its Play checks the service and the sound before
 * DoPlay, so that DoPlay and PlaySfx can use both unchecked. Sound effects keep the number of
 * their sound for Stop and SetVolume, while music compares the id of the current music with its
 * own. The music component also does so in OnFrame, to switch its object off when its part is
 * over.
 */
#include "ui/sound/AudioPlayerBehaviours.h"

#include "core/log/ZelLog.h"
#include "core/services/GetService.h"
#include "engine/base/App.h"
#include "engine/scene/SceneObject.h"
#include "engine/types/Describe.h"
#include "ui/sound/MusicPlayer.h"

namespace vantor {

using namespace engine;

void AAudioPlayerBehaviour::Describe(TypeBuilder& type) {
  type.Class<AAudioPlayerBehaviour>("Zelkor.Audio.AAudioPlayerBehaviour")
      .Base<Component>()
      .Field("playOnEnable", &AAudioPlayerBehaviour::playOnEnable)
      .Field("stopOnDisable", &AAudioPlayerBehaviour::stopOnDisable)
      .Operation("Play", &AAudioPlayerBehaviour::Play)
      .Operation("Stop", &AAudioPlayerBehaviour::Stop);
}

void ASfxPlayerBehaviour::Describe(TypeBuilder& type) {
  type.Class<ASfxPlayerBehaviour>("Zelkor.Audio.ASfxPlayerBehaviour")
      .Base<AAudioPlayerBehaviour>()
      .Field("PlayAtThisPosition", &ASfxPlayerBehaviour::PlayAtThisPosition)
      .Field("PlayFollowingThis", &ASfxPlayerBehaviour::PlayFollowingThis)
      .Operation("UpdatePlayingClipVolume", &ASfxPlayerBehaviour::UpdatePlayingClipVolume);
}

void AudioSfxPlayerBehaviour::Describe(TypeBuilder& type) {
  type.Class<AudioSfxPlayerBehaviour>("Zelkor.Audio.AudioSfxPlayerBehaviour")
      .Base<ASfxPlayerBehaviour>()
      .Field("clipId", &AudioSfxPlayerBehaviour::clipId);
}

void AudioGroupSfxPlayerBehaviour::Describe(TypeBuilder& type) {
  type.Class<AudioGroupSfxPlayerBehaviour>("Zelkor.Audio.AudioGroupSfxPlayerBehaviour")
      .Base<ASfxPlayerBehaviour>()
      .Field("groupId", &AudioGroupSfxPlayerBehaviour::groupId);
}

void AudioMusicPlayerBehaviour::Describe(TypeBuilder& type) {
  type.Class<AudioMusicPlayerBehaviour>("Zelkor.Audio.AudioMusicPlayerBehaviour")
      .Base<AAudioPlayerBehaviour>()
      .Field("clipId", &AudioMusicPlayerBehaviour::clipId)
      .Field("nextClipId", &AudioMusicPlayerBehaviour::nextClipId)
      .Field("changeMusicCrossfadeSeconds", &AudioMusicPlayerBehaviour::changeMusicCrossfadeSeconds)
      .Field("fadeOutSeconds", &AudioMusicPlayerBehaviour::fadeOutSeconds)
      .Field("fadeInSeconds", &AudioMusicPlayerBehaviour::fadeInSeconds);
}

void AAudioPlayerBehaviour::OnWake() { audioService = TryGetService<AudioService>(); }
void AAudioPlayerBehaviour::OnEnable() {
  if (playOnEnable) Play();
}
void AAudioPlayerBehaviour::OnDisable() {
  if (stopOnDisable) Stop();
}

void AAudioPlayerBehaviour::Play() {
  // A missing service is passed over in silence, while a missing sound is logged.
  if (!audioService) return;
  if (!HasSound()) return ZEL_LOG(WARNING, "Tried to play a sound clip not set");
  DoPlay();
}

// --- sound effects ---

void ASfxPlayerBehaviour::DoPlay() {
  SfxOptions options;
  // Following wins when both flags are set.
  if (PlayFollowingThis) {
    options = Ref(&Transform());
  } else if (PlayAtThisPosition) {
    options = Transform().Position();
  }
  // Stop and SetVolume act on this latest sound, not on one that an earlier Play began.
  playingClip = PlaySfx(options);
}

void ASfxPlayerBehaviour::Stop() {
  // The number is forgotten in the same step, so a second Stop passes -1 instead of an old number.
  if (audioService) audioService->StopPlayingSfx(std::exchange(playingClip, -1));
}

void ASfxPlayerBehaviour::SetVolume(float volume) {
  localVolume = Clamp01(volume);
  if (audioService) audioService->UpdatePlayingClipVolume(playingClip, volume);
}

// --- music ---

std::string AudioMusicPlayerBehaviour::CurrentMusic() const {
  return audioService && audioService->Music() ? audioService->Music()->PlayingClipId() : std::string();
}

void AudioMusicPlayerBehaviour::DoPlay() {
  _playing = true;
  const bool isFirst = CurrentMusic().empty();
  // The same time goes to the service and into _delay, so OnFrame doesn't judge the current music
  // before the change is through.
  _delay = isFirst ? fadeInSeconds : changeMusicCrossfadeSeconds;
  isFirst ? audioService->PlayMusic(clipId, _delay) : audioService->CrossFadeMusic(clipId, _delay);
}

void AudioMusicPlayerBehaviour::Stop() {
  // Music that another component has started since is left alone.
  if (audioService && CurrentMusic() == clipId.Id) audioService->StopMusic(fadeOutSeconds);
  _playing = false;
}

void AudioMusicPlayerBehaviour::OnFrame() {
  _delay -= Time().delta;
  // After a crossfade of 2 seconds begins, the current id isn't looked at for 2 seconds, as it may
  // still be that of the old music.
  if (_delay > 0 || !_playing) return;
  if (CurrentMusic() == clipId.Id) {
    // Its own music is still current: unless it has ended and a next clip is set, the next frame
    // looks again.
    if (!nextClipId.IsValid() || !audioService->Music()->HasEnded()) return;
    audioService->PlayMusic(nextClipId, fadeInSeconds);
  }
  // Reached when other music is current, and also right after the next clip was started.
  _playing = false;
  Owner().SetActive(false);
}

}  // namespace vantor
