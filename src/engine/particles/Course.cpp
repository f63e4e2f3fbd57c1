/*
 * Samples a size curve and a gradient at 33 evenly spaced places, so that At only blends two
 * neighbours, and notes the largest sampled size.
 */
#include "engine/particles/Course.h"

#include <algorithm>

#include "engine/motion/AnimationCurve.h"
#include "engine/motion/Gradient.h"

namespace engine {

void Course::Set(const AnimationCurve& sizes, const Gradient& colors) {
  _largest = 0;
  for (int i = 0; i <= kSteps; ++i) {
    const float t = static_cast<float>(i) / kSteps;
    Point& point = _points[static_cast<size_t>(i)];
    point = {colors.Evaluate(t), sizes.IsEmpty() ? 1 : sizes.Evaluate(t)};
    _largest = std::max(_largest, point.size);
  }
}

}  // namespace engine
