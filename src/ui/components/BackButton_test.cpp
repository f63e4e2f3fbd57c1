/*
 * Checks which handler the back key reaches. Two buttons add their names to one string when they
 * are clicked, and Press clears it, plays a key press and release over some frames and returns
 * what was added. An empty result therefore means that no button was clicked.
 */
#include "ui/components/BackButton.h"

#include <gtest/gtest.h>

#include "core/services/Testing.h"
#include "engine/input/Input.h"
#include "engine/interface/CanvasGroup.h"
#include "ui/components/ButtonView.h"

namespace vantor {
namespace {

using namespace engine;

struct BackButtonTest : testing::Test {
  BackButtonTest() : service(Serve<BackButtonService>(test)) {
    // Page comes first, so popup is the newer handler in the tests below.
    page = Button("page;");
    popup = Button("popup;");
  }
  Ref<ButtonView> Button(const char* name) {
    SceneObject& object = *SceneObject::Create(name);
    // A group for each button lets a test hide one and leave the other visible.
    object.Add<CanvasGroup>();
    ButtonView& button = object.Add<ButtonView>();
    button.OnClick.Add([this, name] { pressed += name; });
    object.Add<BackButton>();
    test.Frames();
    return Ref(&button);
  }
  std::string Press(Key key = Key::Escape) {
    pressed.clear();
    Input::Current().PressKey(key);
    test.Frames();
    Input::Current().ReleaseKey(key);
    test.Frames();
    return pressed;
  }

  TestApp test;
  Ref<BackButtonService> service;
  Ref<ButtonView> page, popup;
  std::string pressed;
};

TEST_F(BackButtonTest, PressesTheNewestThatCanBeSeen) {
  EXPECT_EQ(Press(), "popup;");
  EXPECT_EQ(Press(Key::BackButton), "popup;");
  const auto visible = popup->Get<CanvasGroup>();
  visible->SetAlpha(0);  // kept for its next use
  EXPECT_EQ(Press(), "page;");
  visible->SetAlpha(1);
  // Here the handler is inactive, while above it was active and only unseen; both must lead to
  // page.
  popup->Owner().SetActive(false);
  EXPECT_EQ(Press(), "page;");
  popup->Owner().SetActive(true);
  popup->SetEnabled(false);  // its own rules refuse the click, and nobody else gets it
  EXPECT_EQ(Press(), "");

  SceneObject& question = *SceneObject::Create("Question");
  // As the newest handler it takes the key and does nothing with it, so popup stays silent
  // although it is enabled again.
  question.Add<BackButtonIgnore>();
  popup->SetEnabled(true);
  EXPECT_EQ(Press(), "");
  question.SetActive(false);
  EXPECT_EQ(Press(), "popup;");
  EXPECT_TRUE(test.log.empty());
}

TEST_F(BackButtonTest, HearsTheKeyOnceAfterASecondStart) {
  service->ResetService();
  // Only the action is gone. The handlers are still in the list, which is why popup answers after
  // AsyncInit without registering again.
  EXPECT_EQ(Press(), "");
  test.Await(service->AsyncInit());
  EXPECT_EQ(Press(), "popup;");
}

}  // namespace
}  // namespace vantor
