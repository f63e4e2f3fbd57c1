/*
 * Checks the tag against the shared list of targets and the sorted canvases, in a bare app without
 * the tutorial service.
 */
#include "screens/tutorials/TutorialTag.h"

#include <gtest/gtest.h>

#include "engine/base/Testing.h"
#include "engine/interface/Button.h"
#include "engine/interface/Canvas.h"
#include "screens/tutorials/PointerStepSharedDataSO.h"

namespace vantor {
namespace {

using namespace engine;

class TutorialTagTest : public testing::Test {
 protected:
  TutorialTag& Tagged(std::string tag) {
    SceneObject& object = *SceneObject::CreateRect("Button", &_canvas->Transform());
    object.Add<Button>();
    auto& added = object.Add<TutorialTag>();
    added.SetTag(std::move(tag));
    return added;
  }

  TestApp _app;
  Ref<Canvas> _canvas = Ref(&SceneObject::CreateRect("Screen")->Add<Canvas>());
  PointerStepSharedDataSO& _targets = PointerStepSharedDataSO::Instance();
};

// For a moment both rows carry "row_1", as happens when a list is filled anew row by row.
TEST_F(TutorialTagTest, RowsThatAreUsedAgainExchangeTheirTags) {
  TutorialTag& first = Tagged("Row_0");
  TutorialTag& second = Tagged("row_1");
  EXPECT_EQ(_targets.TryGetTutorialTag("ROW_0").Get(), &first);

  first.SetTag("row_1");
  EXPECT_FALSE(_targets.TryGetTutorialTag("row_0"));
  // The second row gives up "row_1" here, which must not remove the first row that has taken it
  // over.
  second.SetTag("row_0");
  EXPECT_EQ(_targets.TryGetTutorialTag("row_0").Get(), &second);
  EXPECT_EQ(_targets.TryGetTutorialTag("row_1").Get(), &first);

  // A destroyed object leaves the list by itself, through OnDestroy.
  DestroyNow(Ref(&first.Owner()));
  EXPECT_FALSE(_targets.TryGetTutorialTag("row_1"));
}

TEST_F(TutorialTagTest, TellsOfPressesWhileItIsOn) {
  std::vector<std::string> pressed;
  const Subscription listening =
      _targets.OnTagPressed.Subscribe([&](const std::string& tag) { pressed.push_back(tag); });
  TutorialTag& tag = Tagged("Play");
  const Ref<Button> button = tag.Get<Button>();
  button->Click();
  tag.Owner().SetActive(false);
  // Raises the event directly, past the button; the tag has dropped its subscription on being
  // disabled, so only the first press is told.
  button->onClick.Raise();
  EXPECT_EQ(pressed, std::vector<std::string>{"play"});
}

TEST_F(TutorialTagTest, LiesOnTopOnlyWhileItIsPointedAt) {
  TutorialTag& tag = Tagged("play");
  tag.BringCanvasElementFront();
  // Lifting twice must not add a second canvas.
  tag.BringCanvasElementFront();
  EXPECT_TRUE(tag.IsUIElement());
  EXPECT_EQ(Canvases::Current().Sorted().back()->SortingOrder(), 5000);
  tag.ResetCanvasElementToNormalPosition();
  _app.Frames();
  EXPECT_FALSE(tag.IsUIElement());
  // Only the canvas of the screen is left, so the one added for lifting is really gone.
  EXPECT_EQ(Canvases::Current().Sorted(), std::vector<Canvas*>{_canvas.Get()});
}

}  // namespace
}  // namespace vantor
