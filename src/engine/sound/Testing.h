#pragma once

#include <vector>

#include "engine/sound/Haptics.h"

namespace engine {

// Stands in for a motor and notes what it was asked to play.
class HapticRecorder : public HapticMotor {
 public:
  // Of the running application from now on.
  static HapticRecorder& Install() {
    auto recorder = std::make_unique<HapticRecorder>();
    HapticRecorder& installed = *recorder;
    Haptics::Current().SetMotor(std::move(recorder));
    return installed;
  }

  void Play(HapticPattern pattern, std::span<const HapticPulse> played) override {
    patterns.push_back(pattern);
    pulses.assign(played.begin(), played.end());
  }
  void Stop() override { ++stops; }

  std::vector<HapticPattern> patterns;
  std::vector<HapticPulse> pulses;  // of the last one
  int stops = 0;
};

}  // namespace engine
