#pragma once

#include <cstdint>
#include <vector>

namespace engine {

// Decoded sound: 16-bit samples, those of all channels of one moment side by side.
struct SoundSamples {
  int channels = 1;
  int rate = 0;  // moments a second
  std::vector<int16_t> data;
};

}  // namespace engine
