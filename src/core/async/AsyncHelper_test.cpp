/*
 * Exercises two waiting helpers against a simulated app: one makes a task of an event's next
 * raise, the other starts several cancellable tasks and ends with the first that ends. Both must
 * leave nothing behind, so the tests look at the event's handlers and at the losing task as well
 * as at the result.
 */
#include "core/async/AsyncHelper.h"

#include <gtest/gtest.h>

#include "engine/base/Testing.h"
#include "engine/base/Waits.h"

namespace vantor {
namespace {

using engine::CancellationToken, engine::Task;

TEST(AsyncHelperTest, WaitsForTheNextEvent) {
  engine::TestApp test;
  engine::Event<void(int)> clicked;
  const Task<> wait = WaitAction(clicked);
  EXPECT_FALSE(wait.IsCompleted());
  clicked.Raise(1);
  EXPECT_TRUE(wait.IsCompletedSuccessfully());
  EXPECT_TRUE(clicked.IsEmpty());

  const engine::CancellationTokenSource source;
  const Task<> cancelled = WaitAction(clicked, source.Token());
  source.Cancel();
  // This token is cancelled before the wait begins, so the task has to end without a raise and
  // without leaving a handler.
  const Task<> late = WaitAction(clicked, source.Token());
  EXPECT_TRUE(cancelled.IsCancelled() && late.IsCancelled());
  EXPECT_TRUE(clicked.IsEmpty());
}

TEST(AsyncHelperTest, TheFirstToEndCancelsTheOthers) {
  engine::TestApp test(0.1);
  const auto delay = [](double seconds) {
    return [seconds](CancellationToken token) { return engine::Delay(seconds, std::move(token)); };
  };
  Task<> slow;
  const auto slowest = [&](CancellationToken token) { return slow = engine::Delay(9, std::move(token)); };
  // Frames last 0.1 s: after two the 0.3 s delay is still open, after four it has ended. The null
  // entry has to be skipped.
  const Task<> first = WaitAnyCancelable({delay(0.3), nullptr, slowest});
  test.Frames(2);
  EXPECT_FALSE(first.IsCompleted() || slow.IsCompleted());
  test.Frames(2);
  EXPECT_TRUE(first.IsCompletedSuccessfully() && slow.IsCancelled());

  // A first task that fails still ends the wait successfully; its error goes to the log.
  const auto failing = [](CancellationToken) {
    return Task<>::Failed(std::make_exception_ptr(engine::TimeoutError("Too late.")));
  };
  EXPECT_TRUE(WaitAnyCancelable({slowest, failing}).IsCompletedSuccessfully());
  EXPECT_TRUE(slow.IsCancelled());
  EXPECT_TRUE(test.Logged("Too late."));
  EXPECT_THROW(WaitAnyCancelable({}).Result(), engine::ArgumentError);
}

}  // namespace
}  // namespace vantor
