/*
 * A closed range of floats whose constructor puts its ends in order; the named makers all go
 * through it.
 */
#pragma once

#include <algorithm>

namespace engine {
class TypeBuilder;
}

namespace vantor {

// From min to max, both included.
struct FloatRange {
  static void Describe(engine::TypeBuilder& type);

  constexpr FloatRange() = default;
  // Swapped ends are sorted, so a negative length works too: min 5 with length -2 gives 3 to 5.
  constexpr FloatRange(float a, float b) : min(std::min(a, b)), max(std::max(a, b)) {}
  static constexpr FloatRange FromMinAndMax(float min, float max) { return {min, max}; }
  static constexpr FloatRange FromMinAndLength(float min, float length) { return {min, min + length}; }
  static constexpr FloatRange FromCenterAndLength(float center, float length) {
    return {center - length / 2, center + length / 2};
  }

  constexpr float Length() const { return max - min; }
  constexpr bool Contains(float value) const { return min <= value && value <= max; }
  // Touching is enough: 0 to 1 and 1 to 2 intersect at 1.
  constexpr bool Intersects(FloatRange other) const { return min <= other.max && max >= other.min; }
  friend constexpr bool operator==(FloatRange, FloatRange) = default;

  float min = 0, max = 0;
};

}  // namespace vantor
