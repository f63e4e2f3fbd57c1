/*
 * Tests the date service and the timer in a test app whose time is advanced with test.Seconds.
 * TestClock sets both clocks itself, the local one two hours ahead of UTC. The timer tests collect
 * the events as letters in one string, which shows their order as well as their number.
 */
#include "framework/time/ATimer.h"

#include <gtest/gtest.h>

#include "core/async/MainThreadExecutor.h"
#include "engine/base/Testing.h"
#include "engine/scene/SceneObject.h"

namespace vantor {
namespace {

using engine::LocalTime;
using engine::UtcTime;
using std::chrono::local_days;
using std::chrono::sys_days;
using std::chrono::year;
using namespace std::chrono_literals;

struct TestClock : ADateService {
  explicit TestClock(UtcTime now) {
    SetUtcClock(now);
    SetLocalClock(LocalTime(now.time_since_epoch()) + 2h);
  }
  engine::Task<> UpdateRealTime() override { co_return; }
};

TEST(ADateServiceTest, TellsWhatIsLeftOfDaysAndWeeks) {
  engine::TestApp test;
  TestClock clock(sys_days(year(2025) / 12 / 31) + 21h);  // a Wednesday
  EXPECT_EQ(clock.GetTodayUtcStringFormat(), "2025_12_31");
  EXPECT_EQ(clock.GetSecondsLeftToday(), 3600);
  EXPECT_EQ(clock.GetSecondsLeftTodayUtc(), 3 * 3600);
  // Three hours of Wednesday are left, then the four whole days from Thursday to Sunday.
  EXPECT_EQ(clock.GetSecondsLeftUntilMondayUtc(), (4 * 24 + 3) * 3600);
  EXPECT_EQ(clock.GetSecondsSince(clock.TimestampSeconds() - 5), 5);
  EXPECT_EQ(clock.GetSecondsSince(clock.TimestampSeconds() + 5), 0);

  test.Seconds(2);
  EXPECT_EQ(clock.GetSecondsLeftToday(), 3598);
  clock.CheatTimeOffset = 2h;
  clock.CheatFromUTCTimeOffset = 1h;
  EXPECT_EQ(clock.UtcNow(), UtcTime(sys_days(year(2025) / 12 / 31) + 23h + 2s));
  // The local clock began at 23:00, and both offsets together add 3 h to it; UTC above gets only
  // the 2 h.
  EXPECT_EQ(clock.Now(), LocalTime(local_days(year(2026) / 1 / 1) + 2h + 2s));
  // UtcNow has moved the anchor to 2 s, so this moment lies before it and is reached by counting
  // backwards.
  EXPECT_EQ(DateTextForAnalytics(clock.GetUtcDateAtSecondsSinceStartup(1.23456, false)), "2025-12-31T21:00:01.2345");
}

struct ATimerTest : testing::Test {
  ATimerTest() {
    timer->StartedEvent.Add([this] { done += "s"; });
    timer->UpdatedEvent.Add([this] { done += "u"; });
    timer->FinishedEvent.Add([this] { done += "f"; });
  }
  engine::TestApp test{0.1};
  engine::Ptr<TestClock> clock = engine::New<TestClock>(UtcTime(1000s));
  engine::Ptr<ATimer> timer = engine::New<ATimer>(clock, 1000, 3);
  std::string done;
};

TEST_F(ATimerTest, KnowsItsPlaceAtEachEnd) {
  // The clock stands at 1000. A start at 997 ends at 1000 and is still in progress, one at 996
  // ended at 999. Without a duration, a start at 1000 is neither waiting nor in progress yet.
  const struct {
    int64_t start, duration;
    bool waits, runs, isFinished;
  } cases[] = {{1000, 3, true, false, false}, {999, 3, false, true, false},   {997, 3, false, true, false},
               {996, 3, false, false, true},  {1000, 0, false, false, false}, {999, 0, false, true, false}};
  for (const auto& c : cases) {
    timer->SetTimer(c.start, c.duration);
    EXPECT_EQ(timer->IsWaitingToStart(), c.waits) << c.start;
    EXPECT_EQ(timer->IsInProgress(), c.runs) << c.start;
    EXPECT_EQ(timer->IsFinished(), c.isFinished) << c.start;
  }
  // It ends at 1008, so 8 s are left, and 5 after the first cut. Of the 30 only these 5 are taken.
  timer->SetTimer(998, 10);
  timer->RemoveTime(3);
  EXPECT_EQ(timer->TimeLeft(), 5);
  timer->RemoveTime(30);
  EXPECT_EQ(timer->TimeLeft(), 0);
}

TEST_F(ATimerTest, TellsOfItsStartItsUpdatesAndItsEnd) {
  timer->Start();
  timer->Start();
  test.Seconds(6);
  // At 1000 the timer still waits, so the first update comes before the start is told at 1001.
  // Updates follow at 1002, 1003 and 1004, the first second past the end at 1003.
  EXPECT_EQ(done, "usuuuf");
  EXPECT_FALSE(timer->HasBeenStarted());

  timer->Start();
  EXPECT_EQ(done, "usuuuf");
  // Being finished, it skips the loop, so only the end is told, before Start returns.
  timer->Start(true);
  EXPECT_EQ(done, "usuuuff");
}

TEST_F(ATimerTest, StartedAnewItRunsOnlyOnce) {
  timer->SetTimer(0, 0);
  timer->Start();
  test.Seconds(0.5);
  // Cancels the first run within its interval of 1 s, so both updates below come from the second
  // run.
  timer->Stop();
  timer->Start();
  test.Seconds(2.05);
  EXPECT_EQ(done, "ssuu");
  timer->Stop();
  test.Seconds(2);
  EXPECT_EQ(done, "ssuu");
}

TEST_F(ATimerTest, EndsWithTheComponentThatItRunsOn) {
  timer->SetTimer(0, 0);
  const engine::Ref<engine::SceneObject> object = engine::SceneObject::Create("Runner");
  timer->UseCoroutineForUpdate(&object->Add<MainThreadExecutor>());
  timer->Start();
  test.Seconds(1.05);
  // Nobody stops the timer here: the updates cease because the routine goes with its component.
  engine::Destroy(object);
  test.Seconds(2);
  EXPECT_EQ(done, "su");
}

}  // namespace
}  // namespace vantor
