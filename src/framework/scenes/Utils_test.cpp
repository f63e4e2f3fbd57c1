/*
 * Tests the small helpers for routines, updates, time, random numbers and services. Ticker counts
 * its ticks and disposals, and the tests compare these counts after a known number of frames, so a
 * call too many or too few shows up as a wrong number.
 */
#include <gtest/gtest.h>

#include "engine/base/Testing.h"
#include "engine/base/Waits.h"
#include "engine/scene/Scene.h"
#include "framework/scenes/CoroutineRunner.h"
#include "framework/scenes/DeterministicRandom.h"
#include "framework/scenes/EngineUpdateScheduler.h"
#include "framework/scenes/ServiceLocator.h"
#include "framework/scenes/TimeService.h"

namespace vantor {
namespace {

using engine::New;

class Ticker : public engine::Shared, public IUpdatable {
 public:
  engine::Task<> Tick() {
    // Counts after each wait, so starting the routine adds nothing yet.
    for (;; ++ticks) co_await engine::NextFrame();
  }
  void UpdateDelta(float deltaTime) override {
    ++ticks;
    // Lets a test change the schedule in the middle of an update.
    if (then) then();
  }
  void Dispose() { ++disposals; }
  int ticks = 0, disposals = 0;
  std::function<void()> then;
};

TEST(CoroutineRunnerTest, RunsRoutinesUntilTheirRequesterStopsThem) {
  engine::TestApp test;
  const auto a = New<Ticker>(), b = New<Ticker>(), c = New<Ticker>();
  {
    CoroutineRunner runner;
    const auto start = [&](const auto& ticker) {
      return runner.StartCoroutine(ticker.Get(), [ticker] { return ticker->Tick(); });
    };
    const engine::TaskBase first = start(a);
    start(b);
    start(c);
    // Without a requester no routine starts and the returned task is empty.
    EXPECT_FALSE(runner.StartCoroutine(nullptr, [&] { return a->Tick(); }));
    runner.StartCoroutine(a.Get(), []() -> engine::Task<> {
      co_await engine::NextFrame();
      throw engine::InvalidOperationError("no tick");
    });
    // The routine belongs to a, so a request in b's name must not stop it.
    runner.StopCoroutine(b.Get(), first);  // not its own
    test.Frames();
    // The error is logged, and the other routines go on.
    EXPECT_TRUE(test.Logged("no tick"));
    runner.StopCoroutine(a.Get(), first);
    test.Frames();
    runner.StopAllCoroutines(b.Get());
    test.Frames();
  }
  // The runner is gone here, so these frames must add nothing: a was stopped after one tick, b
  // after two, and c ran until the end of the block, which makes three.
  test.Frames(2);
  EXPECT_EQ(std::tuple(a->ticks, b->ticks, c->ticks), std::tuple(1, 2, 3));
  EXPECT_FALSE(engine::SceneWorld::Current().FindByName("CoroutineRunner"));
}

TEST(EngineUpdateSchedulerTest, CallsThoseWhoAreScheduled) {
  engine::TestApp test;
  const auto scheduler = New<EngineUpdateScheduler>();
  const auto a = New<Ticker>(), b = New<Ticker>(), c = New<Ticker>();
  auto gone = New<Ticker>();
  // Although a is scheduled twice, it must be called once a frame.
  for (const auto& ticker : {a, a, gone}) scheduler->ScheduleUpdate(*ticker);
  gone = nullptr;
  // The last word counts.
  scheduler->ScheduleUpdate(*b);
  scheduler->UnscheduleUpdate(*b);
  a->then = [&] { scheduler->ScheduleUpdate(*c); };  // from the next frame on
  test.Frames(3);
  // a schedules c during the first frame, which c therefore misses: two calls in three frames.
  EXPECT_EQ(std::tuple(a->ticks, b->ticks, c->ticks), std::tuple(3, 0, 2));
  // Disposal takes effect within the update: a gets its fourth call, while c stays at 2 even in
  // that frame.
  a->then = [&] { scheduler->Dispose(); };
  test.Frames(3);
  EXPECT_EQ(std::tuple(a->ticks, b->ticks, c->ticks), std::tuple(4, 0, 2));
}

TEST(TimeServiceTest, FollowsTheFramesAtItsOwnSpeed) {
  // The clock starts 20000 days after 1970 in UTC, with local time two hours ahead, hence the 7200
  // seconds below.
  engine::TestApp test(
      0.02, std::make_unique<engine::SteppedClock>(engine::UtcTime(std::chrono::days(20000)), std::chrono::hours(2)));
  auto& clock = dynamic_cast<engine::SteppedClock&>(test.app.Clock());
  const auto time = New<TimeService>();
  test.Await(time->AsyncInit());
  EXPECT_EQ(time->TimestampSeconds(), 20000 * 86400 + 7200);
  EXPECT_EQ(time->DaysFromEpoch(), 20000);
  time->timeScale = 2;
  test.Seconds(10);
  const uint64_t fast = time->TimestampMillis();
  // Ten seconds at double speed make 20, so 7200 becomes 7220.
  EXPECT_NEAR(static_cast<double>(fast), (20000 * 86400 + 7220) * 1000.0, 50);
  clock.Advance(5);
  EXPECT_EQ(time->TimestampMillis(), fast);  // the same frame
  test.app.SetFocus(false);
  test.app.SetFocus(true);
  // Gaining focus reads the clock again: 7200, 10 seconds of frames and the 5 advanced by hand,
  // without the doubling.
  EXPECT_EQ(time->TimestampSeconds(), 20000 * 86400 + 7215);
}

TEST(TimeServiceTest, WritesTimes) {
  EXPECT_EQ(TimeService::FormatTimeShort(59, ":"), "0:59");
  EXPECT_EQ(TimeService::FormatTimeShort(3661, ":"), "1:1:1");
  // 90061 seconds are 1 day, 1 hour, 1 minute and 1 second, of which the last two units are
  // dropped.
  for (const auto& [seconds, text] : {std::pair(90061, "1d 1h"), {3600, "1h 0m"}, {59, "0m 59s"}}) {
    EXPECT_EQ(TimeService::FormatTime(seconds, "d", "h", "m", "s"), text);
  }
  EXPECT_EQ(TimeService::FormatDateEurope(0), "1/1/1970");
  // This is the last second before 29 February.
  EXPECT_EQ(TimeService::FormatDateEurope(1709164799), "28/2/2024");
}

TEST(DeterministicRandomTest, GivesTheSameNumbersForEver) {
  DeterministicRandom random(0);
  // The numbers are written out so that a change of the algorithm can't go unnoticed.
  EXPECT_EQ(random.Next(), 1013904223);
  EXPECT_EQ(random.Next(), 1196435762);
  random.Init(0);
  EXPECT_EQ(random.Next(5, 10), 8);
  random.Init("abc");
  // A text seeds with the sum of its UTF-16 units: 97 + 98 + 99 = 294. The emoji below counts as
  // its two surrogates.
  EXPECT_EQ(random.Next(), DeterministicRandom(294).Next());
  random.Init("\U0001F600");
  EXPECT_EQ(random.Next(), DeterministicRandom(0xD83D + 0xDE00).Next());
}

TEST(ServiceLocatorTest, DisposesOfWhatItHolds) {
  engine::TestApp test;
  const auto a = New<Ticker>(), b = New<Ticker>();
  ServiceLocator::RegisterService(a);
  // The refused b is not disposed of, as its count of 1 at the end shows.
  EXPECT_THROW(ServiceLocator::RegisterService(b), engine::DuplicateKeyError);
  EXPECT_EQ(ServiceLocator::GetService<Ticker>(), a);
  // Overwriting disposes of a; UnregisterAll later disposes of b.
  ServiceLocator::RegisterService(b, true);
  EXPECT_EQ(ServiceLocator::GetService<Ticker>(), b);
  ServiceLocator::UnregisterAll();
  EXPECT_FALSE(ServiceLocator::HasService<Ticker>());
  EXPECT_EQ(std::pair(a->disposals, b->disposals), std::pair(1, 1));
}

}  // namespace
}  // namespace vantor
