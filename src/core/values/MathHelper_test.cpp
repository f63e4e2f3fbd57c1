/*
 * Checks the value helpers with exact numbers where the result is fixed and with margins where
 * chance decides. Random picks are counted over 4000 draws, and smoothing runs in small fixed
 * steps until it has settled. The tests that draw random numbers or depend on the game's time make
 * a TestApp first.
 */
#include "core/values/MathHelper.h"

#include <gtest/gtest.h>

#include "core/values/FloatRange.h"
#include "core/values/RandomHelper.h"
#include "core/values/Shuffler.h"
#include "core/values/WeightedRandom.h"
#include "engine/base/Testing.h"

using namespace engine;

namespace vantor {
namespace {

using engine::Quaternion;
using engine::Vector3;

TEST(MathHelperTest, ComparesAndCombines) {
  const auto equal = [](float a, float b) { return FastApproximately(a, b); };
  // The tolerance is a millionth of the larger value, so 0.0005 passes at 1000, but 1e-30 fails
  // against 0, where only 1e-36 is allowed.
  EXPECT_TRUE(equal(0, 0) && equal(1, 1.0000005f) && equal(-1000, -1000.0005f));
  EXPECT_FALSE(equal(1, 1.00001f) || equal(0, 1e-30f));
  engine::Matrix4 a, b;
  EXPECT_TRUE(FastApproximately(a, b));
  b.m[3][3] = 2;
  EXPECT_FALSE(FastApproximately(a, b));
  EXPECT_EQ(FastHashSetCombine(1, 2), 399);
  EXPECT_EQ(TakePercentage(50, 20), 10);
  EXPECT_EQ(FromXZ(XZ({1, 2, 3}), 5), Vector3(1, 5, 3));
}

TEST(QuaternionHelperTest, IntegratesAngularVelocity) {
  Quaternion rotation;
  // A thousand steps of 0.001 seconds at 1 radian a second make one radian, which is kDegrees
  // degrees.
  for (int i = 0; i < 1000; ++i) rotation = IntegrateRotation(rotation, {0, 1, 0}, 0.001f);
  EXPECT_NEAR(engine::Angle(rotation, Quaternion::FromAxis(engine::kUp, engine::kDegrees)), 0, 0.1);
  const Vector3 velocity{0.5f, 1, -2};
  const Quaternion change = AngVelToDeriv(rotation, velocity);
  EXPECT_NEAR(engine::Distance(DerivToAngVel(rotation, change), velocity), 0, 1e-5);
  // Four numbers far from unit length show that a zero step also skips the normalising.
  EXPECT_EQ(IntegrateRotation({1, 2, 3, 4}, velocity, 0), (Quaternion{1, 2, 3, 4}));
}

TEST(QuaternionHelperTest, SmoothDampTakesTheShorterWayAndRestsWithTheGame) {
  engine::TestApp test(0.02);
  const Quaternion target = Quaternion::FromAxis(engine::kUp, 90), far{-target.x, -target.y, -target.z, -target.w};
  Quaternion rotation, change{0.1f, 0, 0, 0};
  EXPECT_EQ(SmoothDamp(rotation, target, change, 0.2f, 0.02f), rotation);  // no frame yet
  EXPECT_EQ(change, (Quaternion{0.1f, 0, 0, 0}));
  change = {0, 0, 0, 0};
  float before = 0;
  for (int i = 0; i < 100; ++i) {
    test.Frames();
    rotation = SmoothDamp(rotation, far, change, 0.2f, 0.02f);
    const float angle = engine::Angle({}, rotation);
    // The long way would end at 90 degrees too, but would first climb to 180 and fall back, so
    // only this check tells the two apart.
    EXPECT_GE(angle, before - 0.01f);
    before = angle;
  }
  EXPECT_NEAR(before, 90, 0.1);
}

TEST(ColorHelperTest, SmoothDampSurvivesAPause) {
  engine::Color color{0.2f, 1, 0, 1}, velocity{0, 0, 0, 0};
  EXPECT_EQ(SmoothDamp(color, engine::kWhite, velocity, 0.3f, 0), color);
  EXPECT_EQ(velocity, engine::kClear);
  for (int i = 0; i < 200; ++i) color = SmoothDamp(color, engine::kWhite, velocity, 0.3f, 0.02f);
  EXPECT_NEAR(color.r, 1, 1e-5);
}

struct Prize {
  float weight;
  float Weight() const { return weight; }
};

TEST(RandomHelperTest, PicksByTheShareOfTheWeight) {
  engine::TestApp test;
  const std::vector<Prize> prizes{{1}, {0}, {3}}, none;
  int counts[3] = {};
  for (int i = 0; i < 4000; ++i) {
    const auto [prize, index] = PickByWeight(prizes, &Prize::weight);
    EXPECT_EQ(prize, &prizes[static_cast<size_t>(index)]);
    ++counts[index];
  }
  // A quarter of the weight gives 1000 of 4000 draws with a standard deviation near 27, so 150
  // leaves ample room.
  EXPECT_NEAR(counts[0], 1000, 150);
  EXPECT_EQ(counts[1], 0);

  EXPECT_EQ(PickByWeight(none, &Prize::weight).second, -1);
  // A sum of zero or less stops at the first item without a draw.
  EXPECT_EQ(PickByWeight(prizes, &Prize::weight, -1).second, 0);
  const std::vector<const Prize*> pointers{&prizes[1], &prizes[2]};  // the sum is never reached
  EXPECT_EQ(PickByWeight(pointers, &Prize::weight, 1e9f).first, &prizes[2]);
  for (int i = 0; i < 100; ++i) {
    EXPECT_TRUE(IsPercentageChanceSuccessful(100));
    EXPECT_FALSE(IsChanceSuccessful(0));
  }
}

TEST(WeightedRandomTest, AValueDecidesOrChance) {
  engine::TestApp test;
  const std::vector<Prize> prizes{{1}, {3}}, even{{1}, {1}}, none;
  // The first prize owns the lowest quarter of the range, so 0.2 falls to it and 0.5 to the
  // second.
  EXPECT_EQ(WeightedRandom::GetRandom(prizes, 0.5f), &prizes[1]);
  EXPECT_EQ(WeightedRandom::GetRandom(prizes, 0.2f), &prizes[0]);
  EXPECT_EQ(WeightedRandom::GetRandom(even, 7), &even[1]);
  EXPECT_EQ(WeightedRandom::GetRandom(none), nullptr);
  int first = 0;
  for (int i = 0; i < 4000; ++i) first += WeightedRandom::GetRandom(prizes) == &prizes[0];
  EXPECT_NEAR(first, 1000, 150);

  WeightedRandomizer<std::string> bag;
  EXPECT_THROW(bag.RandomElement(), engine::InvalidOperationError);
  bag.Add(2, "a");
  bag.Add(6, "b");
  bag.Normalize();
  // Normalising divides by the sum, 2 / (2 + 6) here, and the draws below keep the same shares.
  EXPECT_EQ(bag.begin()->Weight, 0.25);
  first = 0;
  for (int i = 0; i < 4000; ++i) first += bag.RandomElement() == "a";
  EXPECT_NEAR(first, 1000, 150);
}

TEST(ShufflerTest, TheLastOneSitsThePassOut) {
  engine::TestApp test;
  Shuffler<int> shuffler({1, 2, 3});
  std::vector<int> dealt;
  for (int i = 0; i < 9; ++i) dealt.push_back(shuffler.GetNext());
  EXPECT_EQ(dealt[0] + dealt[1] + dealt[2], 6);
  // After the first pass of three, a pass deals two. A window that begins with the last item of
  // the pass before therefore holds 1, 2 and 3 once each.
  for (size_t pass = 3; pass < 9; pass += 2) EXPECT_EQ(dealt[pass - 1] + dealt[pass] + dealt[pass + 1], 6);
  shuffler.GetNext();
  // The ninth draw ended a pass and the tenth opened the next, which leaves one of its two.
  EXPECT_EQ(shuffler.DealAll().size(), 1u);
  EXPECT_EQ(shuffler.DealAll().size(), 2u);
  Shuffler<int> empty;
  empty.AddRange({4});
  EXPECT_EQ(empty.GetNext(), 4);
  // The only item was dealt last and sits out, so nothing is left.
  EXPECT_THROW(empty.GetNext(), engine::ArgumentError);
}

TEST(FloatRangeTest, OrdersItsBounds) {
  EXPECT_EQ(FloatRange(5, 2), FloatRange(2, 5));
  EXPECT_EQ(FloatRange::FromCenterAndLength(10, 4), FloatRange(8, 12));
  EXPECT_EQ(FloatRange::FromMinAndLength(3, -1), FloatRange(2, 3));
  // Both bounds belong to the range, so touching at 1 counts as meeting.
  EXPECT_TRUE(FloatRange(0, 1).Intersects({1, 2}));
  EXPECT_FALSE(FloatRange(0, 1).Intersects({1.1f, 2}));
  EXPECT_TRUE(FloatRange(0, 1).Contains(1));
}

}  // namespace
}  // namespace vantor
