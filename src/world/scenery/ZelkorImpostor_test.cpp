/*
 * Checks which views are chosen for a direction, and with what shares. The cases give the blend,
 * the direction, and the expected views from the nearest on; a list without views and one with a
 * single view follow.
 */
#include "world/scenery/ZelkorImpostor.h"

#include <gtest/gtest.h>

#include "engine/base/Testing.h"
#include "engine/picture/Texture.h"

namespace vantor {
namespace {

using namespace engine;

// Views from ahead, from 10 degrees to its side, and from above.
TEST(ZelkorImpostorTest, MixesTheNearestViews) {
  TestApp test;
  const auto picture = [] { return New<Sprite>(New<Texture>(Bitmap(1, 1))); };
  const float side = 10 * kRadians;
  const std::vector<ZelkorImpostorSO::ScreenshotInfo> views{
      {picture(), {0, 0, 1}}, {picture(), {std::sin(side), 0, std::cos(side)}}, {picture(), {0, 2, 0}}};
  // This lies 4 degrees from the first view and 6 from the second, which makes shares of 0.6 and
  // 0.4.
  const Vector3 between{std::sin(side * 0.4f), 0, std::cos(side * 0.4f)};
  const struct {
    ESmoothBlend blend;
    Vector3 direction;
    std::vector<int> order;
    std::vector<float> alphas;
  } cases[] = {
      {ESmoothBlend::None, {0, 0, 1}, {0}, {1}},
      {ESmoothBlend::None, {0, 1, 0}, {2}, {1}},
      {ESmoothBlend::TwoPoints, between, {0, 1}, {0.6f, 0.4f}},
      {ESmoothBlend::Triangle, {0, 0, 1}, {0, 1, 2}, {1, 0, 0}},
  };
  for (const auto& [blend, direction, order, alphas] : cases) {
    ZelkorImpostorUtils::Layers layers;
    ASSERT_EQ(ZelkorImpostorUtils::GetImpostorScreenshotBlendings(views, direction, blend, layers),
              static_cast<int>(order.size()));
    for (size_t i = 0; i < order.size(); ++i) {
      EXPECT_EQ(layers[i].sprite, views[static_cast<size_t>(order[i])].sprite);
      // In the triangle case the direction is the first corner itself, so the other two shares are
      // 0.
      EXPECT_NEAR(layers[i].alpha, alphas[i], 0.001f);
    }
  }
  ZelkorImpostorUtils::Layers layers;
  EXPECT_EQ(ZelkorImpostorUtils::GetImpostorScreenshotBlendings({}, {0, 0, 1}, ESmoothBlend::Triangle, layers), 0);
  // Two views are asked for, but a lone one counts once.
  EXPECT_EQ(ZelkorImpostorUtils::GetImpostorScreenshotBlendings({views[0]}, {0, 0, 1}, ESmoothBlend::TwoPoints, layers),
            1);
}

}  // namespace
}  // namespace vantor
