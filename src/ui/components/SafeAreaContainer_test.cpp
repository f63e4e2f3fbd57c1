/*
 * Checks the anchors and offsets of a safe area container for several settings, then on a turned
 * and on an empty screen, and at last without any canvas.
 */
#include "ui/components/SafeAreaContainer.h"

#include <gtest/gtest.h>

#include "engine/interface/Testing.h"
#include "engine/types/Records.h"

namespace vantor {
namespace {

using namespace engine;

TEST(SafeAreaContainerTest, FitsIntoWhatIsFree) {
  struct Case {
    const char* settings;
    Rect safeArea;
    Vector2 min, max;
  };
  // In the last case the minimum of 40 replaces the 20 below, which is 0.02 of 2000, while the 200
  // above already exceed the minimum of 100 and give 0.9.
  for (const Case& c : {
           Case{"{}", {0, 0, 1000, 2000}, {0, 0}, {1, 1}},
           Case{"{}", {100, 200, 850, 1700}, {0.1f, 0.1f}, {0.95f, 0.95f}},
           Case{R"({"_conformX": false})", {0, 0, 900, 1900}, {0, 0}, {1, 0.95f}},
           Case{R"({"_conformY": false})", {100, 100, 900, 1800}, {0.1f, 0}, {1, 1}},
           Case{R"({"_minimumOffset": {"bottom": 40, "top": 100}})", {0, 20, 1000, 1780}, {0, 0.02f}, {1, 0.9f}},
       }) {
    TestScreen test;
    Screen& screen = Device::Current().screen;
    screen.SetSize(1000, 2000);
    screen.safeArea = c.safeArea;
    auto& container = test.Add<SimpleSafeAreaContainer>("Safe", {0, 0, 0, 0});
    // The settings come after the component was added, so the frame that follows has to apply
    // them.
    FromJsonOver(c.settings, container);
    test.Frames();
    const auto rect = container.RectTransform();
    EXPECT_LT(Distance(rect->AnchorMin(), c.min) + Distance(rect->AnchorMax(), c.max), 1e-5f) << c.settings;
    EXPECT_EQ(container.GetSafeAreaOffset().bottom, std::lround(c.min.y * 2000)) << c.settings;
    EXPECT_EQ(container.GetSafeAreaOffset().right, std::lround((1 - c.max.x) * 1000)) << c.settings;

    // Expects SetSize to bring a safe area as wide as the new screen: the second case's old one,
    // ending at 950, would give 0.475. For the same reason the case's area is set after the size
    // above.
    screen.SetSize(2000, 1000);  // turned
    test.Frames();
    EXPECT_EQ(rect->AnchorMax().x, 1);
    // The anchors must survive a screen of no size unchanged.
    screen = {.width = 0, .height = 0};
    test.Frames();
    EXPECT_EQ(rect->AnchorMax().x, 1);
  }
}

TEST(SafeAreaContainerTest, NeedsACanvas) {
  // This app comes without the canvas of a TestScreen.
  TestApp test;
  auto& lost = SceneObject::CreateRect("Lost")->Add<SimpleSafeAreaContainer>();
  test.Frames();
  EXPECT_FALSE(lost.IsEnabled());
  EXPECT_TRUE(test.Logged("RectTransform for target Canvas was null. Safe Area was ignored.", LogKind::Exception));
}

}  // namespace
}  // namespace vantor
