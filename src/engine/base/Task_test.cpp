/*
 * Checks how tasks begin, resume, fail and get dropped, along with the delays, semaphore and
 * worker calls that give them. Each test makes a TestApp, whose time moves only as frames run, so
 * what must happen at once is checked before a frame and the rest after a counted number of them.
 * What is read after the application's end is declared outside its block.
 */
#include "engine/base/Task.h"

#include <gtest/gtest.h>

#include <thread>

#include "engine/base/Semaphore.h"
#include "engine/base/Testing.h"
#include "engine/base/Waits.h"
#include "engine/base/Workers.h"

namespace engine {
namespace {

using Names = std::vector<std::string>;

Task<int> WaitFor(TaskCompletionSource<int> source, Names* log, std::string name) {
  log->push_back(name + " begins");
  const int value = co_await source.GetTask();
  log->push_back(name + " has " + std::to_string(value));
  co_return value + 1;
}

TEST(TaskTest, BeginsAtOnceAndWaitersGoOnInTheirOrder) {
  TestApp test;
  Names log;
  TaskCompletionSource<int> source;
  auto a = WaitFor(source, &log, "a");
  auto b = WaitFor(source, &log, "b");
  EXPECT_EQ(log, (Names{"a begins", "b begins"}));
  EXPECT_TRUE(source.TrySetResult(7));
  EXPECT_FALSE(source.TrySetResult(8));
  EXPECT_EQ(log, (Names{"a begins", "b begins", "a has 7", "b has 7"}));
  // This 8 is 7 + 1 from WaitFor; the refused second result would have given 9.
  EXPECT_EQ(a.Result(), 8);
  // Awaiting a finished one goes on at once.
  EXPECT_EQ(WaitFor(source, &log, "c").Result(), 8);
}

TEST(TaskTest, ResultFromAnotherThreadArrivesOnTheMainThread) {
  TestApp test;
  TaskCompletionSource<int> source;
  auto waiting = [](TaskCompletionSource<int> source, App* app) -> Task<bool> {
    co_await source.GetTask();
    co_return app->IsMainThread();
  }(source, &test.app);
  // The result is set before join returns, but a task ended on another thread is finished by work
  // posted to the main thread, so it takes a frame to show.
  std::thread([source] { source.SetResult(1); }).join();
  EXPECT_FALSE(waiting.IsCompleted());
  EXPECT_TRUE(test.Await(waiting));
  EXPECT_EQ(test.Await(RunOnWorker([] { return 5; }), 1 << 30), 5);
}

class Service : public Shared {
 public:
  explicit Service(Names* log) : _log(log) {}
  ~Service() override { _log->push_back("freed"); }
  Task<> Work(int frames) {
    co_await Frames(frames);
    _log->push_back(_name);
  }

 private:
  Names* _log;
  std::string _name = "a name that is too long to stand in the string itself";
};

TEST(TaskTest, TaskKeepsItsObjectWhenTheOwnerReplacesIt) {
  TestApp test;
  Names log;
  auto service = New<Service>(&log);
  const Ref<Service> ref = service;
  auto work = service->Work(2);
  // The suspended coroutine is the only owner left now. `work` holds the task's state and not the
  // object, so the object goes with the coroutine's frame although `work` is still there.
  service = nullptr;
  EXPECT_TRUE(ref);
  test.Await(work);
  EXPECT_EQ(log, (Names{"a name that is too long to stand in the string itself", "freed"}));
  EXPECT_FALSE(ref);
  EXPECT_THROW(ref->Work(1).Forget(), NullReferenceError);
}

Task<> Fail(std::string text) {
  co_await NextFrame();
  throw InvalidOperationError(text);
}

TEST(TaskTest, FailureIsLoggedOnlyWhenNobodyLooked) {
  TestApp test;
  Fail("unseen").Forget();
  auto seen = Fail("seen");
  // The second task has already ended and wins, hence index 1 below. The later failure of the
  // loser counts as seen and leaves no log entry.
  auto raced = WhenAny(Fail("raced"), Task<>::From());
  test.Frames(3);
  EXPECT_TRUE(seen.Error());
  seen = {};
  EXPECT_EQ(raced.Result(), 1u);
  EXPECT_EQ(test.log.size(), 1u);
  EXPECT_TRUE(test.Logged("InvalidOperationError: unseen", LogKind::Exception));
}

TEST(TaskTest, WaitAllKeepsOrderAndCollectsErrors) {
  TestApp test;
  auto number = [](int frames) -> Task<int> {
    co_await Frames(frames);
    co_return frames;
  };
  EXPECT_EQ(test.Await(WhenAll(std::vector{number(3), number(1), number(2)})), (std::vector{3, 1, 2}));
  // Both failures come early, yet WhenAll waits for the 9-frame task before it throws them
  // together. WhenAllSucceed, further down, ends at the first failure.
  auto both = WhenAll({Fail("one"), number(9), Fail("two")});
  test.Frames(5);
  EXPECT_FALSE(both.IsCompleted());
  EXPECT_THROW(test.Await(both), AggregateError);
  EXPECT_THROW(test.Await(WhenAllSucceed({number(1 << 20), Fail("first")}), 5), InvalidOperationError);
  EXPECT_TRUE(test.log.empty());
}

TEST(TaskTest, DelaysFollowTheirClockAndEndWhenCancelled) {
  TestApp test(0.1);
  test.app.Time().timeScale = 0.5f;
  auto real = Delay(1), game = DelayGameTime(1);
  // Eleven frames of 0.1 s run here: 1.1 s of real time, but 0.55 s of game time at half speed.
  // The next eleven bring the game to 1.1 s.
  test.Seconds(1.05);
  EXPECT_TRUE(real.IsCompleted());
  EXPECT_FALSE(game.IsCompleted());
  test.Seconds(1.05);
  EXPECT_TRUE(game.IsCompleted());

  CancellationTokenSource source;
  CancellationTokenSource linked({source.Token()});
  auto cancelled = Delay(100, linked.Token());
  source.Cancel();
  EXPECT_TRUE(cancelled.IsCancelled());
  EXPECT_THROW(test.Await(Delay(1, source.Token())), CancelledError);
  source.Dispose();
  EXPECT_THROW(source.Cancel(), DisposedError);
}

TEST(TaskTest, ARepeatedWaitOfNothingRunsOnceAFrame) {
  TestApp test;
  const auto repeat = [](std::function<Task<>()> wait, int* rounds) -> Task<> {
    // Each wait must last a frame: if it were finished at once, the loop would never suspend and
    // the call would never return.
    for (;; ++*rounds) co_await wait();
  };
  std::vector<int> rounds(4);
  repeat([] { return Delay(0); }, &rounds[0]).Forget();
  repeat([] { return Delay(-1); }, &rounds[1]).Forget();
  repeat([] { return DelayGameTime(1e-30); }, &rounds[2]).Forget();
  // The condition is asked once at the call and once in each of the five frames, which makes 6;
  // the loops count finished waits and reach 5.
  UntilEvery([&] { return ++rounds[3] < 0; }, 0).Forget();
  test.Frames(5);
  EXPECT_EQ(rounds, (std::vector{5, 5, 5, 6}));
}

TEST(TaskTest, ACancelledWaitMayFreeTheSource) {
  TestApp test;
  std::optional<CancellationTokenSource> source(std::in_place);
  const auto waiting = [](std::optional<CancellationTokenSource>* source) -> Task<> {
    co_await Settled(Delay(1, (*source)->Token()));
    // This runs inside the source's own Cancel call, so Cancel must not touch the source after
    // waking this waiter. Settled keeps the cancellation from throwing here.
    source->reset();
  }(&source);
  source->Cancel();
  EXPECT_TRUE(waiting.IsCompletedSuccessfully());
}

TEST(TaskTest, SemaphoreServesInOrderAndCanCloseUnderWaiters) {
  TestApp test;
  auto semaphore = New<AsyncSemaphore>(1);
  EXPECT_TRUE(semaphore->WaitAsync().IsCompleted());
  auto first = semaphore->WaitAsync();
  CancellationTokenSource source;
  auto cancelled = semaphore->WaitAsync(source.Token()), second = semaphore->WaitAsync();
  source.Cancel();
  EXPECT_TRUE(cancelled.IsCancelled());
  semaphore->Release();
  EXPECT_TRUE(first.IsCompleted());
  EXPECT_FALSE(second.IsCompleted());
  semaphore->Release();
  EXPECT_TRUE(second.IsCompletedSuccessfully());
  // The wait that just succeeded still holds the only slot, so this one queues and Dispose has
  // something to cancel.
  second = semaphore->WaitAsync();
  semaphore->Dispose();
  EXPECT_TRUE(second.IsCancelled());
  EXPECT_THROW(test.Await(semaphore->WaitAsync()), DisposedError);
}

TEST(TaskTest, WhoStopsWaitingForASemaphoreLeavesTheQueue) {
  TestApp test;
  const auto semaphore = New<AsyncSemaphore>(1);
  const CancellationTokenSource source;
  EXPECT_TRUE(semaphore->WaitAsync().IsCompleted());
  auto dropped = semaphore->WaitAsync(source.Token());
  bool called = false;
  semaphore->WaitAsync().OnDone([&] { called = true; });
  // If the dropped wait kept its place, the next Release would serve it and the callback would not
  // run.
  dropped = {};
  semaphore->Release();
  EXPECT_TRUE(called);
  semaphore->Release();
  EXPECT_EQ(semaphore->Free(), 1);
}

TEST(TaskTest, WithFixedFramesWorkersAnswerInTheNextOne) {
  TestApp test;
  Names log;
  const auto ask = [](int milliseconds, Names* log) -> Task<> {
    const int frame = Time().frame;
    const int answer = co_await RunOnWorker([milliseconds] {
      std::this_thread::sleep_for(std::chrono::milliseconds(milliseconds));
      return milliseconds;
    });
    log->push_back(std::to_string(answer) + " after " + std::to_string(Time().frame - frame));
  };
  ask(20, &log).Forget();
  ask(0, &log).Forget();
  // Time passes but no frame does, so neither answer may arrive yet. The single frame below has to
  // deliver both, even if it must wait for the 20 ms job.
  std::this_thread::sleep_for(std::chrono::milliseconds(5));
  EXPECT_TRUE(log.empty());
  test.Frames();
  EXPECT_EQ(log, (Names{"20 after 1", "0 after 1"}));
}

TEST(TaskTest, EndingTheApplicationDropsWhatWaits) {
  Names log;
  auto service = New<Service>(&log);
  {
    TestApp test;
    service->Work(1000).Forget();
    TaskCompletionSource<> never;
    // The callback holds the source of the very task that keeps the callback, a cycle that lasts
    // until the application ends.
    never.GetTask().OnDone([never, service] {});
    EXPECT_GT(service->OwnerCount(), 2u);
  }
  EXPECT_EQ(service->OwnerCount(), 1u);
}

// Objects that go end what they were doing, and what others wait for.
TEST(TaskTest, NobodyGoesOnWhileTheApplicationEnds) {
  bool hasGoneOn = false;
  {
    TestApp test;
    const TaskCompletionSource<> done;
    [](Task<> wait, bool* hasGoneOn) -> Task<> {
      co_await wait;
      *hasGoneOn = true;
    }(done.GetTask(), &hasGoneOn)
                                            .Forget();
    test.app.OnEnd([done] { done.TrySetResult(); });
  }
  EXPECT_FALSE(hasGoneOn);
}

TEST(TaskTest, EndingTheApplicationWaitsForWorkThatHasBegunAndBeginsNone) {
  std::atomic<int> begun{0}, ended{0};
  {
    TestApp test;
    [](std::atomic<int>* begun, std::atomic<int>* ended) -> Task<> {
      while (true) {
        // No frame runs in this block, so the first answer doesn't reach the loop and no second
        // job is asked for.
        co_await RunOnWorker([begun, ended] {
          ++*begun;
          std::this_thread::sleep_for(std::chrono::milliseconds(5));
          ++*ended;
        });
      }
    }(&begun, &ended)
                                                                .Forget();
  }
  EXPECT_EQ(begun, 1);
  EXPECT_EQ(ended, 1);
}

}  // namespace
}  // namespace engine
