/*
 * Looks up a clip, hands it to the first idle handler of a pool and answers that handler's id. Ids
 * are positions in the list of handlers, which only grows until Dispose empties it, so an id keeps
 * meaning the same handler. Stopping and volume changes find the handler by that id. The handlers
 * sit on scene objects that are kept forever, so the player has to destroy them itself.
 */
#include "ui/sound/SfxPlayer.h"

#include <algorithm>

#include "core/log/ZelLog.h"
#include "engine/scene/Scene.h"
#include "ui/sound/AudioClipHandler.h"
#include "ui/sound/AudioVolume.h"

namespace vantor {

using namespace engine;

namespace {

constexpr int kHandlersAtStart = 10;

}  // namespace

SfxPlayer::SfxPlayer(Ptr<AudioServiceSettings> settings, Ptr<AudioMixerGroup> outputMixerGroup)
    : settings(std::move(settings)), outputMixerGroup(std::move(outputMixerGroup)) {
  // Made ahead, so that up to ten overlapping sounds need no new scene objects.
  for (int i = 0; i < kHandlersAtStart; ++i) CreateHandler();
}

void SfxPlayer::SetVolume(float value) { volume = kSfxVolume.Set(value, outputMixerGroup); }

// --- the pool ---

AudioClipHandler& SfxPlayer::CreateHandler() {
  const Ref<SceneObject> object = SceneObject::Create("sfx_handler");
  SceneWorld::Current().KeepForever(*object);
  AudioClipHandler& handler = object->Add<AudioClipHandler>();
  // Taken before the handler joins the list, so that the id equals its index there.
  handler.Id = static_cast<int>(handlers.size());
  handler.SetOutput(outputMixerGroup);
  handlers.emplace_back(&handler);
  return handler;
}

AudioClipHandler& SfxPlayer::GetFreeHandler() {
  // Empty entries are passed over but stay in the list, since removing one would shift the ids
  // behind it.
  const auto free = std::ranges::find_if(handlers, [](const auto& handler) { return handler && !handler->IsBusy(); });
  return free != handlers.end() ? **free : CreateHandler();
}

Ref<AudioClipHandler> SfxPlayer::GetAudioClipHandlerById(int handlerId) const {
  // A negative id becomes a huge index, so one comparison turns away both -1 and ids past the end.
  const auto index = static_cast<size_t>(handlerId);
  return index < handlers.size() ? handlers[index] : nullptr;
}

void SfxPlayer::Dispose() {
  // The list is emptied first, so a second Dispose finds nothing to destroy.
  for (const auto& handler : std::exchange(handlers, {})) {
    if (handler) Destroy(Ref(&handler->Owner()));
  }
}

// --- playing ---

Ref<AudioClipData> SfxPlayer::GetClipToPlay(const ClipId& clipId) const {
  const Ref<AudioClipData> data = settings->GetClipById(clipId);
  if (!data) ZelLog::Error("Clip not found : " + clipId.Id);
  return data;
}

int SfxPlayer::Play(const ClipId& clipId, const SfxOptions& options) {
  const Ref<AudioClipData> data = GetClipToPlay(clipId);
  // Checked before a handler is sought, so unknown clips never make the pool grow.
  if (!data) return -1;
  AudioClipHandler& handler = GetFreeHandler();
  handler.Play(data, options);
  return handler.Id;
}

int SfxPlayer::PlayGroup(std::string_view groupId, const SfxOptions& options) {
  // A group without a valid clip gives -1 here, before Play could log an error.
  const ClipId& clipId = GetClipByGroupId(groupId);
  return clipId.IsValid() ? Play(clipId, options) : -1;
}

void SfxPlayer::StopPlaying(int id) {
  if (const auto handler = GetAudioClipHandlerById(id)) StopPlaying(*handler);
}
void SfxPlayer::StopPlaying(AudioClipHandler& handler) { handler.ResetHandler(); }
void SfxPlayer::StopPlayingAll() {
  for (const auto& handler : handlers) {
    if (handler) StopPlaying(*handler);
  }
}

void SfxPlayer::UpdatePlayingClipVolume(int id, float newVolume) {
  // A volume of 0 doesn't reach the source as 0: for a clip at half volume, SfxPlayerTest finds
  // 0.00005.
  if (const auto handler = GetAudioClipHandlerById(id)) handler->UpdateVolume(kSfxVolume.Possible(newVolume));
}

}  // namespace vantor
