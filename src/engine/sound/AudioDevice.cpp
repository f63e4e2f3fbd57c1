/*
 * Keeps the list of playing sources and matches the voices of the output to it in every frame.
 * Advance, at the input stage, moves the sources on by the application's clock and drops those
 * that have ended; Update, at the rendering stage, works out how loud the rest are and gives
 * voices to the most important. What plays therefore doesn't depend on an output. A source's
 * _voice is its voice in the present output, or -1 for none, and has to be reset whenever that
 * voice or output goes.
 */
#include "engine/sound/AudioDevice.h"

#include <algorithm>

#include "engine/base/App.h"
#include "engine/scene/Transform.h"
#include "engine/sound/AudioListener.h"
#include "engine/sound/AudioOutput.h"
#include "engine/sound/AudioSource.h"

namespace engine {

namespace {

constexpr float kInaudible = 0.0001f;  // -80 dB
constexpr double kLate = 2;            // seconds
constexpr double kBetweenTries = 5;    // seconds

}  // namespace

AudioDevice& AudioDevice::Current() { return App::Current().Static<AudioDevice>(); }

AudioDevice::AudioDevice() : _time(Time().unscaledTime) {
  App& app = App::Current();
  app.On(Stage::Input, [this] { Advance(); });
  app.On(Stage::Rendering, [this] { Update(); });
  app.PauseChanged.Add([this](bool paused) { SetPaused(paused); });
}

// Defined here because the header only declares AudioOutput, and the unique_ptr needs the whole
// type to delete it.
AudioDevice::~AudioDevice() = default;

bool AudioDevice::OpenCard() {
  SetOutput(AudioOutput::OpenCard());
  _tryAgainAt = _output ? kNever : _time + kBetweenTries;
  return _output != nullptr;
}

void AudioDevice::SetOutput(std::unique_ptr<AudioOutput> output) {
  // The numbers mean nothing to another output. As _jumped isn't touched, a source that was
  // sounding goes on from its present time.
  for (AudioSource* source : _playing) source->_voice = -1;
  _output = std::move(output);
  if (_output) _output->SetPaused(_paused);
}

void AudioDevice::SetPaused(bool paused) {
  _paused = paused;
  if (_output) _output->SetPaused(paused);
}

void AudioDevice::Add(AudioSource& source) { _playing.push_back(&source); }

void AudioDevice::Remove(AudioSource& source) {
  std::erase(_playing, &source);
  Silence(source);
}

AudioDevice::Playing AudioDevice::CountPlaying(const std::vector<Ptr<AudioClip>>& clips) const {
  Playing count;
  for (const AudioSource* source : _playing) {
    if (std::find(clips.begin(), clips.end(), source->Clip()) == clips.end()) continue;
    ++count.all;
    count.beginning += source->Time() == 0;
  }
  return count;
}

void AudioDevice::Silence(AudioSource& source) {
  if (source._voice >= 0) _output->Stop(source._voice);
  source._voice = -1;
}

void AudioDevice::Advance() {
  // Taken before the check for a pause, so that paused time is used up and not made good
  // afterwards.
  _elapsed = Time().unscaledTime - std::exchange(_time, Time().unscaledTime);
  if (_paused) return;
  std::erase_if(_playing, [this](AudioSource* source) {
    source->Advance(_elapsed);
    if (source->IsPlaying()) return false;
    // The card is a little behind: the voice plays what is left.
    if (source->_voice >= 0) _output->LetEnd(source->_voice);
    source->_voice = -1;
    return true;
  });
}

void AudioDevice::Update() {
  // A sound card that isn't there, or what stands between it and the program, may still come.
  if (_time >= _tryAgainAt || (_output && !_output->IsConnected())) OpenCard();
  // The last listener in the list counts. Without one, places are taken as if it stood unturned at
  // the origin.
  const Transform* listener = _listeners.empty() ? nullptr : &_listeners.back()->Transform();
  _heard.clear();
  for (AudioSource* source : _playing) {
    float gain = source->_volume * (source->_output ? source->_output->Gain() : 1);
    if (source->_spatialBlend > 0) {
      const Vector3 place = source->Transform().Position();
      source->Move(listener != nullptr ? listener->Rotation().Inverse() * (place - listener->Position()) : place,
                   _elapsed);
      // Half blended, a distance volume of 0.5 gives 0.75.
      gain *= Lerp(1.0f, source->VolumeAt(source->_distance), source->_spatialBlend);
    }
    if (source->_delay <= 0 && source->_pitch > 0 && gain > kInaudible) {
      _heard.push_back({source, gain});
    } else {
      // Loses only its voice. It stays in _playing, its time goes on, and it can be heard again
      // later from there.
      Silence(*source);
    }
  }
  if (!_output) return;

  const auto limit = static_cast<size_t>(std::max(_voiceLimit, 0));
  if (_heard.size() > limit) {
    const auto rest = _heard.begin() + static_cast<std::ptrdiff_t>(limit);
    // Only splits the list: the first `limit` entries are the ones to keep, in no certain order. A
    // lower priority number wins, then the greater gain.
    std::nth_element(_heard.begin(), rest, _heard.end(), [](const Heard& a, const Heard& b) {
      return a.source->_priority != b.source->_priority ? a.source->_priority < b.source->_priority : a.gain > b.gain;
    });
    for (auto heard = rest; heard != _heard.end(); ++heard) Silence(*heard->source);
    _heard.erase(rest, _heard.end());
  }
  _output->BeginChanges();
  for (const Heard& heard : _heard) Sound(*heard.source, heard.gain);
  _output->EndChanges();
}

void AudioDevice::Sound(AudioSource& source, float gain) {
  const VoiceSettings settings{.gain = gain,
                               .pitch = source._pitch * source._doppler,
                               .loop = source._loop,
                               .place = source._place,
                               .spatialBlend = source._spatialBlend,
                               .spread = source._spread};
  // A voice can't be moved to another time by Change, so after a jump it ends and a new one
  // starts.
  if (source._jumped) Silence(source);
  if (source._voice >= 0) return _output->Change(source._voice, settings);
  // Music whose samples come a little late is still heard from its beginning.
  const bool late = source._jumped && source._time - source._jumpedTo < kLate;
  source._voice = _output->Start(source._clip, late ? source._jumpedTo : source._time, settings);
  // Where no voice was given, the jump stays noted and the next frame tries again.
  if (source._voice >= 0) source._jumped = false;
}

}  // namespace engine
