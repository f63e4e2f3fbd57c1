/*
 * Plays a sound effect through an AudioSource on its own object and becomes free again when it is
 * over. Play copies the settings of the clip's data to the source, then starts the clip at once if
 * it is loaded, or asks for it and starts it in the callback. OnFrame measures the time and moves
 * the object after the one it follows. ResetHandler is the one place that ends a play and clears
 * _isBusy.
 */
#include "ui/sound/AudioClipHandler.h"

#include <limits>

#include "assets/address/AddressableAssetsUtility.h"
#include "engine/base/App.h"
#include "engine/base/Random.h"
#include "engine/types/Describe.h"

namespace vantor {

using namespace engine;

namespace {

constexpr float kRest = 0.1f;  // seconds that a sound gets to ring out

}  // namespace

void AudioClipHandler::Describe(TypeBuilder& type) {
  type.Class<AudioClipHandler>("Zelkor.Audio.AudioClipHandler").Base<Component>();
}

AudioSource& AudioClipHandler::GetAudioSource() {
  // A source that is already on the object is preferred to a new one.
  if (!_source) _source = Get<AudioSource>();
  if (!_source) _source = &Owner().Add<AudioSource>();
  return *_source;
}

void AudioClipHandler::Play(const Ref<AudioClipData>& data, const SfxOptions& options) {
  // With a chance of 30, a draw of 45 returns here. This comes before ResetHandler, so a sound
  // that still plays goes on.
  if (data->ChanceToTrigger < static_cast<float>(SharedRandom().Range(0, 100))) return;
  ResetHandler();
  _data = data;
  _isBusy = true;
  _elapsed = 0;
  // The length isn't known before Start, so OnFrame can't end the play while the clip loads.
  _duration = std::numeric_limits<float>::infinity();
  _toFollow = options.toFollow;
  SetName(data->ClipId);
  if (options.at) Transform().SetPosition(*options.at);
  // Comes second, so the followed object's place wins over options.at.
  if (_toFollow) Transform().SetPosition(_toFollow->Position());

  AudioSource& source = GetAudioSource();
  source.SetLoop(data->Loop);
  source.SetPriority(data->Priority);
  source.SetVolume(data->Volume * options.volumeModifier);
  source.SetPitch(data->Pitch);
  source.SetSpatialBlend(data->SpatialBlend);
  source.SetDopplerLevel(data->DopplerLevel3D);
  source.SetSpread(data->Spread3D);
  source.SetMinDistance(data->MinDistance3D);
  source.SetMaxDistance(data->MaxDistance3D);
  if (source.RolloffCurve() != data->VolumeCurve3D) source.SetRolloffCurve(data->VolumeCurve3D);

  if (const Ptr<AudioClip> clip = data->LoadedClip()) {
    Start(clip);
  } else {
    Load();
  }
}

void AudioClipHandler::Load() {
  const Ref<SceneObject> requester = SceneObject::Create("audioRequester", &Transform());
  _requester = requester;
  AddressableAssetsUtility::LoadAsset<AudioClip>(_data->ReferencedClip, requester,
                                                 [self = Ref(this), requester](const Ptr<AudioClip>& clip) {
                                                   // By now the handler may play something else, which has another
                                                   // requester or none.
                                                   if (self && self->_requester == requester) self->Start(clip);
                                                 });
}

void AudioClipHandler::Start(Ptr<AudioClip> clip) {
  // Without a clip the play ends here, which makes the handler free again.
  if (!clip || !_data) return ResetHandler();
  Owner().SetActive(true);
  _elapsed = 0;
  // A clip of 2 seconds gives 2.1.
  _duration = static_cast<float>(clip->Length()) + kRest;
  AudioSource& source = GetAudioSource();
  source.SetClip(std::move(clip));
  source.PlayDelayed(_data->DelayToTrigger);
}

void AudioClipHandler::OnFrame() {
  if (!_isBusy) return;
  _elapsed += Time().unscaledDelta;  // sounds go on at their speed whatever the game does
  // A loop has no end in time; it lasts until ResetHandler or another play.
  if (_elapsed >= _duration && !GetAudioSource().Loop()) return ResetHandler();
  if (_toFollow) Transform().SetPosition(_toFollow->Position());
}

void AudioClipHandler::ResetHandler() {
  // Lets Play call this without asking whether something still plays.
  if (!_isBusy) return;
  _isBusy = false;
  _data = {};
  _toFollow = {};
  GetAudioSource().SetClip({});
  Transform().SetLocalPosition({});
  Destroy(std::exchange(_requester, {}));
  Owner().SetActive(false);
}

void AudioClipHandler::UpdateVolume(float newVolume) {
  if (_data) GetAudioSource().SetVolume(_data->Volume * newVolume);
}

}  // namespace vantor
