/*
 * Tests how published splines are joined into one track, and how RailwaySearcher finds points on
 * it. The fixture serves the event dispatcher, then creates the controller; Publish raises an
 * event with the splines, and the tests read the controller's cache right after it. The last two
 * tests build scene objects instead, to check how segments are collected and how broken ones are
 * reported.
 */
#include "railway/RailwaySearcher.h"

#include <gtest/gtest.h>

#include "core/services/Testing.h"
#include "engine/base/Random.h"
#include "engine/base/Testing.h"
#include "engine/content/ContentChecks.h"
#include "railway/RailwaySegment.h"

namespace vantor {
namespace {

using namespace engine;

// Tangents of a third of the way space the control points of the cubic curve evenly, so it is
// straight and runs at constant speed.
Spline Line(Vector3 from, Vector3 to) {
  const Vector3 tangent = (to - from) / 3;
  return {{{from, -tangent, tangent, {}}, {to, -tangent, tangent, {}}}, false};
}

class RailwayTest : public testing::Test {
 protected:
  RailwayTest() {
    events = Serve<EventDispatcherService>(test);
    events->AddListener<RailwaysGenerated>([this](const RailwaysGenerated&) { ++generated; });
    controller = Ref(&SceneObject::Create("Railways")->Add<RailwaysController>());
  }
  void Publish(std::vector<RailwaysData::SplineData> splines) {
    const RailwaysData data(std::move(splines));
    events->Raise(RailwaysUpdated{data});
  }

  TestApp test;
  Ref<EventDispatcherService> events;
  Ref<RailwaysController> controller;
  int generated = 0;
};

TEST_F(RailwayTest, GapsFromTwoMetresOnAreBridged) {
  struct Case {
    float gap;
    size_t segments;
    float length;
  };
  // Two lines of 10 each: a gap of 1.99 leaves two segments and a length of 20, while a gap of 2
  // adds a third and gives 10 + 2 + 10 = 22.
  for (const Case& c : {Case{0, 2, 20}, {1.99f, 2, 20}, {2, 3, 22}, {6, 3, 26}}) {
    Publish({{{}, Line({}, {0, 0, 10})}, {Matrix4::FromPose({0, 0, 10 + c.gap}, {}, kOne), Line({}, {0, 0, 10})}});
    EXPECT_EQ(controller->Cache()->segments.size(), c.segments) << c.gap;
    EXPECT_GT(controller->RailwaysLength(), c.length - 0.01f);
    // A bridge is a curve and may be a little longer than the gap; without one the length must fit
    // closely.
    EXPECT_LT(controller->RailwaysLength(), c.length + (c.segments == 3 ? 1.2f : 0.01f)) << "no detour";
  }
  // One version and one event for each of the four tracks.
  EXPECT_EQ(controller->Cache()->version, 4);
  EXPECT_EQ(generated, 4);
}

TEST_F(RailwayTest, WhatIsOutsideIsTheNearestEnd) {
  RailwaySearcher searcher(controller);
  // Nothing has been published yet, so there is no track to search.
  EXPECT_FALSE(searcher.SearchPoint(1).IsValid());
  EXPECT_TRUE(test.Logged("Invalid cache or spline data."));
  EXPECT_EQ(RailwayPointReference().EvaluateTangent(), kForward);

  Publish({{{}, Line({}, {0, 0, 10})}, {{}, Line({0, 0, 10}, {0, 3, 14})}});
  // The second line runs 3 up and 4 ahead, which makes 5, and the track 15. The distances go
  // outside at both ends and back from 99 to 12, so the searcher has to start over as well as go
  // on.
  for (const float asked : {-4.0f, 0.0f, 7.0f, 99.0f, 12.0f, 15.0f}) {
    const RailwayPointReference point = searcher.SearchPoint(asked);
    EXPECT_NEAR(point.EvaluateLinearPosition(), std::clamp(asked, 0.0f, 15.0f), 1e-4f);
  }
  // The slope is atan(3 / 4), about 36.87 degrees.
  EXPECT_NEAR(searcher.SearchPoint(99).EvaluateSlopeAngle(), 36.87f, 0.1f);

  // A point that is kept answers as before, whatever becomes of the track.
  const RailwayPointReference kept = searcher.SearchPoint(5);
  Publish({{{}, Line({8, 0, 0}, {8, 0, 3})}});
  // The new track is 3 long and lies at x = 8. The same searcher must notice it instead of going
  // on from its place on the old one.
  EXPECT_NEAR(searcher.SearchPoint(99).EvaluatePosition().x, 8, 1e-4f);
  DestroyNow(&controller->Owner());
  // The point shares ownership of the old cache, so it outlives both the new track and the
  // controller.
  EXPECT_NEAR(kept.EvaluatePosition().z, 5, 1e-3f);
  EXPECT_FALSE(searcher.IsValid());
  EXPECT_FALSE(RailwaysController::Current());
}

TEST_F(RailwayTest, DistancesLeadToPointsAndBack) {
  // A fixed seed, so a failure comes back in the next run.
  Random random(7);
  const auto inside = [&](float limit) { return random.Range(-limit, limit); };
  for (int level = 0; level < 30; ++level) {
    std::vector<RailwaysData::SplineData> splines;
    const int tiles = 1 + level % 6;
    // The knots of a tile end at 48 and the next tile begins at 50. The gap is thus at least 2,
    // whatever the random offsets to the side, and each joint needs a bridge.
    for (int tile = 0; tile < tiles; ++tile) {
      Spline spline;
      for (int knot = 0; knot < 4; ++knot) {
        const Vector3 tangent{inside(2), inside(0.5f), 5};
        spline.knots.push_back({{inside(4), inside(1), 16.0f * static_cast<float>(knot)}, -tangent, tangent, {}});
      }
      splines.push_back({Matrix4::FromPose({0, 0, 50.0f * static_cast<float>(tile)}, {}, kOne), spline});
    }
    Publish(splines);
    RailwaySearcher forward(controller);
    for (float distance = 0; distance < controller->RailwaysLength(); distance += random.Range(0.1f, 9.0f)) {
      const Vector3 point = forward.SearchPoint(distance).EvaluatePosition();
      // One searcher goes on from its last point and a new one walks from the beginning; both must
      // reach the same place.
      EXPECT_LT(Distance(point, RailwaySearcher(controller).SearchPoint(distance).EvaluatePosition()), 1e-3f);
      const auto nearest = forward.SearchNearestPoint(point);
      EXPECT_LT(Distance(nearest.position, point), 0.6f);
      // The way back is less exact, as the nearest point is approximate and the last curve is
      // measured with chords.
      EXPECT_NEAR(nearest.reference.EvaluateLinearPosition(), distance, 0.8f);
    }
  }
}

TEST_F(RailwayTest, SegmentsComeInTheOrderOfSiblings) {
  const Ref<SceneObject> tile = SceneObject::Create("tile");
  for (const float start : {0.0f, 10.0f, 20.0f}) {
    SceneObject& object = *SceneObject::Create("track", &tile->Transform());
    object.Add<SplineContainer>().SetSpline(Line({0, 0, start}, {0, 0, start + 10}));
    object.Add<RailwaySegment>();
    // Made last but moved to the front, so the order of creation and that of the siblings differ.
    if (start == 20) object.Transform().MoveFirst();
  }
  tile->Transform().SetPosition({3, 0, 0});
  const RailwaysData data = GetRailwaysDataInObject(tile);
  ASSERT_EQ(data.Splines().size(), 3u);
  // The knots stay in the space of their object, so the start at 20 is seen here, while the shift
  // of the tile by 3 is in the matrix.
  EXPECT_EQ(data.Splines()[0].spline.knots[0].position.z, 20);
  EXPECT_EQ(data.Splines()[0].localToWorldMatrix.Point({}).x, 3);
  EXPECT_TRUE(ApproximatelyEqual(data, GetRailwaysDataInObject(tile)));
  EXPECT_FALSE(ApproximatelyEqual(data, RailwaysData()));
}

TEST_F(RailwayTest, TracksThatLieOnTheirBackAreTold) {
  const Ref<SceneObject> tile = SceneObject::Create("tile");
  tile->Add<SplineContainer>().SetSpline(Line({}, {0, 0, 10}));
  tile->Add<RailwaySegment>();
  std::string told;
  const auto check = [&] { ContentChecks::Current().Run(*tile, [&](const std::string& message) { told += message; }); };
  // The upright track must pass in silence first, so that a message later can come just from the
  // turn.
  check();
  EXPECT_EQ(told, "");
  // Half a turn about the direction of the track leaves its course as it was but points its up
  // side down.
  tile->Transform().SetRotation(Quaternion::FromEuler({0, 0, 180}));
  check();
  EXPECT_NE(told.find("Broken segment detected"), std::string::npos);
}

}  // namespace
}  // namespace vantor
