#pragma once

#include <cstdint>

#include "engine/base/Math.h"

namespace engine {

// A seedable generator. App::Random is the one that the whole program shares.
class Random {
 public:
  explicit Random(uint64_t seed) { SetSeed(seed); }
  void SetSeed(uint64_t seed) noexcept;

  uint64_t Next() noexcept;
  // In [0, 1], both ends included.
  float Value() noexcept;
  // In [min, max], both ends included.
  float Range(float min, float max) noexcept { return min + (max - min) * Value(); }
  // In [min, max); min when max isn't greater.
  int Range(int min, int max) noexcept;
  Vector2 InsideUnitCircle() noexcept;
  Vector3 InsideUnitSphere() noexcept;
  Vector3 OnUnitSphere() noexcept;

  // Standard distributions and algorithms accept it as a generator.
  using result_type = uint64_t;
  static constexpr uint64_t min() { return 0; }
  static constexpr uint64_t max() { return UINT64_MAX; }
  uint64_t operator()() noexcept { return Next(); }

 private:
  uint64_t _state[4];
};

Random& SharedRandom();  // of the running application

}  // namespace engine
