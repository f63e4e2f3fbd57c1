#pragma once

#include <array>

#include "engine/base/Math.h"

namespace engine {

class AnimationCurve;
class Gradient;

// Size and colour from 0 to 1, over a life or a length, quick to read.
class Course {
 public:
  struct Point {
    Color color = kWhite;
    float size = 1;
  };
  // Without a curve the size is 1 throughout.
  void Set(const AnimationCurve& sizes, const Gradient& colors);
  Point At(float t) const {
    const float place = Clamp01(t) * kSteps;
    const int index = place < kSteps ? static_cast<int>(place) : kSteps - 1;
    const Point &a = _points[static_cast<size_t>(index)], &b = _points[static_cast<size_t>(index) + 1];
    const float part = place - static_cast<float>(index);
    return {a.color + (b.color - a.color) * part, a.size + (b.size - a.size) * part};
  }
  float LargestSize() const noexcept { return _largest; }

 private:
  static constexpr int kSteps = 32;
  std::array<Point, kSteps + 1> _points;
  float _largest = 1;
};

}  // namespace engine
