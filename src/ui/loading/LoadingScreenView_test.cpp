/*
 * Tests the loading screen as the game's own template builds it, and the splash screen with a
 * template and a clip written out here. The loading screen starts switched off, so a test enables
 * it before anything can be seen or tapped. The tests step time with Seconds and read the outcome
 * from the screen reader, the opened links or the scene.
 */
#include "ui/loading/LoadingScreenView.h"

#include <gtest/gtest.h>

#include "engine/input/ScreenReader.h"
#include "engine/interface/Canvas.h"
#include "engine/interface/CanvasGroup.h"
#include "engine/system/Application.h"
#include "engine/system/Device.h"
#include "session/identity/Testing.h"
#include "ui/loading/ZelkorSplashScreenView.h"
#include "ui/views/Testing.h"

namespace vantor {
namespace {

using namespace engine;

// The game's own loading screen, which is off at first.
class LoadingScreenViewTest : public testing::Test {
 protected:
  LoadingScreenViewTest() {
    const Ref<SceneObject> canvas = SceneObject::CreateRect("Canvas");
    canvas->Add<Canvas>().SetSortingOrder(1000);
    view = Content::Current()
               .Load<Template>("loading/LoadingScreen")
               ->Instantiate(&canvas->Transform())
               ->Get<LoadingScreenView>();
  }
  static bool HasElement(std::string_view name) { return ScreenReader::Current().findElement(name).has_value(); }
  void Tap(std::string_view name) { test.Tap(*SceneWorld::Current().FindByName(name)); }

  // Declared first, so it is built before the constructor loads the template and destroyed after
  // view.
  TestUi test;
  Ref<LoadingScreenView> view;
};

TEST_F(LoadingScreenViewTest, TellsOfAFailureFromBeforeItWasSwitchedOn) {
  // A second passes first, so the 0.5 seconds between the begin of a try and its popup are already
  // over.
  test.Seconds(1);
  // Called while the view is off: OnFailure opens the popup, and OnEnable keeps it because the
  // answer is still due.
  const auto answer = view->OnFailure();
  view->Owner().SetActive(true);
  test.Frames();
  EXPECT_TRUE(ScreenReader::Current().showsText("Failed loading services !"));  // before the popup's shade is over it
  test.Seconds(0.5);
  Tap("Retry");
  EXPECT_EQ(test.Await(answer), FAILURE_RESPONSE::RETRY);

  // The next failure is told when the player has had time to see that something was tried.
  const auto next = view->OnFailure();
  // The tap on Retry has restarted the clock: 0.4 seconds on, the popup is held back, and 0.6 on
  // it is there.
  test.Seconds(0.4);
  EXPECT_FALSE(HasElement("Retry"));
  test.Seconds(0.2);
  EXPECT_TRUE(HasElement("Retry"));
}

TEST_F(LoadingScreenViewTest, WritesToTheSupport) {
  view->Owner().SetActive(true);
  view->ShowTimeoutSupportButton();
  test.Frames();
  Tap("SlowSupport");
  const std::string start = "mailto:support@vantor.example?subject=Loading%20issue%20on%20Vantor&body=%0A-----";
  ASSERT_EQ(Application::Current().OpenedLinks().size(), 1u);
  EXPECT_EQ(Application::Current().OpenedLinks()[0].substr(0, start.size()), start);
  // The identity services come only later in this test, so the first mail has no line for the
  // device.
  EXPECT_EQ(Application::Current().OpenedLinks()[0].find("Device%20Id"), std::string::npos);
  Device::Current().SetUniqueId("device-1");
  ServeIdentity(test);
  Tap("SlowSupport");
  ASSERT_EQ(Application::Current().OpenedLinks().size(), 2u);
  EXPECT_NE(Application::Current().OpenedLinks()[1].find(LoadingScreenView::EscapeUrl(
                "\n\tAnalytics User Id: device-1\n\tDevice Id: device-1\n\tAuthentication Id: device-1")),
            std::string::npos);
  // In UTF-8 é is two bytes and becomes two escapes, while ~ and the digits stay as they are.
  EXPECT_EQ(LoadingScreenView::EscapeUrl("a+b & ~é\n100%"), "a%2Bb%20%26%20~%C3%A9%0A100%25");
}

TEST_F(LoadingScreenViewTest, FadesOutUnlessItHasToGoAtOnce) {
  view->Owner().SetActive(true);
  const Ref<CanvasGroup> group = view->Get<CanvasGroup>();
  view->Close(false).Forget();
  // By default the fade lasts 0.5 seconds: at 0.4 it is under way, at 0.6 the object is destroyed
  // and the reference empty.
  test.Seconds(0.4);
  EXPECT_LT(group->Alpha(), 0.5f);
  test.Seconds(0.2);
  EXPECT_FALSE(view);
}

// The logo's clip tells when it has ended.
constexpr const char* kLogoClip = R"({"events": [{"time": 0.5, "operation": "OnAnimationFinished"}]})";
constexpr const char* kSplash = R"({
  "name": "Splash", "rect": {}, "components": [{
    "type": "Zelkor.GameLoading.ZelkorSplashScreenView", "_progressBar": "#", "_failurePopup": "#popup",
    "_retryButton": "#button", "_failureSupportButton": "#button", "_timeoutSupportButton": "#button",
    "_zelkorLogo": "#logo", "_afterAnimationContainer": "#rest"}],
  "children": [
    {"name": "Popup", "id": "popup"}, {"name": "Rest", "id": "rest"},
    {"name": "Button", "id": "button", "components": [{"type": "Zelkor.UI.ButtonView"}]},
    {"name": "Logo", "id": "logo", "active": false, "components": [
      {"type": "engine.ClipPlayer", "clip": "Logo"}, {"type": "Zelkor.GameLoading.AnimatedZelkorLogo"}]}]
})";

TEST(ZelkorSplashScreenViewTest, ComesBehindTheLogo) {
  TestUi test({{"Logo.clip.json", kLogoClip}, {"Splash.template.json", kSplash}});
  const auto splash = Content::Current().Load<Template>("Splash")->Instantiate()->Get<ZelkorSplashScreenView>();
  // "Rest" is part of the template from the start, so not being found means that it is hidden.
  const auto isThere = [] { return static_cast<bool>(SceneWorld::Current().FindByName("Rest")); };
  EXPECT_FALSE(isThere());
  const Task<> animation = splash->RunAnimation();
  // The clip's event comes at 0.5 seconds, so at 0.4 the rest still has to be hidden.
  test.Seconds(0.4);
  EXPECT_FALSE(isThere());
  test.Await(animation);
  EXPECT_TRUE(isThere());
}

}  // namespace
}  // namespace vantor
