// Asks the player something over the chase, which goes on behind it; saved as question.png where the tests run.
#include <gtest/gtest.h>

#include "app/showcase/Chase.h"
#include "engine/content/ContentScenes.h"
#include "engine/picture/Rendering.h"
#include "engine/system/Device.h"
#include "ui/popups/TextPopup.h"
#include "ui/styles/StylesList.h"
#include "ui/views/Testing.h"

namespace vantor {
namespace {

using namespace engine;

// Shows that a popup and the scene behind it run side by side: the train must move while the
// question is open, and the answer must still arrive.
TEST(Question, IsAskedOverARunningScene) {
  TestUi test;
  Device::Current().screen.SetSize(270, 480);
  SceneWorld::Current().SetSource(New<ContentScenes>());
  test.Await(SceneWorld::Current().Load("Chase", true)->Done());
  const Ref<Chase> chase = SceneWorld::Current().FindFirst<Chase>();
  // Set before OnStart reads it; a small crowd will do behind a popup.
  chase->chaserCount = 40;
  test.Seconds(1);
  Rendering::Current().SetDrawsForFeatures(true);
  const auto button = [](const char* text) { return GameButtonBuilder().Text(text); };
  // The task is kept and not awaited here, since it can't end before a button is tapped further
  // down.
  const Task<ETextPopupResult> answer =
      EnqueueTextPopupAsync(test.ui, TextPopupBuilder()
                                         .Title("Leave?")
                                         .Message("The Burrs would get the <color=#D8731A>Amber Valley</color> back.")
                                         .Sprite("icons/Nell")
                                         .LeftButton(button("Leave").Style(StylesList::ButtonActions::cancellation))
                                         .RightButton(button("Stay")));
  test.Seconds(0.8);
  // Noted before the picture and compared after another 0.2 seconds. At its default speed of 6.5
  // the train covers 1.3 units in that time, so an equal position would mean that the scene stands
  // still.
  const Vector3 place = chase->middle->Position();
  SavePng(testing::TempDir() + "question.png", test.Await(Rendering::Current().TakePicture()));
  test.Seconds(0.2);
  EXPECT_NE(chase->middle->Position(), place);
  const Ref<TextPopupView> popup = test.root->PopupsHolder()->Owner().GetInChildren<TextPopupView>();
  // The button is found by the names in the popup's hierarchy, so renaming one of them breaks this
  // line.
  test.Tap(popup->Transform().Find("Panel/Buttons/Right")->Owner());
  EXPECT_EQ(test.Await(answer), ETextPopupResult::RightButton);
}

}  // namespace
}  // namespace vantor
