#pragma once

#include <memory>
#include <vector>

#include "engine/base/Math.h"
#include "engine/base/Shared.h"

namespace engine {

class AudioClip;

struct VoiceSettings {
  float gain = 1;
  float pitch = 1;
  bool loop = false;
  Vector3 place;  // seen from the listener
  float spatialBlend = 0;
  float spread = 0;  // degrees
};

// The mix of all voices, on a sound card or in memory.
class AudioOutput {
 public:
  static constexpr int kRate = 48000;

  // None when the machine has no sound card.
  static std::unique_ptr<AudioOutput> OpenCard();
  // Its sound goes nowhere but can be read with Render: for tests, and to record what players hear. It misses nothing,
  // since it waits for the samples of each clip.
  static std::unique_ptr<AudioOutput> OpenMemory();
  ~AudioOutput();

  // False when the sound card was taken away.
  bool IsConnected() const;
  void SetPaused(bool paused);
  // The next samples of the mix, left and right.
  std::vector<float> Render(int moments);

  // What happens between these two is heard at once.
  void BeginChanges();
  void EndChanges();
  // Plays from `time` on, in seconds, and answers the voice; -1 when the clip has no samples yet.
  int Start(const Ptr<AudioClip>& clip, double time, const VoiceSettings& settings);
  void Change(int voice, const VoiceSettings& settings);
  void Stop(int voice);
  // The voice plays to the end of its clip, and is nobody's from now on.
  void LetEnd(int voice);

 private:
  struct Card;
  explicit AudioOutput(std::unique_ptr<Card> card);
  std::unique_ptr<Card> _card;
};

}  // namespace engine
