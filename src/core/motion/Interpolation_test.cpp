/*
 * Pins the curves to known values, then checks the interpolation between two ends. The first test
 * calls the overload that takes a type, the second the one that also takes a duration and both
 * ends, so that a wrong order in the curve table and a wrong limit fail in different places.
 */
#include "core/motion/Interpolation.h"

#include <gtest/gtest.h>

#include <cmath>

namespace vantor {
namespace {

TEST(InterpolationTest, CurvesHaveTheirShapes) {
  // The points are chosen where a curve differs from its neighbours or changes its formula. CIRCLE
  // at 3 needs the clamp, BOUNCE_OUT at 0.87 lies just past the last bounce, and number 18 is one
  // past the last type, so t comes back unchanged.
  const struct {
    InterpolationType type;
    float t, value;
  } cases[] = {
      {InterpolationType::LIN, 0.25f, 0.25f},
      {InterpolationType::SIN, 0.5f, 0.7071068f},
      {InterpolationType::COS, 0.5f, 0.2928932f},
      {InterpolationType::EXP, 0.5f, 0.25f},
      {InterpolationType::SMOOTH, 0.5f, 0.2928932f},
      {InterpolationType::SMOOTHER, 0.25f, 0.1035156f},
      {InterpolationType::BOING, 0, 0},
      {InterpolationType::BOING, 0.5f, 1.0510158f},
      {InterpolationType::BOING, 1, 1},
      {InterpolationType::CIRCLE, 0.25f, 0.0669873f},
      {InterpolationType::CIRCLE, 0.75f, 0.9330127f},
      {InterpolationType::CIRCLE, 3, 1},
      {InterpolationType::SWING, 0.25f, -0.125f},
      {InterpolationType::SWING, 0.75f, 1.125f},
      {InterpolationType::SWING_IN, 0, 1},
      {InterpolationType::SWING_IN, 1, 0},
      {InterpolationType::SWING_OUT, 0.5f, 1.125f},
      {InterpolationType::BOUNCE_OUT, 0, 0},
      {InterpolationType::BOUNCE_OUT, 0.34f, 0.74f},
      {InterpolationType::BOUNCE_OUT, 0.87f, 1},
      {InterpolationType::BOUNCE_OUT, 1, 1},
      {InterpolationType::CIRCLE_OUT, 0.5f, -0.6931472f},
      {InterpolationType::CIRCLE_OUT, 1, 0},
      {InterpolationType::EXP_10_OUT, 0.5f, 0.969697f},
      {InterpolationType::SWING_4_OUT, 0.5f, 1.375f},
      {InterpolationType::SIN_OUT, 0.5f, 0.7071068f},
      {InterpolationType::SWING_8_OUT, 0.5f, 1.875f},
      {InterpolationType::SWING_6_OUT, 0.5f, 1.625f},
      {static_cast<InterpolationType>(18), 0.3f, 0.3f},
  };
  for (const auto& [type, t, value] : cases) {
    // The expected values are rounded to seven decimals, so they can't be compared exactly.
    EXPECT_NEAR(Interpolate(type, t), value, 1e-5) << engine::EnumText(type) << " at " << t;
  }
}

TEST(InterpolationTest, LerpStaysBetweenItsEnds) {
  EXPECT_EQ(Interpolate(1, 10, 20, {2, InterpolationType::LIN}), 15);
  EXPECT_EQ(Interpolate(4, 10, 20, {2, InterpolationType::LIN}), 20);
  // At 0.9 of the time the curve is at 1.017, which would give 20.17 without the limit.
  EXPECT_EQ(Interpolate(1.8f, 10, 20, {2, InterpolationType::SWING_OUT}), 20);
  // With no duration the end is reached even at time 0, and nothing is divided by zero.
  EXPECT_EQ(Interpolate(0, 10, 20, {0, InterpolationType::EXP}), 20);
}

}  // namespace
}  // namespace vantor
