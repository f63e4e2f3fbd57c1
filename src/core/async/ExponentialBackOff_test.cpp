/*
 * Runs the back-off loops on a simulated clock with frames of one millisecond. Scripted actions
 * record when each attempt happens and answer from a list, so the tests can compare waits, attempt
 * counts and final flags. Later tests turn to control from outside: cancellation, Reset, a second
 * Start, owners that restart or free the object while being resumed, and attempts that exceed
 * their time-out.
 */
#include "core/async/ExponentialBackOff.h"

#include <gtest/gtest.h>

#include <cmath>

#include "engine/base/Testing.h"
#include "engine/base/Waits.h"

namespace vantor {
namespace {

using engine::CancellationToken;
using engine::Task;

class ExponentialBackOffTest : public testing::Test {
 protected:
  // Notes the time of each attempt in milliseconds, and answers the results in turn; the last one stays.
  ExponentialBackOff::Action Attempts(std::vector<AsyncResult> results) {
    return [this, results](const std::string& loopId, int attempt) {
      EXPECT_EQ(loopId.size(), 32u);
      times.push_back(static_cast<int>(std::lround(test.app.Clock().RealTime() * 1000)));
      // The index is held at the last entry: with two results, attempts 0, 1, 2 and 3 get entries
      // 0, 1, 1 and 1.
      return results[std::min(static_cast<size_t>(attempt), results.size() - 1)];
    };
  }
  std::vector<int> Waits() const {
    std::vector<int> waits;
    for (size_t i = 1; i < times.size(); ++i) waits.push_back(times[i] - times[i - 1]);
    return waits;
  }

  // Fine frames are needed because the waits are compared to within a millisecond.
  engine::TestApp test{0.001};
  std::vector<int> times;
};

constexpr auto kAgain = AsyncResult::FAILED_RETRYABLE;

TEST_F(ExponentialBackOffTest, WaitsLongerEachTime) {
  struct Case {
    int initial, maximum;
    float multiplier;
    std::vector<int> waits;
  };
  // Each wait comes from the rounded one before it, so rounding carries on: 675 gives 1012.5,
  // taken as 1012, and then 1518. In the first row 8000 would double to 16000 and is held at
  // 10000.
  const Case cases[] = {
      {1000, 10000, 2, {1000, 2000, 4000, 8000, 10000, 10000}},
      {200, 3000, 1.5f, {200, 300, 450, 675, 1012, 1518, 2277, 3000}},
      {3, 100, 1.5f, {3, 4, 6, 9, 14}},
  };
  for (const Case& c : cases) {
    times.clear();
    // One attempt more than there are waits, since the last attempt isn't followed by one.
    const auto backOff = engine::New<ExponentialBackOff>(Attempts({kAgain}), c.initial, c.maximum, c.multiplier,
                                                         static_cast<int>(c.waits.size()) + 1);
    EXPECT_FALSE(test.Await(backOff->Start(), 100000));
    EXPECT_TRUE(backOff->HasFailed());
    // Must stop the test on a mismatch, as the loop below indexes the waits by the expected count.
    ASSERT_EQ(times.size(), c.waits.size() + 1);
    for (size_t i = 0; i < c.waits.size(); ++i) EXPECT_NEAR(Waits()[i], c.waits[i], 1) << i;
  }
}

TEST_F(ExponentialBackOffTest, EndsWithTheResult) {
  struct Case {
    std::vector<AsyncResult> results;
    int most;
    bool succeeded;
    size_t attempts;
  };
  // The second number is the limit of attempts: -1 sets none, and 0 still allows one.
  const Case cases[] = {
      {{AsyncResult::SUCCEEDED}, 5, true, 1},
      {{kAgain, kAgain, AsyncResult::SUCCEEDED}, -1, true, 3},
      {{kAgain, AsyncResult::FAILED_DEFINITE}, 5, false, 2},
      {{kAgain}, 1, false, 1},
      {{kAgain}, 0, false, 1},
  };
  for (const Case& c : cases) {
    times.clear();
    const auto backOff = engine::New<ExponentialBackOff>(Attempts(c.results), 10, 10, 1.0f, c.most);
    EXPECT_FALSE(backOff->IsPending());
    EXPECT_EQ(test.Await(backOff->Start()), c.succeeded);
    EXPECT_EQ(times.size(), c.attempts);
    EXPECT_EQ(backOff->HasSucceeded(), c.succeeded);
    EXPECT_EQ(backOff->HasFailed(), !c.succeeded);
  }
}

TEST_F(ExponentialBackOffTest, NeverStaysPending) {
  engine::CancellationTokenSource source;
  // The action asks for a repeat each time and the limit is the largest int, so in practice only
  // an outside event ends these loops.
  auto backOff = engine::New<ExponentialBackOff>(Attempts({kAgain}), 100, 100, 1.0f);
  auto cancelled = backOff->Start(source.Token());
  // The first attempt is over by now, and the loop is halfway through its wait of 100 ms.
  test.Seconds(0.05);
  EXPECT_TRUE(backOff->IsPending());
  source.Cancel();
  EXPECT_FALSE(cancelled.Result());
  EXPECT_TRUE(backOff->HasFailed());
  // The token is already cancelled, but it is looked at only in the wait. The attempt therefore
  // still happens, which makes two with the one before.
  EXPECT_FALSE(backOff->Start(source.Token()).Result());  // one attempt and no wait
  EXPECT_EQ(times.size(), 2u);

  auto first = backOff->Start(), second = backOff->Start();
  EXPECT_FALSE(first.Result());
  // The first loop ended after the second had begun; its end must not clear the pending state of
  // the second.
  EXPECT_TRUE(backOff->IsPending());
  backOff->Reset();
  EXPECT_FALSE(second.Result());
  // Reset returns the object to its idle state, which reads as success, although the loop it ended
  // answered false.
  EXPECT_TRUE(backOff->HasSucceeded());
  auto left = backOff->Start();
  // The destructor cancels the loop, so its waiter gets an answer instead of waiting for ever.
  backOff = nullptr;
  EXPECT_FALSE(left.Result());

  backOff = engine::New<ExponentialBackOff>(
      [](const std::string&, int) -> AsyncResult { throw engine::InvalidOperationError("broken"); }, 1, 1, 1.0f);
  EXPECT_THROW(test.Await(backOff->Start()), engine::InvalidOperationError);
  EXPECT_TRUE(backOff->HasFailed());
}

TEST_F(ExponentialBackOffTest, AnOwnerWhoStartsAgainAtOnceGetsOneLoop) {
  const auto backOff = engine::New<ExponentialBackOff>(Attempts({kAgain}), 100, 100, 1.0f);
  auto persistent = [](engine::Ptr<ExponentialBackOff> loop) -> Task<bool> {
    const bool first = co_await loop->Start();
    co_return co_await loop->Start() || first;
  }(backOff);
  test.Seconds(0.05);
  // This Start cancels the owner's first loop; the owner resumes inside the call and starts
  // another. That one replaces the loop being started here, which finds its id stale and ends at
  // once.
  EXPECT_FALSE(backOff->Start().Result());  // gives way to the persistent one
  times.clear();
  test.Seconds(1);
  // One loop with waits of 100 ms makes about ten attempts in a second; a second loop left running
  // would double that.
  EXPECT_NEAR(static_cast<double>(times.size()), 10, 1);
  EXPECT_FALSE(persistent.IsCompleted());
}

TEST_F(ExponentialBackOffTest, WhoeverWaitsMayFreeIt) {
  auto backOff = engine::New<ExponentialBackOff>(Attempts({kAgain}), 100, 100, 1.0f);
  const auto owner = [](engine::Ptr<ExponentialBackOff>* kept) -> Task<> {
    co_await (*kept)->Start();
    *kept = nullptr;
  }(&backOff);
  // The owner frees the object in the middle of this call. The new loop then finds no object and
  // makes no attempt, so only the owner's first one is counted.
  EXPECT_FALSE(backOff->Start().Result());
  EXPECT_TRUE(owner.IsCompletedSuccessfully());
  EXPECT_EQ(times.size(), 1u);
}

TEST_F(ExponentialBackOffTest, AnAttemptThatTakesTooLongIsCancelledAndRepeated) {
  // Keeps the token and the source of each attempt, so the test itself decides when and how an
  // attempt ends.
  struct Attempt {
    CancellationToken token;
    engine::TaskCompletionSource<AsyncResult> source;
  };
  std::vector<Attempt> attempts;
  const auto backOff = engine::New<ExponentialBackOffAsync>(
      [&](const std::string&, int, CancellationToken token) {
        return attempts.emplace_back(Attempt{token, {}}).source.GetTask();
      },
      100, 1000, 2.0f, 500);
  const auto loop = backOff->Start();
  // The time-out is 500 ms: nothing is cancelled at 0.49 s, but the token is at 0.51 s. After the
  // wait of 100 ms the second attempt has begun by 0.61 s.
  test.Seconds(0.49);
  EXPECT_FALSE(attempts[0].token.IsCancellationRequested());
  test.Seconds(0.02);
  EXPECT_TRUE(attempts[0].token.IsCancellationRequested());
  // Had this answer counted, the loop would have ended for good without a second attempt.
  attempts[0].source.SetResult(AsyncResult::FAILED_DEFINITE);  // nobody listens any more
  test.Seconds(0.1);
  ASSERT_EQ(attempts.size(), 2u);
  EXPECT_EQ(backOff->RepetitionIndex(), 1);
  attempts[1].source.SetResult(AsyncResult::SUCCEEDED);
  EXPECT_TRUE(loop.Result());

  const auto other = backOff->Start();
  backOff->Reset();
  // The attempt's token follows the loop's, so a Reset reaches an action that is still at work.
  EXPECT_TRUE(attempts[2].token.IsCancellationRequested());
  EXPECT_FALSE(test.Await(other));

  const auto failing = backOff->Start();
  attempts[3].source.SetError(std::make_exception_ptr(engine::InvalidOperationError("broken")));
  EXPECT_THROW(test.Await(failing), engine::InvalidOperationError);
  EXPECT_FALSE(backOff->IsPending());
}

}  // namespace
}  // namespace vantor
