#pragma once

#include <cstdint>
#include <string_view>

#include "engine/base/Error.h"
#include "engine/base/Utf8.h"

namespace vantor {

// A linear congruential generator, for sequences that have to be the same on every machine and for ever.
class DeterministicRandom {
 public:
  explicit DeterministicRandom(int64_t seed) { Init(seed); }
  void Init(int64_t seed) { _prev = seed; }
  // The sum of the text's UTF-16 units.
  void Init(std::string_view text) {
    _prev = 0;
    for (size_t at = 0; at < text.size();) {
      const char32_t c = engine::NextCharacter(text, at);
      _prev += c < 0x10000 ? c : 0xD800 + ((c - 0x10000) >> 10) + 0xDC00 + (c & 0x3FF);
    }
  }

  int64_t Next() {
    constexpr uint64_t a = 1664525, c = 1013904223;
    constexpr int64_t m = 4294967296;
    _prev = static_cast<int64_t>(static_cast<uint64_t>(_prev) * a + c) % m;
    return _prev;
  }
  // Below max, but not always above min.
  int64_t Next(int64_t min, int64_t max) {
    if (max == 0) throw engine::ArgumentOutOfRangeError("max");
    return (Next() % max + min) % max;
  }

 private:
  int64_t _prev;
};

}  // namespace vantor
