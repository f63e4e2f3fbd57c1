/*
 * Runs RaycastedYPosition in a small scene with a ground box and a body that carries the shadow,
 * and checks its height at start, during a glide and after a jump.
 */
#include "entities/look/SmallComponents.h"

#include <gtest/gtest.h>

#include "engine/base/Testing.h"
#include "engine/collision/Collider.h"
#include "engine/scene/SceneObject.h"
#include "engine/types/Records.h"

namespace vantor {
namespace {

using namespace engine;

TEST(RaycastedYPositionTest, GlidesOverSmallStepsAndJumpsOverLargeOnes) {
  TestApp test;
  const auto ground = SceneObject::Create("ground");
  ground->Add<BoxCollider>().SetSize({20, 1, 20});
  const auto body = SceneObject::Create("body");
  body->Transform().SetPosition({0, 4, 0});
  const auto shadow = SceneObject::Create("shadow", &body->Transform());
  // The default smooth time of 10 would be far too slow for the seconds waited below.
  RecordFromJson(TypeInfoOf<RaycastedYPosition>(), &shadow->Add<RaycastedYPosition>(), R"({"_smoothTime": 0.3})");
  const auto height = [&] { return shadow->Transform().Position().y; };
  test.Frames();
  // The box is 1 high around y = 0, so its top is at 0.5.
  EXPECT_NEAR(height(), 0.5f, 0.01f);

  // The top is now at -2.5. That is 3 lower and under the limit of 5, so the shadow glides.
  ground->Transform().SetPosition({0, -3, 0});
  body->Transform().Translate({1, 0, 0});  // who stands still doesn't look
  test.Seconds(0.3);
  EXPECT_LT(height(), 0.4f);
  EXPECT_GT(height(), -2.4f);
  test.Seconds(3);
  EXPECT_NEAR(height(), -2.5f, 0.05f);
  ground->SetActive(false);
  body->Transform().Translate({1, 0, 0});
  test.Seconds(0.5);
  EXPECT_NEAR(height(), -1000, 0.01f);
}

}  // namespace
}  // namespace vantor
