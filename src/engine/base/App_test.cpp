/*
 * Checks the application's loop and times, the time zone of the system clock, and on which thread
 * shared objects are freed. Most tests use a TestApp with a fixed frame time and advance it by
 * whole frames, so the expected numbers follow from the step.
 */
#include "engine/base/App.h"

#include <gtest/gtest.h>

#include <thread>

#include "engine/base/Testing.h"
#include "engine/base/TimeScaleHold.h"
#include "engine/base/Waits.h"
#include "engine/base/Workers.h"

namespace engine {
namespace {

TEST(AppTest, FixedStepsKeepUpWithTheTimeAndMakeUpForNoneThatWereOff) {
  TestApp test(0.05);
  int steps = 0;
  test.app.On(Stage::FixedSteps, [&] { ++steps; });
  test.Frames(2);
  // Two frames of 0.05 s make 0.1 s, which holds five steps of 0.02 s.
  EXPECT_EQ(steps, 5);
  test.app.Time().fixedStep = 0;
  test.Frames(100);
  test.app.Time().fixedStep = 0.02f;
  test.Frames();
  // The last frame brings two steps. The 5 s that went by without fixed steps would have brought
  // 250 more.
  EXPECT_EQ(steps, 7);
}

TEST(AppTest, APausedOneRunsFewFrames) {
  App app;
  app.SetPaused(true);
  app.On(Stage::FrameEnd, [&] {
    if (app.Time().frame >= 3) app.Quit();
  });
  const double begin = app.Clock().RealTime();
  app.Run();
  // Three frames at the paused rate of ten a second take about 0.3 s, against 0.05 s at the usual
  // 60.
  EXPECT_GT(app.Clock().RealTime() - begin, 0.25);
}

TEST(AppTest, GameTimeFollowsTheSlowestHoldInWhateverOrderTheyEnd) {
  TestApp test(0.1);
  const auto delta = [&] {
    test.Frames();
    return test.app.Time().delta;
  };
  std::optional<TimeScaleHold> slow(0.5f), stop(0.0f);
  EXPECT_EQ(delta(), 0);
  slow.reset();
  // The hold at 0 still counts after the one at 0.5 has ended.
  EXPECT_EQ(delta(), 0);
  slow.emplace(0.5f);
  TimeScaleHold moved = std::move(*stop);
  // Ending the emptied hold must not release what was moved out of it.
  stop.reset();
  EXPECT_EQ(delta(), 0);
  moved = TimeScaleHold(0.8f);
  // The assignment gave up the hold at 0, so 0.5 is now the slowest: half of 0.1 s.
  EXPECT_FLOAT_EQ(delta(), 0.05f);
  slow.reset();
  EXPECT_FLOAT_EQ(delta(), 0.08f);
  test.app.Time().timeScale = 0.2f;
  EXPECT_FLOAT_EQ(delta(), 0.02f);
}

TEST(SystemClockTest, ANewTimeZoneIsNoticed) {
  const char* zone = std::getenv("TZ");
  // A copy, since setenv may change the memory that getenv points to.
  const std::string before = zone != nullptr ? zone : "";
  const SystemClock clock;
  for (const auto& [name, hours] : {std::pair("UTC0", 0), std::pair("JST-9", 9)}) {
    setenv("TZ", name, 1);
    // TZ counts the other way round: JST-9 lies nine hours ahead of UTC.
    EXPECT_EQ(clock.UtcOffset(clock.UtcNow()), std::chrono::hours(hours));
  }
  zone != nullptr ? setenv("TZ", before.c_str(), 1) : unsetenv("TZ");
}

// Notes the thread on which it is destroyed.
class Cargo : public Shared {
 public:
  explicit Cargo(std::vector<std::thread::id>* freed) : _freed(freed) {}
  ~Cargo() override { _freed->push_back(std::this_thread::get_id()); }

 private:
  std::vector<std::thread::id>* _freed;
};

// A thread that the game keeps in a static, as a network client would.
struct Courier {
  std::thread thread;
  ~Courier() { thread.join(); }
};

TEST(AppTest, LastOwnersOnOtherThreadsLeaveTheFreeingToTheMainThread) {
  std::vector<std::thread::id> freed;
  {
    TestApp test;
    // The function holds the only reference, so the last owner goes on that thread, yet the cargo
    // is freed in the next frame of the main thread.
    std::thread([cargo = New<Cargo>(&freed)] {}).join();
    EXPECT_TRUE(freed.empty());
    test.Frames();
    EXPECT_EQ(freed.size(), 1u);

    // This one comes when the application is ending, together with a result that nobody waits for any longer.
    TaskCompletionSource<Ptr<Cargo>> source;
    // Nobody may hear of the result once the application ends.
    source.GetTask().OnDone([] { FAIL(); });
    test.app.Static<Courier>().thread = std::thread([cargo = New<Cargo>(&freed), source]() mutable {
      while (!App::Current().IsEnding()) std::this_thread::yield();
      // Gives the main thread time to get on with the ending before the result comes.
      std::this_thread::sleep_for(std::chrono::milliseconds(20));
      source.SetResult(std::move(cargo));
    });
  }
  EXPECT_EQ(freed, (std::vector(2, std::this_thread::get_id())));
}

}  // namespace
}  // namespace engine
