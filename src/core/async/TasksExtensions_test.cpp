/*
 * Checks the task helpers against a test application whose time is moved on by hand and whose log
 * can be read. Counters in the conditions show how often and how long the polling goes on. The
 * other tests cover which failures reach the log, how places in a stack trace become links, and
 * how token sources in each state are cancelled and disposed of.
 */
#include "core/async/TasksExtensions.h"

#include <gtest/gtest.h>

#include "engine/base/Testing.h"
#include "engine/base/Waits.h"

namespace vantor {
namespace {

using engine::LogKind;
using engine::Task;

Task<> FailAfter(double seconds, std::string text) {
  co_await engine::Delay(seconds);
  throw engine::InvalidOperationError(text);
}

TEST(TasksExtensionsTest, FailuresOfBackgroundWorkAreToldOnce) {
  engine::TestApp test;
  std::string told;
  engine::CancellationTokenSource source;
  FailAfter(0.1, "first").Forget();
  // Both fail without a delay, so their joint entry comes before "first", which fails at 0.1.
  engine::WhenAll({FailAfter(0, "one"), FailAfter(0, "two")}).Forget(LogTaskException);
  FailAfter(0.1, "second").Forget([&](const auto& error) { told += engine::MessageOf(error); });
  // This one ends by cancellation, and the count of two entries below shows that it isn't logged,
  // though it has the same handler.
  engine::Delay(1, source.Token()).Forget(LogTaskException);
  test.Seconds(0.2);
  source.Cancel();
  test.Frames();
  EXPECT_EQ(told, "second");
  ASSERT_EQ(test.log.size(), 2u);
  EXPECT_TRUE(test.log[0].text.find("one") != std::string::npos && test.log[0].text.find("two") != std::string::npos);
  EXPECT_EQ(test.log[1].text, "InvalidOperationError: first");
  LogTaskException({});
  EXPECT_TRUE(test.Logged("Unknown background exception", LogKind::Exception));
}

TEST(TasksExtensionsTest, WaitsForAConditionWithPeriodTimeOutAndToken) {
  engine::TestApp test(0.005);
  int tests = 0;
  // Counts its calls and holds at the third. With a period of 100 ms the tests fall at 0, 0.1 and
  // 0.2 seconds, so two have been made at 0.15.
  const auto third = [&] { return ++tests == 3; };
  auto wait = WaitUntil(third, 100);
  test.Seconds(0.15);
  EXPECT_EQ(tests, 2);
  EXPECT_EQ(test.Await(wait), RESPONSE_TYPE::SUCCEED);
  // The condition is tested within the call, so the task is complete without a frame.
  EXPECT_TRUE(WaitWhile([] { return false; }).IsCompleted());

  engine::CancellationTokenSource source;
  // Counts too, but never holds, as the count doesn't fall below 0.
  const auto never = [&] { return ++tests < 0; };
  wait = WaitUntil(never, 25, 100, "too late", source.Token());
  test.Seconds(0.09);
  EXPECT_FALSE(wait.IsCompleted());
  EXPECT_EQ(test.Await(wait), RESPONSE_TYPE::TIMED_OUT);
  EXPECT_TRUE(test.Logged("too late"));
  // The time-out ended only the outer task. The count goes on rising until the source is
  // cancelled, and then stands still.
  const int before = tests;
  test.Seconds(0.1);
  EXPECT_GT(tests, before);  // goes on behind the time-out
  source.Cancel();
  const int after = tests;
  test.Seconds(0.1);
  EXPECT_EQ(tests, after);

  // Here the token is cancelled before the first test, which gives an answer. Below it is
  // cancelled during the pause after that test, which ends the task itself as cancelled.
  EXPECT_EQ(test.Await(WaitUntil(never, 25, -1, "", source.Token())), RESPONSE_TYPE::CANCELLED);
  engine::CancellationTokenSource during;
  wait = WaitUntil(never, 25, -1, "", during.Token());
  during.Cancel();
  EXPECT_TRUE(wait.IsCancelled());
}

TEST(TasksExtensionsTest, LinksSourcesInStackTraces) {
  const auto parse = [](const char* text) {
    const std::string full = GetParsedExceptionWithLinks(std::make_exception_ptr(std::runtime_error(text)));
    // Cuts off the name of the exception type, which comes before the first ": ", and leaves the
    // message.
    return full.substr(full.find(": ") + 2);
  };
  EXPECT_EQ(parse("x\n at Run() in src/Run.cpp:12\nend"),
            "x\n at Run() in => <a href=\"src/Run.cpp\" line=\"12\">src/Run.cpp:12</a> <=\nend");
  // Has a colon, but a second " in " too, so it stays plain; the next one has no colon.
  EXPECT_EQ(parse("one in two in three:3"), "one in two in three:3");
  EXPECT_EQ(parse("one in two"), "one in two");
}

TEST(CancellationTokenExtensionsTest, TakesEverySource) {
  engine::TestApp test;
  SafeCancel(std::nullopt);
  SafeDispose(std::nullopt);
  engine::CancellationTokenSource source;
  int cancelled = 0;
  const auto registration = source.Token().Register([&] { ++cancelled; });
  // The parameter is an optional, so each call passes a copy of the source. The callback still
  // runs, as copies share one state.
  SafeCancel(source);
  SafeCancel(source);
  // Cancels once more before it disposes, yet the callback has run only once and nothing is
  // logged. Only the calls after this one give warnings.
  SafeDispose(source);
  EXPECT_EQ(cancelled, 1);
  EXPECT_TRUE(test.log.empty());
  SafeCancel(source);
  SafeDispose(source);
  EXPECT_TRUE(test.Logged("Attempt to request cancellation when the token is already disposed.", LogKind::Warning));
  EXPECT_TRUE(test.Logged("Attempt to cancel and dispose cancellation token", LogKind::Warning));
}

}  // namespace
}  // namespace vantor
