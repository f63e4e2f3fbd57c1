/*
 * Turns a part of the time into a part of the way. Evaluate splits the enum value into a family of
 * curves and one of three forms, and In computes the family's beginning, from which the Out and
 * InOut forms are mirrored.
 */
#include "engine/motion/Ease.h"

#include <cmath>
#include <numbers>

namespace engine {

namespace {

// In the order of the names in Ease, because Evaluate gets the family by division.
enum Family { Sine, Quad, Cubic, Quart, Quint, Expo, Circ, Back, Elastic, Bounce };

float ElasticIn(float t, float amplitude, float period) {
  const float turn = 2 * std::numbers::pi_v<float> / period;
  // Shifts the wave so that it is exactly 1 at t = 1: sin(asin(1 / amplitude)) times the
  // amplitude, or a quarter swing for amplitudes up to 1, which count as 1.
  const float shift = amplitude > 1 ? std::asin(1 / amplitude) / turn : period / 4;
  return -std::max(1.0f, amplitude) * std::exp2(10 * (t - 1)) * std::sin((t - 1 - shift) * turn);
}

float BounceIn(float t) {
  t = 1 - t;
  constexpr float kWidth = 2.75f, kHeight = kWidth * kWidth;
  if (t < 1 / kWidth) return 1 - kHeight * t * t;
  // The parabola's lowest point and, below, its value there. The second arc has its floor 0.75 at
  // 1.5 / 2.75 and is 1 again half a unit to either side, as 0.25 + 0.75, so the arcs join.
  const float middle = t < 2 / kWidth ? 1.5f : t < 2.5f / kWidth ? 2.25f : 2.625f;
  const float floor = t < 2 / kWidth ? 0.75f : t < 2.5f / kWidth ? 0.9375f : 0.984375f;
  t -= middle / kWidth;
  return 1 - (kHeight * t * t + floor);
}

// Every family is told by its beginning; the other forms mirror it. `half` is set for those that have half the time.
float In(Family family, float t, float overshoot, float period, bool half) {
  switch (family) {
    case Sine:
      return 1 - std::cos(t * std::numbers::pi_v<float> / 2);
    case Quad:
      return t * t;
    case Cubic:
      return t * t * t;
    case Quart:
      return t * t * t * t;
    case Quint:
      return t * t * t * t * t;
    case Expo:
      return std::exp2(10 * (t - 1));
    case Circ:
      return 1 - std::sqrt(std::max(0.0f, 1 - t * t));
    case Back: {
      const float back = (overshoot != 0 ? overshoot : 1.70158f) * (half ? 1.525f : 1);
      // Below 0 until t = back / (back + 1), about 0.63 for the default, and 1 at t = 1.
      return t * t * ((back + 1) * t - back);
    }
    case Elastic:
      return ElasticIn(t, overshoot, period != 0 ? period : half ? 0.45f : 0.3f);
    case Bounce:
      return BounceIn(t);
  }
  return t;
}

}  // namespace

float Evaluate(Ease ease, float t, float overshoot, float period) {
  // Linear comes first and gives -1. InOutCubic is value 9, so index 8: 8 / 3 is 2, Cubic, and 8 %
  // 3 is 2, the InOut form.
  const int index = static_cast<int>(ease) - 1;
  // The ends are returned exactly, as some formulas miss them: Expo would give about 0.001 at 0.
  if (index < 0 || t <= 0 || t >= 1) return t <= 0 ? 0 : t >= 1 ? 1 : t;
  const auto family = static_cast<Family>(index / 3);
  switch (index % 3) {
    case 0:
      return In(family, t, overshoot, period, false);
    case 1:
      return 1 - In(family, 1 - t, overshoot, period, false);
    default:
      // InOutQuad at 0.75 takes the mirrored half: 1 - 0.5 * 0.5 / 2 = 0.875.
      return t < 0.5f ? In(family, 2 * t, overshoot, period, true) / 2
                      : 1 - In(family, 2 - 2 * t, overshoot, period, true) / 2;
  }
}

}  // namespace engine
