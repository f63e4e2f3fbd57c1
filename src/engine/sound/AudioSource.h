#pragma once

#include "engine/motion/AnimationCurve.h"
#include "engine/scene/Component.h"
#include "engine/sound/AudioClip.h"
#include "engine/sound/AudioMixer.h"

namespace engine {

// Plays one clip, at the place of its object. It advances on the application's clock whether or not anything can be
// heard, so a sound ends in the same frame with and without a sound card.
class AudioSource : public Component {
 public:
  static void Describe(TypeBuilder& type);

  const Ptr<AudioClip>& Clip() const noexcept { return _clip; }
  // Another clip ends what plays.
  void SetClip(Ptr<AudioClip> clip);
  // None plays past every mixer.
  const Ptr<AudioMixerGroup>& Output() const noexcept { return _output; }
  void SetOutput(Ptr<AudioMixerGroup> group) { _output = std::move(group); }

  // From the beginning, or from where it was paused or set to. A source that is switched off stays silent.
  void Play() { PlayDelayed(0); }
  void PlayDelayed(float seconds);
  void Pause();
  void Stop();
  bool IsPlaying() const noexcept { return _state == State::Playing; }  // also while a delay runs
  // Seconds from the clip's beginning.
  float Time() const noexcept { return static_cast<float>(_time); }
  void SetTime(float seconds);

  void SetPlaysOnEnable(bool plays) noexcept { _playOnEnable = plays; }
  bool Loop() const noexcept { return _loop; }
  void SetLoop(bool loop) noexcept { _loop = loop; }
  // 0 to 256. When more sources play than can be heard, those with the lowest numbers are.
  void SetPriority(int priority) noexcept { _priority = priority; }
  float Volume() const noexcept { return _volume; }
  void SetVolume(float volume) noexcept { _volume = Clamp01(volume); }
  // Speed, and with it the pitch; at 0 the sound stands still.
  float Pitch() const noexcept { return _pitch; }
  void SetPitch(float pitch) noexcept { _pitch = pitch; }

  // 0 sounds the same everywhere, 1 comes from the object's place; what follows matters as far as it is above 0.
  void SetSpatialBlend(float blend) noexcept { _spatialBlend = Clamp01(blend); }
  // How much movement changes the pitch; 1 is natural.
  void SetDopplerLevel(float level) noexcept { _dopplerLevel = level; }
  // Degrees around the listener over which the sound is spread.
  void SetSpread(float degrees) noexcept { _spread = degrees; }
  // The share of the volume that is left at each distance. Without keys the sound is full up to the minimum distance,
  // and halves with each doubling from there to the maximum distance.
  const AnimationCurve& RolloffCurve() const noexcept { return _rolloff; }
  void SetRolloffCurve(AnimationCurve curve) { _rolloff = std::move(curve); }
  void SetMinDistance(float distance) noexcept { _minDistance = distance; }
  void SetMaxDistance(float distance) noexcept { _maxDistance = distance; }

  void OnEnable() override;
  void OnDisable() override;

 private:
  friend class AudioDevice;
  enum class State { Stopped, Paused, Playing };

  float VolumeAt(float distance) const;
  void Advance(double seconds);
  void Move(Vector3 place, double seconds);
  void Jump(double time);

  Ptr<AudioClip> _clip;
  Ptr<AudioMixerGroup> _output;
  Ptr<AudioMixer> _mixer;  // authored sources name their group in it
  std::string _group;
  bool _playOnEnable = false, _loop = false;
  int _priority = 128;
  float _volume = 1, _pitch = 1;
  float _spatialBlend = 0, _dopplerLevel = 1, _spread = 0, _minDistance = 1, _maxDistance = 500;
  AnimationCurve _rolloff;

  State _state = State::Stopped;
  double _time = 0, _delay = 0;

  // The device's notes on a playing source.
  int _voice = -1;
  double _jumpedTo = 0;  // where it began, or was set to
  bool _jumped = false;  // since the voice began
  Vector3 _place;        // seen from the listener
  float _distance = -1;  // from the listener in the last frame; below 0 before the first
  float _doppler = 1;
};

}  // namespace engine
