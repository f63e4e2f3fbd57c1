/*
 * Checks spline curves against shapes whose answers are known by geometry: a circle made of four
 * curves, a straight line and splines without any length. Places are asked for by the part of the
 * length, so an even walk along the circle must give even angles. The last test goes through the
 * scene components, from a changed spline to the copies that stand along it.
 */
#include "engine/splines/Spline.h"

#include <gtest/gtest.h>

#include "engine/base/Testing.h"
#include "engine/scene/SceneObject.h"
#include "engine/splines/SplineContainer.h"

namespace engine {
namespace {

void ExpectNear(Vector3 a, Vector3 b, float within = 1e-2f) {
  EXPECT_LT(Distance(a, b), within) << a.x << " " << a.y << " " << a.z << " instead of " << b.x << " " << b.y << " "
                                    << b.z;
}

// A circle of radius 10 on the ground, from the right counter to the clock as seen from above.
Spline Circle() {
  // This is 10 * 4/3 * (sqrt(2) - 1), the control distance with which a Bezier curve for a quarter
  // circle of radius 10 also meets the circle in its middle.
  constexpr float kTangent = 5.5228475f;
  Spline circle{{}, true};
  for (int i = 0; i < 4; ++i) {
    // Knot 1 lands on (0, 0, 10), where OnCircle(0.25) is, so knots and parts run the same way
    // round.
    const Quaternion turn = Quaternion::FromAxis(kUp, -90.0f * static_cast<float>(i));
    circle.knots.push_back({turn * Vector3{10, 0, 0}, {0, 0, -kTangent}, {0, 0, kTangent}, turn});
  }
  return circle;
}

Vector3 OnCircle(float part) {
  const float angle = part * 360 * kRadians;
  return Vector3{std::cos(angle), 0, std::sin(angle)} * 10;
}

TEST(Spline, GoesEvenlyAlongItsLength) {
  const SplineCurves curves(Circle());
  EXPECT_EQ(curves.CurveCount(), 4);
  EXPECT_NEAR(curves.Length(), 20 * std::numbers::pi_v<float>, 0.05f);
  for (const float part : {0.0f, 0.1f, 0.25f, 0.6f, 0.99f, 1.0f}) {
    ExpectNear(curves.Position(part), OnCircle(part), 0.02f);
    // The direction of travel on a circle is the radius a quarter turn further on.
    ExpectNear(curves.Tangent(part).Normalized(), OnCircle(part + 0.25f) / 10);
    ExpectNear(curves.Up(part), kUp);
  }
  // Parts below 0 count as the beginning, even on a closed spline; they don't wrap around.
  ExpectNear(curves.Position(-3.0f), OnCircle(0));
}

TEST(Spline, FindsPlaces) {
  const SplineCurves curves(Circle());
  for (const float part : {0.03f, 0.4f, 0.77f}) {
    // Points inside, on and outside the circle in one direction from its centre share the same
    // nearest point.
    for (const float out : {0.5f, 1.0f, 3.0f}) {
      const auto nearest = curves.FindNearest(OnCircle(part) * out);
      EXPECT_NEAR(nearest.part, part, 1e-3f);
      ExpectNear(nearest.point, OnCircle(part), 0.05f);
    }
  }
  // A chord as long as the radius spans a sixth.
  EXPECT_NEAR(curves.FindAway(0.5f, 10), 0.5f + 1 / 6.0f, 1e-3f);
  EXPECT_NEAR(curves.FindAway(0.5f, -10), 0.5f - 1 / 6.0f, 1e-3f);
  // No two points of the circle are more than 20 apart, so the search ends at part 1.
  EXPECT_EQ(curves.FindAway(0.5f, 30), 1);
}

TEST(Spline, UpTurnsFromKnotToKnot) {
  Spline line;
  // Without tangents the control points fall onto the knots: the way is straight, but the plain
  // derivative is zero at both ends. The second knot is rolled by 90 degrees, which takes up to
  // (-1, 0, 0), and halfway it must be 45.
  line.knots = {{{0, 0, 0}, {}, {}, {}}, {{0, 0, 9}, {}, {}, Quaternion::FromAxis(kForward, 90)}};
  const SplineCurves curves(line);
  EXPECT_NEAR(curves.Length(), 9, 1e-3f);
  ExpectNear(curves.Tangent(0.0f).Normalized(), kForward);
  ExpectNear(curves.Up(0.0f), kUp);
  ExpectNear(curves.Up(0.5f), Vector3{-1, 1, 0}.Normalized());
  ExpectNear(curves.Up(1.0f), {-1, 0, 0});
}

TEST(Spline, MatricesMoveKnotsWithTheirCurves) {
  const Matrix4 matrix = Matrix4::FromPose({3, 4, 5}, Quaternion::FromEuler({20, 130, 40}), {2, 2, 2});
  Spline moved = Circle();
  for (SplineKnot& knot : moved.knots) knot = knot.Transformed(matrix);
  const SplineCurves here(Circle()), there(moved);
  for (const float part : {0.1f, 0.45f, 0.9f}) {
    ExpectNear(there.Position(part), matrix.Point(here.Position(part)));
    // Direction keeps the scale of 2, while Up has unit length. Parts stay comparable because an
    // even scale stretches all lengths alike.
    ExpectNear(there.Up(part), matrix.Direction(here.Up(part)) / 2);
  }
}

TEST(Spline, WithoutCurves) {
  const SplineCurves none(Spline{}), one(Spline{{{{1, 2, 3}, {}, {}, {}}}, true});
  EXPECT_EQ(none.Length(), 0);
  ExpectNear(none.Position(0.5f), {});
  ExpectNear(one.FindNearest({9, 9, 9}).point, {1, 2, 3});
  EXPECT_EQ(one.FindAway(0.5f, 3), 0.5f);
  Spline still{{{{1, 2, 3}, {}, {}, {}}, {{1, 2, 3}, {}, {}, {}}}, false};
  ExpectNear(SplineCurves(still).Position(0.5f), {1, 2, 3});
  // Both make the length something other than a finite number: the square of 3e38 is beyond what a
  // float holds. Such a spline must stand still at its first knot.
  for (const float far : {std::numeric_limits<float>::quiet_NaN(), 3e38f}) {
    still.knots[1].position.x = far;
    const SplineCurves endless(still);
    ExpectNear(endless.FindNearest({9, 9, 9}).point, {1, 2, 3});
    EXPECT_EQ(endless.FindAway(0.5f, 3), 0.5f);
  }
}

TEST(Spline, CopiesFollowIt) {
  TestApp test;
  const Ref<SceneObject> original = SceneObject::Create("Post");
  const Ref<SceneObject> fence = SceneObject::Create("Fence");
  fence->Transform().SetPosition({100, 0, 0});
  auto& copies = fence->Add<SplineCopies>();
  copies.SetOriginal(original);
  copies.SetSpacing(3);
  // The container has no knots yet, so the length is 0 and there is nothing to line up.
  EXPECT_TRUE(copies.Copies().empty());
  auto& container = *fence->Get<SplineContainer>();
  container.SetSpline({{{{0, 0, 0}, {}, {}, {}}, {{9, 0, 0}, {}, {}, {}}}, false});
  ASSERT_EQ(copies.Copies().size(), 4u);
  ExpectNear(copies.Copies()[3]->Transform().Position(), {109, 0, 0});
  ExpectNear(copies.Copies()[1]->Transform().Position(), {103, 0, 0}, 0.05f);
  ExpectNear(copies.Copies()[1]->Transform().Forward(), kRight);
  container.SetSpline({{{{0, 0, 0}, {}, {}, {}}, {{0, 0, 4}, {}, {}, {}}}, false});
  test.Frames();
  // Length 4 at spacing 3 has room for copies at 0 and 3, so two of the four go.
  EXPECT_EQ(copies.Copies().size(), 2u);
  EXPECT_EQ(fence->Transform().ChildCount(), 2u);
}

}  // namespace
}  // namespace engine
