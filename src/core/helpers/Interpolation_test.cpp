/*
 * Compares the curves with known values at chosen times, and checks that Lerp scales time by the
 * duration and stays between its two ends.
 */
#include "core/helpers/Interpolation.h"

#include <gtest/gtest.h>

#include <cmath>

namespace Zelkor::Extensions::Interpolation {
namespace {

TEST(InterpolationTest, CurvesHaveTheirShapes) {
  // Some times lie at or past the ends: the circle stays at 1 for a time of 3. The last entry is a
  // number just past the named types, and gets its t back.
  const struct {
    Type type;
    float t, value;
  } cases[] = {
      {Type::LIN, 0.25f, 0.25f},
      {Type::SIN, 0.5f, 0.7071068f},
      {Type::COS, 0.5f, 0.2928932f},
      {Type::EXP, 0.5f, 0.25f},
      {Type::SMOOTH, 0.5f, 0.2928932f},
      {Type::SMOOTHER, 0.25f, 0.1035156f},
      {Type::BOING, 0, 0},
      {Type::BOING, 0.5f, 1.0510158f},
      {Type::BOING, 1, 1},
      {Type::CIRCLE, 0.25f, 0.0669873f},
      {Type::CIRCLE, 0.75f, 0.9330127f},
      {Type::CIRCLE, 3, 1},
      {Type::SWING, 0.25f, -0.125f},
      {Type::SWING, 0.75f, 1.125f},
      {Type::SWING_IN, 0, 1},
      {Type::SWING_IN, 1, 0},
      {Type::SWING_OUT, 0.5f, 1.125f},
      {Type::BOUNCE_OUT, 0, 0},
      {Type::BOUNCE_OUT, 0.34f, 0.74f},
      {Type::BOUNCE_OUT, 0.87f, 1},
      {Type::BOUNCE_OUT, 1, 1},
      {Type::CIRCLE_OUT, 0.5f, -0.6931472f},
      {Type::CIRCLE_OUT, 1, 0},
      {Type::EXP_10_OUT, 0.5f, 0.969697f},
      {Type::SWING_4_OUT, 0.5f, 1.375f},
      {Type::SIN_OUT, 0.5f, 0.7071068f},
      {Type::SWING_8_OUT, 0.5f, 1.875f},
      {Type::SWING_6_OUT, 0.5f, 1.625f},
      {static_cast<Type>(18), 0.3f, 0.3f},
  };
  for (const auto& [type, t, value] : cases) {
    // The expected values are rounded decimals, hence the tolerance.
    EXPECT_NEAR(Interpolate(type, t), value, 1e-5) << engine::EnumText(type) << " at " << t;
  }
}

TEST(InterpolationTest, LerpStaysBetweenItsEnds) {
  // One second of two is half the way: 10 + 0.5 * 10 = 15.
  EXPECT_EQ(Lerp(1, 10, 20, {2, Type::LIN}), 15);
  EXPECT_EQ(Lerp(4, 10, 20, {2, Type::LIN}), 20);
  // This curve swings beyond 1 on its way, as 1.125 at 0.5 above shows, but the result is held at
  // 20.
  EXPECT_EQ(Lerp(1.8f, 10, 20, {2, Type::SWING_OUT}), 20);
  // A duration of 0 counts as over from the start, so the answer is the end value.
  EXPECT_EQ(Lerp(0, 10, 20, {0, Type::EXP}), 20);
}

}  // namespace
}  // namespace Zelkor::Extensions::Interpolation
