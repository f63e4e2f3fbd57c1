/*
 * Checks the timers, the hold button and the switch by letting the test app's time run and reading
 * what the widgets show. The timer tests serve a TestClock first, since a TimerView without a
 * clock hides its text.
 */
#include "ui/buttons/TimerView.h"

#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>

#include "engine/interface/Button.h"
#include "engine/interface/Image.h"
#include "engine/interface/Label.h"
#include "engine/system/Testing.h"
#include "ui/buttons/HoldButton.h"
#include "ui/buttons/Testing.h"
#include "ui/buttons/ToggleButton.h"

namespace vantor {
namespace {

using namespace engine;

struct TimerViewTest : testing::Test {
  template <class T>
  T& Add(const char* address) {
    return *Content::Current().Load<Template>(address)->Instantiate(&test.canvas->Transform())->Get<T>();
  }
  TestButtons test;
};

TEST_F(TimerViewTest, EndsASecondAfterItHasShownZero) {
  const auto clock = TestClock::Serve(test);
  TimerView& timer = Add<TimerView>("ui/Timer");
  const Label& text = *timer.Transform().Find("Text")->Get<Label>();
  int ends = 0;
  timer.OnTimerEnded.Add([&] { ++ends; });
  // 7,500 seconds are 2 hours and 5 minutes; the half second over keeps the text from falling to
  // 2h 4m before it is read.
  timer.Initialize(clock->TimestampMillisecondsUtc() + 7'500'500, "Back in {0}");
  EXPECT_EQ(text.Text(), "Back in 2h 5m");
  // No template is given, so the text keeps "Back in {0}".
  timer.Initialize(clock->TimestampMillisecondsUtc() + 1'500);
  std::string seen;
  for (int i = 0; i < 4; ++i) {
    seen += (text.Owner().IsActive() ? text.Text() : "gone") + (ends > 0 ? "! " : " ");
    // A little more than the timer's own pause of one second, so each step brings one tick.
    test.Seconds(1.001);
  }
  // About 1500, 500, -500 and -1500 ms are left at the four looks. The text hides at the third,
  // and the end is heard by the fourth.
  EXPECT_EQ(seen, "Back in 0m 1s Back in 0m 0s gone gone! ");
  timer.Initialize(0);
  EXPECT_FALSE(timer.Owner().IsActive());
  test.Seconds(3);
  EXPECT_EQ(ends, 1);
}

TEST_F(TimerViewTest, CountsAlikeInAllTimeZones) {
  // The device is put 9 hours from UTC; a countdown that mixed local time into its sum would be
  // wrong by that much.
  static_cast<SteppedClock&>(App::Current().Clock()).SetUtcOffset(std::chrono::hours(9));
  const auto clock = TestClock::Serve(test);
  TimerView& timer = Add<TimerView>("ui/Timer");
  timer.Initialize(clock->TimestampMillisecondsUtc() + 7'200'000);
  EXPECT_EQ(timer.Transform().Find("Text")->Get<Label>()->Text(), "2h 0m");
}

TEST_F(TimerViewTest, OneWithAFunctionBeginsAnew) {
  const auto clock = TestClock::Serve(test);
  const TestFolder folder;
  std::ofstream(folder / "Again.template.json") << R"({"rect": {},
      "components": [{"type": "Zelkor.UI.Components.FuncTimerView", "timerText": "#text"}],
      "children": [{"rect": {}, "id": "text", "components": [{"type": "engine.Label"}]}]})";
  Content::Current().Mount(folder);
  auto& timer = Add<FuncTimerView>("Again");
  int asked = 0, ends = 0;
  timer.OnTimerEnded.Add([&] { ++ends; });
  // The first answer comes within Initialize and the other two after an end. The third is 0, so
  // there are three questions but only two ends, and the timer hides.
  timer.Initialize([&] { return ++asked < 3 ? clock->TimestampMillisecondsUtc() + 500 : 0; });
  test.Seconds(10);
  EXPECT_EQ(asked, 3);
  EXPECT_EQ(ends, 2);
  EXPECT_FALSE(timer.Owner().IsActive());
}

TEST_F(TimerViewTest, AHeldButtonSpeedsUp) {
  auto& button = test.Add<Button>("Hold", {0, 0, 100, 100}).Owner().Add<HoldButton>();
  button.Owner().Add<Image>();
  std::vector<double> times;
  double start = 0;
  button.OnHold.Add([&] { times.push_back(App::Current().Clock().RealTime() - start); });
  // The second press must give the same times as the first, which shows that a release sets the
  // counter back.
  for (int press = 0; press < 2; ++press) {
    times.clear();
    start = App::Current().Clock().RealTime() + 0.02;
    test.Press({50, 50});
    test.Seconds(3.3);
    test.Release({50, 50});
    test.Seconds(1);
    ASSERT_EQ(times.size(), 6u);
    // Sums of the default pauses: 0 + 1, + 0.82, + 0.64, + 0.46, + 0.28. The tolerance leaves room
    // for pauses that end on a frame.
    const double expected[] = {0, 1.0, 1.82, 2.46, 2.92, 3.2};
    for (size_t i = 0; i < times.size(); ++i) EXPECT_NEAR(times[i], expected[i], 0.15) << i;
  }
  button.SetInteractable(false);
  test.Press({50, 50});
  EXPECT_EQ(times.size(), 6u);
  // The pointer is still down from the press above, so the waiting routine fires as soon as the
  // button can interact.
  button.SetInteractable(true);
  test.Frames(2);
  EXPECT_EQ(times.size(), 7u);
}

TEST_F(TimerViewTest, ASwitchTurnsBackFromWhereItIs) {
  ToggleButton& button = Add<ToggleButton>("ui/Switch");
  const RectTransform& knob = *button.Transform().Find("Knob")->Owner().RectTransform();
  button.SetAnimatedState(true);
  test.Seconds(0.1);
  // The knob goes from 0 to 80, and this is taken while it is still on its way.
  const float halfway = knob.AnchoredPosition().x;
  EXPECT_GT(halfway, 10);
  button.SetAnimatedState(false);
  test.Frames();
  // One frame after turning back it must still be near that place; a jump to either end before
  // moving would show here.
  EXPECT_NEAR(knob.AnchoredPosition().x, halfway, 20);
  test.Seconds(0.4);
  EXPECT_EQ(knob.AnchoredPosition().x, 0);
  // SetState moves the knob at once, with no time passing before the check.
  button.SetState(true);
  EXPECT_EQ(knob.AnchoredPosition().x, 80);
}

TEST_F(TimerViewTest, ASwitchCanBeSetBeforeItWakes) {
  const Ref<SceneObject> page = SceneObject::CreateAsleep("Page", true);
  const Ref<ToggleButton> button =
      Content::Current().Load<Template>("ui/Switch")->Instantiate(&page->Transform())->Get<ToggleButton>();
  // Set while the page is asleep; the state has to hold once the switch wakes under the canvas.
  button->SetState(true);
  page->Transform().SetParent(&test.canvas->Transform(), false);
  const RectTransform& knob = *button->Transform().Find("Knob")->Owner().RectTransform();
  EXPECT_EQ(knob.AnchoredPosition().x, 80);
  button->SetState(false);
  EXPECT_EQ(knob.AnchoredPosition().x, 0);
}

}  // namespace
}  // namespace vantor
