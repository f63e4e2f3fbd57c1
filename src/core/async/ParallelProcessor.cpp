/*
 * Runs one indexed function for a whole count of items, with a semaphore as the limit on how many
 * are under way. Run makes a task for each index in rising order, and each takes a slot of the
 * gate before its turn.
 */
#include "core/async/ParallelProcessor.h"

#include "engine/base/Semaphore.h"
#include "engine/base/Waits.h"

namespace vantor {

using engine::AsyncSemaphore;
using engine::CancellationToken;
using engine::Ptr;
using engine::Task;

namespace {

using SharedTurn = std::shared_ptr<const std::function<Task<>(size_t)>>;

Task<> ProcessOne(size_t index, SharedTurn turn, Ptr<AsyncSemaphore> gate, CancellationToken token) {
  co_await gate->WaitAsync(token);
  co_await (*turn)(index);
  gate->Release();  // not after a failure: nobody shall begin any more
}

}  // namespace

Task<> ParallelProcessor::Run(size_t count, int maxDegreeOfParallelism, Turn turn, CancellationToken token) {
  if (maxDegreeOfParallelism < 1) {
    throw engine::ArgumentOutOfRangeError("maxDegreeOfParallelism", "Must be greater than 0");
  }
  const auto gate = engine::New<AsyncSemaphore>(maxDegreeOfParallelism);
  // Every task holds a share of the function, and with it the captured items, so work that
  // outlives Run after a failure still finds them.
  const auto shared = std::make_shared<const Turn>(std::move(turn));
  std::vector<engine::TaskBase> turns;
  for (size_t index = 0; index < count; ++index) turns.push_back(ProcessOne(index, shared, gate, token));
  const auto all = engine::WhenAllSucceed(std::move(turns));
  // Waits for the outcome without throwing it, so that the gate is disposed of after a failure
  // too; the last await then hands the failure on.
  co_await engine::Settled(all);
  gate->Dispose();
  co_await all;
}

}  // namespace vantor
