/*
 * Runs the timer on a clock that is moved by hand, and takes the focus away and gives it back at
 * chosen moments. The tests then compare its sums, and the changes that its listener heard, with
 * the expected ones.
 */
#include "framework/time/GameTimerService.h"

#include <gtest/gtest.h>

#include "engine/base/Testing.h"

namespace vantor {
namespace {

class GameTimerServiceTest : public testing::Test {
 protected:
  GameTimerServiceTest() {
    // Listens before AsyncInit, so that a change raised while the service starts would be noticed.
    timer->OnFocusChanged.Add([this](bool hasFocus) { heard.push_back(hasFocus); });
    test.Await(timer->AsyncInit());
  }
  void GoTo(double seconds) { clock->Advance(seconds - clock->RealTime()); }
  void SetFocusAt(double seconds, bool focus) {
    GoTo(seconds);
    test.app.SetFocus(focus);
  }

  // Declared before the app, which takes ownership of it; this pointer stays to move the clock.
  engine::SteppedClock* clock = new engine::SteppedClock;
  engine::TestApp test{0, std::unique_ptr<engine::Clock>(clock)};
  engine::Ptr<GameTimerService> timer = engine::New<GameTimerService>();
  std::vector<bool> heard;
};

TEST_F(GameTimerServiceTest, TimeOutOfFocusIsNoPlayTime) {
  SetFocusAt(100, false);
  GoTo(130);
  // The span is still open here: 130 less the 30 seconds since 100.
  EXPECT_FLOAT_EQ(timer->GetPlaytimeSinceStartup(), 100);
  SetFocusAt(160, true);
  GoTo(200.5);
  EXPECT_FLOAT_EQ(timer->GetPlaytimeSinceStartup(), 140.5f);
  EXPECT_EQ(heard, (std::vector{false, true}));
  EXPECT_FLOAT_EQ(timer->GetTimeOffFocusBetween(120, 150), 30);
  EXPECT_FLOAT_EQ(timer->GetTimeOffFocusBetween(0, 90), 0);
  EXPECT_FLOAT_EQ(timer->GetPlaytimeSinceStartup(110), 100);
}

TEST_F(GameTimerServiceTest, AResetBeginsAnew) {
  SetFocusAt(100, false);
  SetFocusAt(160, true);
  SetFocusAt(290, false);
  GoTo(300);
  timer->ResetService();
  SetFocusAt(320, true);  // nobody hears it
  test.Await(timer->AsyncInit());
  EXPECT_EQ(heard, (std::vector{false, true, false, true}));
  GoTo(330);
  // The reset was at 300 and the focus came back at 320, so 20 of these 30 seconds don't count.
  EXPECT_FLOAT_EQ(timer->GetRealtimeSinceReset(), 30);
  EXPECT_FLOAT_EQ(timer->GetTimeOffFocusSinceReset(), 20);
  EXPECT_FLOAT_EQ(timer->GetPlaytimeSinceReset(), 10);
  // At 200 there had been no reset: 200 less the 60 from 100 to 160.
  EXPECT_FLOAT_EQ(timer->GetPlaytimeSinceReset(200), 140);
  EXPECT_FLOAT_EQ(timer->GetTimeOffFocusSinceStartup(), 90);
}

}  // namespace
}  // namespace vantor
