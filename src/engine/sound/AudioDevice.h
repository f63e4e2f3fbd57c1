#pragma once

#include <limits>
#include <memory>
#include <vector>

#include "engine/base/Event.h"
#include "engine/base/Math.h"

namespace engine {

class AudioClip;
class AudioListener;
class AudioOutput;
class AudioSource;

// All playing sources, and what is heard of them. Until somebody gives it an output it is silent, and costs next to
// nothing.
class AudioDevice {
 public:
  static AudioDevice& Current();
  AudioDevice();
  ~AudioDevice();

  // Plays on the machine's sound card from now on. Where there is none, which is no error, it answers false and goes on
  // looking for one.
  bool OpenCard();
  void SetOutput(std::unique_ptr<AudioOutput> output);
  AudioOutput* Output() const noexcept { return _output.get(); }

  // How many sources can be heard at once.
  void SetVoiceLimit(int voices) noexcept { _voiceLimit = voices; }

  // How many sources play one of these clips, and how many of them have only just begun, or wait for it.
  struct Playing {
    int all = 0, beginning = 0;
  };
  Playing CountPlaying(const std::vector<Ptr<AudioClip>>& clips) const;

  // A source began to play, heard or not.
  Event<void(const AudioSource&)> Started;

 private:
  friend class AudioListener;
  friend class AudioSource;
  struct Heard {
    AudioSource* source;
    float gain;
  };

  void Add(AudioSource& source);
  void Remove(AudioSource& source);
  void Advance();
  void SetPaused(bool paused);
  void Update();
  void Sound(AudioSource& source, float gain);
  void Silence(AudioSource& source);

  static constexpr double kNever = std::numeric_limits<double>::infinity();

  std::unique_ptr<AudioOutput> _output;
  double _tryAgainAt = kNever;  // to open a sound card
  double _time, _elapsed = 0;   // of the present frame
  bool _paused = false;
  int _voiceLimit = 32;
  std::vector<AudioSource*> _playing;
  std::vector<AudioListener*> _listeners;
  std::vector<Heard> _heard;  // kept for its memory
};

}  // namespace engine
