/*
 * Runs lists of small timed jobs through ParallelProcessor and reads what happened from a string
 * that the jobs share. A job adds its small letter when it begins and the capital one after its
 * delay, so the string gives the order of all beginnings and ends. The tests check the degree,
 * failure, cancellation and the overload with a payload.
 */
#include "core/async/ParallelProcessor.h"

#include <gtest/gtest.h>

#include "engine/base/Testing.h"
#include "engine/base/Waits.h"

namespace vantor {
namespace {

using engine::CancellationToken;
using engine::Task;

// One piece of work: it notes its begin and its end, and can fail.
struct Job {
  // The test owns the string; it has to outlive the work, which can go on after the awaited task
  // has ended.
  std::string* notes;
  char name;
  double seconds;
  bool fails = false;
};

Task<> Work(Job job, CancellationToken token) {
  *job.notes += job.name;
  // A cancelled token ends the job here, so its capital letter is missing from the notes.
  co_await engine::Delay(job.seconds, token);
  *job.notes += static_cast<char>(job.name - 'a' + 'A');
  if (job.fails) throw engine::InvalidOperationError("broken");
}

TEST(ParallelProcessorTest, KeepsToTheDegreeAndTheOrder) {
  struct Case {
    int degree;
    const char* notes;
  };
  // With degree 2, a and b begin at 0. b ends at 0.35 and lets c in, a ends at 1 and lets d in, c
  // ends at 1.2 and d at 1.95: "abBcAdCD".
  for (const Case c : {Case{1, "aAbBcCdD"}, Case{2, "abBcAdCD"}, Case{10, "abcdBCDA"}}) {
    engine::TestApp test(0.1);
    std::string notes;
    const std::vector<Job> jobs{{&notes, 'a', 1}, {&notes, 'b', 0.35}, {&notes, 'c', 0.85}, {&notes, 'd', 0.95}};
    test.Await(ParallelProcessor::Process(jobs, c.degree, &Work));
    EXPECT_EQ(notes, c.notes);
    // An empty list has succeeded as soon as the call returns, without a frame in between.
    EXPECT_TRUE(ParallelProcessor::Process(std::vector<Job>(), c.degree, &Work).IsCompletedSuccessfully());
  }
}

TEST(ParallelProcessorTest, AFailureEndsItAndLetsWorkUnderWayGoOn) {
  engine::TestApp test(0.1);
  std::string notes;
  const std::vector<Job> jobs{{&notes, 'a', 0.5, true}, {&notes, 'b', 1, true}, {&notes, 'c', 1}};
  EXPECT_THROW(test.Await(ParallelProcessor::Process(jobs, 2, &Work)), engine::InvalidOperationError);
  EXPECT_EQ(notes, "abA");
  // b was under way and ends at 1, after the caller has had the failure of a. Its own failure
  // reaches neither the caller nor the log, and c never begins, as no failed job frees its slot.
  test.Seconds(5);
  EXPECT_EQ(notes, "abAB");
  EXPECT_TRUE(test.log.empty());
  EXPECT_THROW(test.Await(ParallelProcessor::Process(jobs, 0, &Work)), engine::ArgumentOutOfRangeError);
  EXPECT_EQ(notes, "abAB");
}

TEST(ParallelProcessorTest, CancellationReachesWorkAndThoseWhoWait) {
  engine::TestApp test(0.1);
  std::string notes;
  const std::vector<Job> jobs{{&notes, 'a', 1}, {&notes, 'b', 1}};
  engine::CancellationTokenSource source;
  // With degree 1, a is in its delay and b waits for the slot when the token is cancelled, so both
  // kinds of wait are covered.
  const auto all = ParallelProcessor::Process(jobs, 1, &Work, source.Token());
  test.Seconds(0.5);
  source.Cancel();
  EXPECT_TRUE(all.IsCancelled());
  EXPECT_TRUE(ParallelProcessor::Process(jobs, 1, &Work, source.Token()).IsCancelled());
  test.Seconds(5);
  EXPECT_EQ(notes, "a");
}

TEST(ParallelProcessorTest, HandsThePayloadToEveryItem) {
  engine::TestApp test;
  int sum = 0;
  const auto add = [](int* item, int factor, CancellationToken) -> Task<> {
    *item *= factor;
    co_return;
  };
  // The items are pointers, so the products land in this array: 10 + 20 + 30 = 60.
  int numbers[] = {1, 2, 3};
  test.Await(ParallelProcessor::Process(std::vector{&numbers[0], &numbers[1], &numbers[2]}, 10, 2, add));
  for (const int number : numbers) sum += number;
  EXPECT_EQ(sum, 60);
}

}  // namespace
}  // namespace vantor
