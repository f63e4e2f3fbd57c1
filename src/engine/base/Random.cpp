/*
 * Draws pseudo-random numbers, ranges and points from four words of state. All of them come from
 * Next, so each draw moves the one sequence on, and the points take a varying number of draws
 * because they retry until one fits.
 */
#include "engine/base/Random.h"

#include <bit>

#include "engine/base/App.h"

namespace engine {

// The state comes from the seed by splitmix64; the numbers are xoshiro256**.
void Random::SetSeed(uint64_t seed) noexcept {
  for (uint64_t& word : _state) {
    seed += 0x9e3779b97f4a7c15u;
    uint64_t z = seed;
    z = (z ^ (z >> 30)) * 0xbf58476d1ce4e5b9u;
    z = (z ^ (z >> 27)) * 0x94d049bb133111ebu;
    word = z ^ (z >> 31);
  }
}

uint64_t Random::Next() noexcept {
  const uint64_t result = std::rotl(_state[1] * 5, 7) * 9;
  const uint64_t shifted = _state[1] << 17;
  _state[2] ^= _state[0];
  _state[3] ^= _state[1];
  _state[1] ^= _state[2];
  _state[0] ^= _state[3];
  _state[2] ^= shifted;
  _state[3] = std::rotl(_state[3], 45);
  return result;
}

float Random::Value() noexcept {
  constexpr uint32_t kMost = (1u << 24) - 1;
  // The top 24 bits fit a float exactly; dividing by the greatest of them lets the result reach 1.
  return static_cast<float>(Next() >> 40) / static_cast<float>(kMost);
}

int Random::Range(int min, int max) noexcept {
  if (max <= min) return min;
  // In 64 bits, because max - min can overflow an int.
  const auto span = static_cast<uint64_t>(static_cast<int64_t>(max) - min);
  // Scales 32 random bits to the span: with Range(0, 10), 0x80000000 gives 5.
  return static_cast<int>(min + static_cast<int64_t>(((Next() >> 32) * span) >> 32));
}

Vector2 Random::InsideUnitCircle() noexcept {
  while (true) {
    const Vector2 point{Range(-1.0f, 1.0f), Range(-1.0f, 1.0f)};
    if (point.SquaredLength() <= 1) return point;
  }
}

Vector3 Random::InsideUnitSphere() noexcept {
  while (true) {
    const Vector3 point{Range(-1.0f, 1.0f), Range(-1.0f, 1.0f), Range(-1.0f, 1.0f)};
    if (point.SquaredLength() <= 1) return point;
  }
}

Vector3 Random::OnUnitSphere() noexcept {
  while (true) {
    const Vector3 point = InsideUnitSphere();
    // Points too near the centre are drawn again, since their length is a poor divisor.
    if (point.SquaredLength() > 1e-6f) return point.Normalized();
  }
}

Random& SharedRandom() { return App::Current().Random(); }

}  // namespace engine
