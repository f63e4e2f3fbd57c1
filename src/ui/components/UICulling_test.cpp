/*
 * Moves a small item around a container on a test screen and checks the alpha that culling gives
 * it, then takes the container away.
 */
#include "ui/components/UICulling.h"

#include <gtest/gtest.h>

#include "engine/interface/CanvasGroup.h"
#include "engine/interface/Testing.h"

namespace vantor {
namespace {

using namespace engine;

TEST(UICullingTest, HidesWhatLiesOutsideItsContainer) {
  TestScreen test;
  auto& container = test.AddRect("List", {100, 100, 400, 400});
  auto& item = test.Add<UICulling>("Item", {0, 0, 50, 50});
  item.SetContainer(Ref(&container));
  const auto group = item.Get<CanvasGroup>();
  // The container spans 100 to 500 both ways and the item is 50 wide. At x 50 it ends at 100 and
  // only touches; at 51 it overlaps by one.
  for (const auto& [place, alpha] : {std::pair(Vector2{50, 200}, 0.0f),
                                     {{51, 200}, 1.0f},
                                     {{499, 200}, 1.0f},
                                     {{500, 200}, 0.0f},
                                     {{200, 500}, 0.0f},
                                     {{200, 499}, 1.0f},
                                     {{200, 50}, 0.0f}}) {
    item.RectTransform()->SetAnchoredPosition(place);
    test.Frames();
    EXPECT_EQ(group->Alpha(), alpha) << place.x << " " << place.y;
  }
  // The item was hidden last, so when culling switches itself off the alpha is left at 0.
  DestroyNow(Ref(&container.Owner()));
  test.Frames();
  EXPECT_FALSE(item.IsEnabled());
  EXPECT_EQ(group->Alpha(), 0);
}

}  // namespace
}  // namespace vantor
