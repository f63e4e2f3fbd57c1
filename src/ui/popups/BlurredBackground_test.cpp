/*
 * Checks the blurred background against a scene with known colours: what the picture contains,
 * when a new screen size brings a new one, and that each shot ends and gives its group the alpha
 * back. Add makes the component disabled, so TakeShot is what enables it and starts the request.
 */
#include "ui/popups/BlurredBackground.h"

#include <gtest/gtest.h>

#include "engine/content/TemplateReader.h"
#include "engine/interface/CanvasGroup.h"
#include "engine/interface/Image.h"
#include "engine/interface/Testing.h"
#include "engine/picture/Rendering.h"
#include "engine/picture/Texture.h"
#include "engine/system/Device.h"
#include "engine/types/Json.h"

namespace vantor {
namespace {

using namespace engine;

// The left half of the screen is white, the right one black; a red square lies on the left one.
struct BlurredBackgroundTest : testing::Test {
  BlurredBackgroundTest() {
    Device::Current().screen.SetSize(160, 160);
    // Lets the canvas follow the new screen size before its own size is read.
    test.Frames();
    const Vector2 size = test.canvas->RectTransform()->Size();
    test.Add<Image>("White", {0, 0, size.x / 2, size.y});
    group = Ref(&test.Add<CanvasGroup>("Red", {size.x * 0.2f, size.y * 0.4f, size.x * 0.2f, size.y * 0.2f}));
    group->Owner().Add<Image>().SetColor({1, 0, 0, 1});
    // A value other than 1 shows whether a shot restores the alpha it found.
    group->SetAlpha(0.7f);
  }
  // The settings are JSON fields without braces, pasted into the template after the type.
  BlurredBackground& Add(const std::string& settings) {
    const JsonDocument json(
        R"({"name": "Behind", "rect": {"anchorMin": [0, 0], "anchorMax": [1, 1], "sizeDelta": [0, 0]},
      "components": [{"type": "vantor.BlurredBackground", "enabled": false,
                      "_settings": {"type": "vantor.BlurSettings", )" +
        settings + "}}]}");
    const Ref<SceneObject> object(TemplateReader("test").Read(json.Root()));
    object->Transform().SetParent(&test.canvas->Transform(), false);
    return *object->Get<BlurredBackground>();
  }
  // Red, green and blue of a point of the screen.
  static std::vector<int> At(const Bitmap& picture, int x, int y) {
    const uint8_t* pixel = picture.At(x, y);
    return {pixel[0], pixel[1], pixel[2]};
  }
  TestScreen test;
  Ref<CanvasGroup> group;
};

TEST_F(BlurredBackgroundTest, ShowsWhatLiesBehindButTheHiddenGroup) {
  BlurredBackground& behind = Add(R"("_downsample": 4)");
  const Task<> shot = behind.TakeShot(group);
  EXPECT_EQ(behind.Color(), kClear);
  test.Await(shot);
  EXPECT_EQ(behind.Color(), kWhite);
  // Enough for the five animated frames of the default settings.
  test.Frames(8);
  const Bitmap picture = test.Await(Rendering::Current().TakePicture());
  // The red square spans 32 to 64 across and 64 to 96 upwards, so this is its middle. Red in the
  // copy would make the first two channels differ.
  const std::vector<int> left = At(picture, 48, 80);
  EXPECT_TRUE(left[0] > 230 && left[0] == left[1]) << left[0] << " " << left[1];  // nothing red
  EXPECT_EQ(At(picture, 155, 80), (std::vector<int>{0, 0, 0}));
  // White and black meet at x = 80. The blur has to leave a slope there: less than white at the
  // edge, darker 8 pixels on, but not yet black.
  const int edge = At(picture, 80, 80)[0], next = At(picture, 88, 80)[0];
  EXPECT_TRUE(edge < 250 && edge > next && next > 5) << edge << " " << next;
}

TEST_F(BlurredBackgroundTest, AScreenThatKeepsItsNewSizeGetsANewPicture) {
  BlurredBackground& behind = Add(R"("_downsample": 4)");
  // The parent of the group in front has this one, so it's the group that a renewal hides.
  const CanvasGroup& popups = test.canvas->Owner().Add<CanvasGroup>();
  test.Await(behind.TakeShot(group));
  const auto shape = [&] { return std::pair(behind.MainTexture()->Width(), behind.MainTexture()->Height()); };
  // Each width lasts for one frame, which starts the waiting time again, so the first copy of 160
  // / 4 = 40 pixels stays.
  for (int width = 170; width <= 320; width += 10) {
    Device::Current().screen.SetSize(width, 160);
    test.Frames();
    EXPECT_EQ(shape(), std::pair(40, 40)) << "while it still changes";
  }
  // Shorter than the 0.2 seconds that a size must last. The loop then runs until the renewal hides
  // the popups.
  test.Seconds(0.15);
  while (popups.Alpha() == 1) test.Frames();
  test.Seconds(0.3);
  // 320 / 4 and 160 / 4.
  EXPECT_EQ(shape(), std::pair(80, 40));
  EXPECT_EQ(behind.Color(), kWhite);
  EXPECT_EQ(popups.Alpha(), 1);
}

TEST_F(BlurredBackgroundTest, EveryShotEnds) {
  BlurredBackground& behind = Add(R"("_skipFirstFrames": 2)");
  const Ref<CanvasGroup> other(&test.Add<CanvasGroup>("Other", {0, 0, 10, 10}));
  const Task<> first = behind.TakeShot(group);
  EXPECT_EQ(group->Alpha(), 0);
  // Taking a second shot ends the first at once, before the two skipped frames are over, and its
  // group is visible again.
  const Task<> second = behind.TakeShot(other);
  EXPECT_TRUE(first.IsCompletedSuccessfully());
  EXPECT_EQ(group->Alpha(), 0.7f);
  test.Frames(5);
  EXPECT_TRUE(second.IsCompletedSuccessfully());
  EXPECT_EQ(other->Alpha(), 1);
  EXPECT_TRUE(behind.TakeShot(group).IsCompletedSuccessfully());  // it has its picture

  // Disabling drops the picture, so the next shot has to wait again. Switching the object off then
  // ends it through OnDisable.
  behind.SetEnabled(false);
  const Task<> hidden = behind.TakeShot(group);
  behind.Owner().SetActive(false);
  EXPECT_TRUE(hidden.IsCompletedSuccessfully());
  EXPECT_EQ(group->Alpha(), 0.7f);
  // On an inactive object a shot ends at once and hides nothing.
  EXPECT_TRUE(behind.TakeShot(group).IsCompletedSuccessfully());
}

}  // namespace
}  // namespace vantor
