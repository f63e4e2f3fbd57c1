/*
 * Plays one piece of music at a time on a source of its own, with fades. Play loads the clip
 * through a requester object, and the callback starts the source when the clip arrives. Fades are
 * routines that first wait for that load and then change the volume frame by frame. Starting one
 * stops those before it, so that two don't work on the same volume. EndMusic takes back clip,
 * requester and loading state together, whether a fade, a new clip or Dispose asks for it.
 */
#include "ui/sound/MusicPlayer.h"

#include "assets/address/AddressableAssetsUtility.h"
#include "core/log/ZelLog.h"
#include "engine/base/App.h"
#include "engine/scene/Scene.h"
#include "ui/sound/AudioVolume.h"

namespace vantor {

using namespace engine;

MusicPlayer::MusicPlayer(Ptr<AudioServiceSettings> settings, Ref<AudioService::UpdateRunner> updateRunner,
                         Ptr<AudioMixerGroup> outputMixerGroup)
    : settings(std::move(settings)),
      updateRunner(std::move(updateRunner)),
      outputMixerGroup(std::move(outputMixerGroup)) {
  const Ref<SceneObject> object = SceneObject::Create("MusicPlayer");
  SceneWorld::Current().KeepForever(*object);
  source = &object->Add<AudioSource>();
  // The parameter of the same name has been moved from, so the member has to be named through
  // this.
  source->SetOutput(this->outputMixerGroup);
}

void MusicPlayer::SetVolume(float value) { volume = kMusicVolume.Set(value, outputMixerGroup); }

void MusicPlayer::Play(const ClipId& clipId) {
  if (playingClip) {
    // Asking for the clip that is playing lets it go on instead of starting it from the beginning.
    if (playingClip->ClipId == clipId.Id && IsPlaying()) return;
    EndMusic();
  }
  const Ref<AudioClipData> data = settings->GetClipById(clipId);
  // Music that was playing before has ended by now, so an unknown id leaves silence.
  if (!data) return ZelLog::Error("Clip not found: " + clipId.Id);
  if (!source) return;
  playingClip = data;
  // This and the requester are set before the load is asked for, because the callback relies on
  // both.
  _isLoading = true;
  const Ref<SceneObject> loader = SceneObject::Create("audioRequester");
  SceneWorld::Current().KeepForever(*loader);
  requester = loader;
  AddressableAssetsUtility::LoadAsset<AudioClip>(data->ReferencedClip, loader,
                                                 [self = Ref(this), loader](const Ptr<AudioClip>& clip) {
                                                   // By now other music may be wanted, which has another requester, or
                                                   // none.
                                                   if (!self || self->requester != loader) return;
                                                   // Cleared for a failed load too, as the fades would
                                                   // otherwise wait for it without end.
                                                   self->_isLoading = false;
                                                   if (!clip || !self->source || !self->playingClip) return;
                                                   self->source->SetClip(clip);
                                                   self->source->SetLoop(self->playingClip->Loop);
                                                   self->source->SetPitch(self->playingClip->Pitch);
                                                   self->source->SetVolume(self->playingClip->Volume);
                                                   self->source->Play();
                                                 });
}

void MusicPlayer::EndMusic() {
  if (source) source->SetClip({});
  // With the requester gone, a callback that still arrives for the old clip no longer matches and
  // is ignored.
  Destroy(std::exchange(requester, {}));
  playingClip = {};
  _isLoading = false;
}

void MusicPlayer::Play(const ClipId& clipId, float fadeInSeconds) {
  Play(clipId);
  if (!updateRunner) return;
  // An earlier fade out would go on to lower the new music and end it.
  updateRunner->StopAllRoutines();
  Run(&FadeIn, fadeInSeconds).Forget();
}

void MusicPlayer::Stop(float fadeOutTime) {
  if (!updateRunner) return;
  updateRunner->StopAllRoutines();
  Run(&FadeOut, fadeOutTime).Forget();
}

void MusicPlayer::CrossFade(const ClipId& clipId, float duration) {
  if (!updateRunner) return;
  if (!playingClip) return Play(clipId, duration);
  updateRunner->StopAllRoutines();
  // The fade just stopped may have left the volume anywhere below its full value, so it is put
  // back.
  if (playingClip->ClipId == clipId.Id && IsPlaying()) return source->SetVolume(playingClip->Volume);
  Run(&CrossFadeTo, clipId, duration).Forget();
}

void MusicPlayer::UpdateSourceTimer(float time) {
  if (source) source->SetTime(time);
}

void MusicPlayer::Dispose() {
  // Routines stop first, so none of them goes on with the music or the source that are taken away
  // next.
  if (updateRunner) updateRunner->StopAllRoutines();
  EndMusic();
  if (source) Destroy(Ref(&source->Owner()));
}

// --- routines ---

// Until the music is heard, or it is clear that it won't be.
Task<> MusicPlayer::WaitForSource(Ptr<MusicPlayer> player) {
  while (player->source && player->_isLoading) co_await NextFrame();
}

Task<> MusicPlayer::FadeIn(Ptr<MusicPlayer> player, float duration) {
  co_await player->Run(&WaitForSource);
  for (float rest = duration; rest > 0 && player->IsPlaying(); rest -= Time().delta) {
    // Rises from 0 to the clip's own volume: at 0.8 over 2 seconds, with 0.5 left, it is 0.8 * (1
    // - 0.25) = 0.6. A duration of 0 skips the loop and with it the division.
    player->source->SetVolume(player->playingClip->Volume * (1 - rest / duration));
    co_await NextFrame();
  }
  // The last step of the loop falls short of the full volume, since it runs with some time left.
  if (player->IsPlaying()) player->source->SetVolume(player->playingClip->Volume);
}

Task<> MusicPlayer::FadeOut(Ptr<MusicPlayer> player, float duration) {
  co_await player->Run(&WaitForSource);
  for (float rest = duration; rest > 0 && player->IsPlaying(); rest -= Time().delta) {
    // Falls in proportion to the time left: 0.8 over 2 seconds is down to 0.2 with 0.5 left.
    player->source->SetVolume(player->playingClip->Volume * rest / duration);
    co_await NextFrame();
  }
  // Also reached when the duration is 0 or the clip failed to load, so that the player is free for
  // the next one.
  player->EndMusic();
}

// Takes the id by value, because the routine outlives the call that started it. Each half of the
// duration goes to one fade, so 3 seconds give 1.5 out and 1.5 in, with the loading of the new
// clip in between.
Task<> MusicPlayer::CrossFadeTo(Ptr<MusicPlayer> player, ClipId clipId, float duration) {
  co_await player->Run(&FadeOut, duration / 2);
  // The overload without a fade is needed here: the other one stops the routines, and this is one
  // of them.
  player->Play(clipId);
  co_await player->Run(&FadeIn, duration / 2);
}

}  // namespace vantor
