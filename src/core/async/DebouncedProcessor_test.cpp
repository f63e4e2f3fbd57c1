/*
 * Drives DebouncedProcessor with a clock that moves a tenth of a second per frame. The action
 * appends its start time to a string, so one comparison shows how many runs there were and when.
 * The tests cover the timing of bursts, joining a run, failures, cancellation, and waiters that
 * free the processor while it is cancelling them.
 */
#include "core/async/DebouncedProcessor.h"

#include <gtest/gtest.h>

#include <cmath>

#include "engine/base/Testing.h"
#include "engine/base/Waits.h"

namespace vantor {
namespace {

using engine::Task;

class DebouncedProcessorTest : public testing::Test {
 protected:
  // An action that notes the time of each run in tenths of a second.
  engine::Ptr<DebouncedProcessor> Make(int windowMs, int maxDelayMs) {
    // The action reads the fixture's fields when it runs, so a test can change them after the
    // processor was made.
    return engine::New<DebouncedProcessor>(
        [this] {
          runs += std::to_string(std::lround(test.app.Clock().RealTime() * 10)) + " ";
          return Run(seconds, fails);
        },
        windowMs, maxDelayMs);
  }
  static Task<> Run(double seconds, bool fails) {
    if (seconds > 0) co_await engine::Delay(seconds);
    if (fails) throw engine::InvalidOperationError("broken");
  }
  void TriggerEachTenth(DebouncedProcessor& processor, int times) {
    for (int i = 0; i < times; ++i) {
      // The frame follows the request, so the requests come at 0, 0.1, 0.2 s and so on.
      processor.Trigger().Forget();
      test.Frames();
    }
  }

  engine::TestApp test{0.1};
  std::string runs;
  double seconds = 0;
  bool fails = false;
};

TEST_F(DebouncedProcessorTest, RunsOnceForABurst) {
  struct Case {
    int windowMs, maxDelayMs, requests;
    const char* runs;
  };
  // Ten requests end at 0.9 s, and the window of 0.5 s leads to 1.4 s. Of thirty, the one at 2.0 s
  // is 2000 ms old and runs at once; the next begins a new burst, whose last request at 2.9 s runs
  // at 3.4 s.
  const Case cases[] = {
      {500, 2000, 1, "5 "},       // one window after the request
      {500, 2000, 10, "14 "},     // after the last one
      {500, 2000, 30, "20 34 "},  // at the first one that comes late enough
      {500, 0, 3, "0 1 2 "},      // always at once
  };
  for (const Case& c : cases) {
    runs.clear();
    // The clock isn't set back between the cases, so times count from the start of each.
    const double begin = test.app.Clock().RealTime();
    const auto processor = engine::New<DebouncedProcessor>(
        [&] {
          runs += std::to_string(std::lround((test.app.Clock().RealTime() - begin) * 10)) + " ";
          return Task<>::From();
        },
        c.windowMs, c.maxDelayMs);
    TriggerEachTenth(*processor, c.requests);
    test.Seconds(3);
    EXPECT_EQ(runs, c.runs);
  }
}

TEST_F(DebouncedProcessorTest, RequestsJoinTheRunUnderWay) {
  seconds = 1;
  const auto processor = Make(200, 5000);
  EXPECT_TRUE(processor->WaitForActionEnd().IsCompleted());
  auto first = processor->ProcessNow(), second = processor->ProcessNow();
  // The request's window ends at 0.2 s, while the run goes on until 1 s. It then joins that run
  // instead of starting another.
  auto requested = processor->Trigger(), end = processor->WaitForActionEnd();
  test.Seconds(0.9);
  EXPECT_FALSE(first.IsCompleted() || second.IsCompleted() || requested.IsCompleted() || end.IsCompleted());
  test.Seconds(0.2);
  EXPECT_TRUE(first.IsCompleted() && second.IsCompleted() && requested.IsCompleted() && end.IsCompleted());
  test.Seconds(2);
  EXPECT_EQ(runs, "0 ");
}

TEST_F(DebouncedProcessorTest, AFailureReachesThoseWhoWaitAndLeavesItReady) {
  fails = true;
  const auto processor = Make(200, 1000);
  EXPECT_THROW(test.Await(processor->Trigger()), engine::InvalidOperationError);
  EXPECT_THROW(test.Await(processor->ProcessNow()), engine::InvalidOperationError);
  // Failures met by a waiting request or a direct run go to the waiter and not to the log.
  EXPECT_TRUE(test.log.empty());
  test.Await(Make(200, 0)->Trigger());  // a late one is logged
  EXPECT_TRUE(test.Logged("broken", engine::LogKind::Error));
  fails = false;
  test.Await(processor->ProcessNow());
  // The first run comes after the window of 0.2 s; the other three start at once, at the same
  // time.
  EXPECT_EQ(runs, "2 2 2 2 ");
}

TEST_F(DebouncedProcessorTest, CancellationDropsTheRequestAndKeepsTheBurst) {
  auto processor = Make(500, 1000);
  auto request = processor->Trigger();
  test.Seconds(0.3);
  processor->Cancel();
  EXPECT_TRUE(request.IsCompletedSuccessfully());
  test.Seconds(0.7);
  EXPECT_EQ(runs, "");
  // The cancelled request began the burst at 0 s, and its start time stays. At 1.0 s the age
  // reaches the maximum of 1000 ms, so this request runs without a window.
  processor->Trigger().Forget();
  EXPECT_EQ(runs, "10 ");

  request = processor->Trigger();
  processor = nullptr;  // its owner goes
  EXPECT_TRUE(request.IsCompletedSuccessfully());
  test.Seconds(1);
  EXPECT_EQ(runs, "10 ");
}

TEST_F(DebouncedProcessorTest, WhoeverWaitsMayFreeIt) {
  for (const bool isCancelled : {true, false}) {
    auto processor = Make(500, 1000);
    // The pointer is a parameter and not a capture, because the coroutine outlives the temporary
    // lambda but keeps its parameters.
    const auto owner = [](engine::Ptr<DebouncedProcessor>* kept) -> Task<> {
      co_await (*kept)->Trigger();
      *kept = nullptr;
    }(&processor);
    if (isCancelled) {
      processor->Cancel();
    } else {
      // The new request cancels the owner's, whose owner frees the processor before this call
      // returns. The destructor cancels the new request too, so it is already complete here.
      EXPECT_TRUE(processor->Trigger().IsCompletedSuccessfully());
    }
    EXPECT_TRUE(owner.IsCompletedSuccessfully());
  }
  EXPECT_EQ(runs, "");
}

}  // namespace
}  // namespace vantor
