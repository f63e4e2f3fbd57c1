/*
 * Keeps the time of one sound by itself, apart from the voice that may play it. PlayDelayed enters
 * the source with the device, Pause takes it out, and Stop is a pause that also rewinds. Move
 * derives the Doppler factor from the change in distance, and Advance multiplies it into the
 * speed. Advance needs a clip, which holds because PlayDelayed refuses to start without one and
 * SetClip stops the source first.
 */
#include "engine/sound/AudioSource.h"

#include <algorithm>
#include <cmath>

#include "engine/base/LogConsole.h"
#include "engine/sound/AudioDevice.h"
#include "engine/types/Describe.h"

namespace engine {

namespace {

constexpr double kTolerance = 1e-6;  // seconds; what many frame times add up to isn't exact
constexpr float kSpeedOfSound = 343;

}  // namespace

void AudioSource::Describe(TypeBuilder& type) {
  type.Class<AudioSource>()
      .Base<Component>()
      .Field("clip", &AudioSource::_clip)
      .Field("mixer", &AudioSource::_mixer)
      .Field("group", &AudioSource::_group)
      .Field("playOnEnable", &AudioSource::_playOnEnable)
      .Field("loop", &AudioSource::_loop)
      .Field("priority", &AudioSource::_priority)
      .Field("volume", &AudioSource::_volume)
      .Field("pitch", &AudioSource::_pitch)
      .Field("spatialBlend", &AudioSource::_spatialBlend)
      .Field("dopplerLevel", &AudioSource::_dopplerLevel)
      .Field("spread", &AudioSource::_spread)
      .Field("minDistance", &AudioSource::_minDistance)
      .Field("maxDistance", &AudioSource::_maxDistance)
      .Field("rolloff", &AudioSource::_rolloff);
}

void AudioSource::OnEnable() {
  // An output that was set from code wins over the authored group.
  if (_mixer && !_output) {
    const auto groups = _mixer->FindGroups(_group);
    if (!groups.empty()) _output = groups.front();
  }
  if (_playOnEnable) Play();
}

void AudioSource::OnDisable() { Stop(); }

void AudioSource::SetClip(Ptr<AudioClip> clip) {
  if (clip == _clip) return;
  Stop();
  _clip = std::move(clip);
}

void AudioSource::PlayDelayed(float seconds) {
  if (!_clip) return;
  if (!IsActiveAndEnabled()) return LogWarning("A sound source that is switched off can't play.", InstanceId());
  // A source that already plays begins anew; a paused one goes on, and a stopped one starts at 0
  // or where SetTime put it.
  Jump(IsPlaying() ? 0 : _time);
  _delay = std::max(seconds, 0.0f);
  // Only a source that isn't playing is added, so the device doesn't get it twice.
  if (!IsPlaying()) {
    _state = State::Playing;
    _distance = -1;
    _doppler = 1;
    AudioDevice::Current().Add(*this);
  }
  AudioDevice::Current().Started.Raise(*this);
}

void AudioSource::Pause() {
  if (!IsPlaying()) return;
  _state = State::Paused;
  AudioDevice::Current().Remove(*this);
}

void AudioSource::Stop() {
  Pause();
  _state = State::Stopped;
  _time = 0;
}

void AudioSource::SetTime(float seconds) {
  Jump(std::clamp(static_cast<double>(seconds), 0.0, _clip ? _clip->Length() : 0.0));
}

void AudioSource::Jump(double time) {
  _time = _jumpedTo = time;
  _jumped = true;
}

void AudioSource::Advance(double seconds) {
  if (_delay > 0) {
    _delay -= seconds;
    if (_delay > kTolerance) return;
    // What is left of the frame after the delay counts for the sound: a delay of 0.01 s in a frame
    // of 0.016 s leaves 0.006 s.
    seconds = std::exchange(_delay, 0) * -1;
  }
  _time += seconds * std::max(_pitch, 0.0f) * _doppler;
  const double length = _clip->Length();
  if (_time < length - kTolerance) return;
  if (_loop && length > 0) {
    // Keeps the overshoot, so loops don't drift: 2.5 s in a clip of 2 s becomes 0.5.
    _time = std::fmod(_time, length);
  } else {
    _state = State::Stopped;
    _time = 0;
  }
}

void AudioSource::Move(Vector3 place, double seconds) {
  _place = place;
  const float distance = place.Length();
  const float speed = _distance >= 0 && seconds > 0 ? (distance - _distance) / static_cast<float>(seconds) : 0;
  _distance = distance;
  // Whatever is that fast didn't move but was put elsewhere.
  const bool moved = std::abs(speed) < kSpeedOfSound / 2;
  // Going away at 34.3 units a second gives 343 / 377.3, about 0.91, at full blend and level 1.
  // Coming closer makes the speed negative and the factor greater than 1.
  _doppler = moved ? Lerp(1.0f, kSpeedOfSound / (kSpeedOfSound + speed * _dopplerLevel), _spatialBlend) : 1;
}

float AudioSource::VolumeAt(float distance) const {
  if (!_rolloff.IsEmpty()) return Clamp01(_rolloff.Evaluate(distance));
  // Never 0, since it is divided by below. With distances of 1 and 500, a sound at 2 keeps 0.5, at
  // 4 it keeps 0.25, and from 500 on it stays at 0.002.
  const float full = std::max(_minDistance, 0.001f);
  return full / std::clamp(distance, full, std::max(_maxDistance, full));
}

}  // namespace engine
