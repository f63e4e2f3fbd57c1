/*
 * Checks how long trails and beams are and where they end, in frames of 0.1 seconds. The trail
 * tests share a fixture whose Fly moves the trail by one unit before each frame, so lengths in
 * units can be counted in frames.
 */
#include <gtest/gtest.h>

#include "engine/base/Testing.h"
#include "engine/particles/Beam.h"
#include "engine/particles/Trail.h"
#include "engine/scene/SceneObject.h"

namespace engine {
namespace {

float Length(const Line& line) {
  float length = 0;
  for (size_t i = 1; i < line.Points().size(); ++i) length += Distance(line.Points()[i - 1], line.Points()[i]);
  return length;
}

class TrailTest : public testing::Test {
 protected:
  // One unit a frame.
  void Fly(int frames) {
    for (int i = 0; i < frames; ++i) {
      trail.Transform().Translate({0, 0, 1});
      test.Frames();
    }
  }
  TestApp test{0.1};
  Trail& trail = SceneObject::Create("Shot")->Add<Trail>();
};

TEST_F(TrailTest, IsAsLongAsTheWayOfItsTime) {
  Fly(20);
  // Of the 20 units flown only those of the last 5 frames remain.
  EXPECT_NEAR(Length(trail), 5, 0.01f);
  EXPECT_EQ(trail.Points().front(), trail.Transform().Position());
  trail.emitting = false;
  test.Frames(3);
  // Without new points three frames take 3 of the 5 units away, and the next three take the rest.
  EXPECT_NEAR(Length(trail), 2, 0.01f);
  test.Frames(3);
  EXPECT_TRUE(trail.Points().empty());
  trail.emitting = true;
  Fly(3);
  // The first frame only sets the new beginning, so three frames make 2 units.
  EXPECT_NEAR(Length(trail), 2, 0.01f);
}

TEST_F(TrailTest, DoesNotReachAcrossAJump) {
  const std::pair<const char*, std::function<void(Vector3)>> jumps[] = {
      {"cleared before",
       [&](Vector3 to) {
         trail.Clear();
         trail.Transform().SetPosition(to);
       }},
      {"cleared after",
       [&](Vector3 to) {
         trail.Transform().SetPosition(to);
         trail.Clear();
       }},
      {"switched off and on",
       [&](Vector3 to) {
         trail.Owner().SetActive(false);
         trail.Owner().SetActive(true);
         trail.Transform().SetPosition(to);
       }},
  };
  // The cases run one after another on the same trail, so each also starts with what the one
  // before left behind.
  for (const auto& [name, jump] : jumps) {
    Fly(5);
    jump(trail.Transform().Position() + Vector3{100, 0, 0});
    test.Frames();
    EXPECT_EQ(Length(trail), 0) << name;
    Fly(2);
    EXPECT_NEAR(Length(trail), 2, 0.01f) << name;
  }
}

TEST(Beam, FollowsItsTargetUntilItsTimeIsOver) {
  TestApp test(0.1);
  const Ref<SceneObject> target = SceneObject::Create("Target");
  auto& beam = SceneObject::Create("Beam")->Add<Beam>();
  beam.target = target;
  beam.jitter = 0.2f;
  // It lies between the fourth and the fifth frame, so that rounding in the summed time cannot
  // decide the outcome.
  beam.duration = 0.45f;
  int ends = 0;
  beam.stopped.Add([&] { ++ends; });
  target->Transform().SetPosition({0, 0, 10});
  test.Frames(2);
  EXPECT_EQ(beam.Points().back(), Vector3(0, 0, 10));
  // The jitter makes the way longer than the straight 10 units, while the last corner stays
  // exactly on the target.
  EXPECT_GT(Length(beam), 10);
  DestroyNow(target);
  test.Frames(2);
  // With the target gone, the beam keeps the end it last took from it.
  EXPECT_EQ(beam.Points().back(), Vector3(0, 0, 10));
  EXPECT_EQ(ends, 0);
  test.Frames(2);
  EXPECT_TRUE(beam.Points().empty());
  EXPECT_EQ(ends, 1);
}

}  // namespace
}  // namespace engine
