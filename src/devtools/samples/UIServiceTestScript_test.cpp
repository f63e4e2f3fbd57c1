/*
 * Taps through the sample scene as a player would and compares the log with the expected lines.
 * The fixture loads the scene, Tap presses elements by name, and Lines takes the log written since
 * its last call.
 */
#include "devtools/samples/UIServiceTestScript.h"

#include <gtest/gtest.h>

#include "core/services/GetService.h"
#include "devtools/samples/TestViews.h"
#include "engine/content/ContentScenes.h"
#include "engine/input/ScreenReader.h"
#include "ui/views/Testing.h"

namespace vantor {
namespace {

using namespace engine;

struct SampleViewsTest : testing::Test {
  SampleViewsTest() {
    // The status is set before the scene exists, so its script finds the services ready. The log
    // is cleared at the end, so lines from the start don't reach the tests.
    ServicesManager::Instance().SetStatus(ServicesLocatorStatus::INITIALIZED);
    Content::Current().Load<Template>("devtools/SampleViews")->Instantiate();
    test.Frames(2);
    test.log.clear();
  }
  void Tap(const std::string& element) {
    const auto point = ScreenReader::Current().findElement(element);
    ASSERT_TRUE(point) << element;
    Input::Current().PressPointer(0, *point);
    test.Frames();
    Input::Current().ReleasePointer(0, *point);
    // Leaves time for the views to load and finish their animations before the log is read.
    test.Seconds(1);
  }
  // The lines since the last call, without the numbers of their frames.
  std::string Lines() {
    std::string lines;
    for (const LogEntry& entry : std::exchange(test.log, {})) {
      // Cuts off the frame number: "[12] Setting Game Page" becomes "Setting Game Page". Without a
      // space, find gives npos, and adding 1 wraps to 0, which keeps the whole text.
      lines += entry.text.substr(entry.text.find(' ') + 1) + "; ";
    }
    return lines;
  }
  TestUi test;
};

TEST_F(SampleViewsTest, EachStepIsTold) {
  Tap("GamePage");
  EXPECT_EQ(Lines(), "Setting Game Page; Test Game Page loaded! Success? True; ");
  Tap("ClosePage");
  EXPECT_EQ(Lines(), "TestGamePage hidden; ");
  Tap("MenuPage");
  EXPECT_EQ(Lines(), "Setting Menu Page; Test Menu Page loaded! Success? True; ");
  Tap("Popup2");
  EXPECT_EQ(Lines(), "OnShowStarted; OnShowEnded; TestPopupQueue loaded! Success? True; ");
  Tap("Ok");
  EXPECT_EQ(Lines(), "OnHideStarted; OnHideEnded; ");
}

TEST_F(SampleViewsTest, APopupTellsWhetherThePlayerAgreed) {
  for (const char* button : {"Ok", "Close"}) {
    const auto answer =
        GetService<UIService>()->PromptPopupAsync<TestPopupStack2>(New<GenericAssetConfig>("TestPopupStack2", true));
    // The popup must be on screen before its button can be found.
    test.Seconds(1);
    Tap(button);
    ASSERT_TRUE(answer.IsCompleted());
    EXPECT_EQ(answer.Result(), button == std::string("Ok"));
  }
}

}  // namespace
}  // namespace vantor
