/*
 * Runs an action again and again with growing waits until it succeeds, fails for good or uses up
 * its attempts. Start gives the loop a new id and source, Run turns its end into flags and a
 * result, and Repeat makes the attempts through the virtual RunAction. A loop whose id is no
 * longer the current one must stop and leave the shared state alone.
 */
#include "core/async/ExponentialBackOff.h"

#include <cmath>

#include "engine/base/Uuid.h"
#include "engine/base/Waits.h"

namespace vantor {

using engine::CancellationToken;
using engine::CancellationTokenSource;
using engine::Task;

ExponentialBackOff::ExponentialBackOff(Action actionToRepeat, int initialTimeToWaitMs, int maximumTimeToWaitMs,
                                       float multiplier, int maximumRepetition)
    : _actionToRepeat(std::move(actionToRepeat)),
      _initialTimeToWaitMs(initialTimeToWaitMs),
      _maximumTimeToWaitMs(maximumTimeToWaitMs),
      _multiplier(multiplier),
      _maximumRepetition(maximumRepetition) {
  Reset();
}

ExponentialBackOff::~ExponentialBackOff() {
  if (_loop) _loop->Cancel();
}

// Success stands for idle here, as pending means neither flag is set. The old source is handed
// back uncancelled, so that the caller can finish its own state before waiters wake.
std::optional<CancellationTokenSource> ExponentialBackOff::Renew() {
  _loopId = engine::NewUuid();
  _hasFailed = false;
  _hasSucceeded = true;
  _currentDelay = _initialTimeToWaitMs;
  _repetitionIndex = 0;
  return std::exchange(_loop, std::nullopt);
}

// The loop before is cancelled last: whoever waits for it may come back here, or free this object.
void ExponentialBackOff::Reset() {
  if (const auto previous = Renew()) previous->Cancel();
}

Task<bool> ExponentialBackOff::Start(CancellationToken cancellationToken) {
  const auto previous = Renew();
  _hasSucceeded = false;
  const CancellationTokenSource loop = _loop.emplace();
  const std::string loopId = _loopId;
  const engine::Ref<ExponentialBackOff> self = this;
  // Cancelling can resume a waiter that calls Start again or frees this object, so all that Run
  // needs was copied before. If that happened, the id is stale and Run ends with false without an
  // attempt.
  if (previous) previous->Cancel();
  return Run(self, loopId, loop, std::move(cancellationToken));
}

Task<bool> ExponentialBackOff::Run(engine::Ref<ExponentialBackOff> self, std::string loopId,
                                   CancellationTokenSource loop, CancellationToken caller) {
  const engine::Subscription registration = caller.Register([loop] { loop.Cancel(); });
  bool succeeded = false;
  std::exception_ptr error;
  try {
    succeeded = co_await Repeat(self, loopId, loop.Token());
  } catch (const engine::CancelledError&) {
  } catch (...) {
    // The error is kept until the flags are set, so whoever receives it finds the loop no longer
    // pending.
    error = std::current_exception();
  }
  // Whatever ended the loop, it is pending no longer.
  if (self && self->_loopId == loopId) {
    self->_hasSucceeded = succeeded;
    self->_hasFailed = !succeeded;
  }
  loop.Cancel();
  if (error) std::rethrow_exception(error);
  co_return succeeded;
}

Task<bool> ExponentialBackOff::Repeat(engine::Ref<ExponentialBackOff> self, std::string loopId,
                                      CancellationToken loop) {
  const auto isCurrent = [&] { return self && self->_loopId == loopId; };
  while (isCurrent()) {
    const AsyncResult result = co_await self->RunAction(loop);
    // The action itself may have reset, restarted or freed the object.
    if (!isCurrent()) break;
    if (result == AsyncResult::SUCCEEDED) co_return true;
    if (result == AsyncResult::FAILED_DEFINITE) co_return false;
    if (result != AsyncResult::FAILED_RETRYABLE) throw engine::ArgumentOutOfRangeError("result");

    ++self->_repetitionIndex;
    // The index is raised before the comparison, so limits of 0 and 1 both allow one attempt, and
    // no wait follows the last.
    if (self->_maximumRepetition != -1 && self->_repetitionIndex >= self->_maximumRepetition) co_return false;
    co_await engine::Delay(self->_currentDelay / 1000.0, loop);
    // Halves go to the even number in the default rounding mode: 3 ms times 1.5 is 4.5 and becomes
    // 4. The cap is applied before the conversion to int, so a large product can't overflow it.
    // The first wait is the initial time, uncapped.
    const double next = std::nearbyint(self->_multiplier * static_cast<float>(self->_currentDelay));
    self->_currentDelay = static_cast<int>(std::min<double>(self->_maximumTimeToWaitMs, next));
  }
  co_return false;
}

Task<AsyncResult> ExponentialBackOff::RunAction(CancellationToken loop) {
  // A plain action gets no token, so a cancellation takes effect only at the wait after it.
  co_return _actionToRepeat(_loopId, _repetitionIndex);
}

ExponentialBackOffAsync::ExponentialBackOffAsync(AsyncAction actionToRepeat, int initialTimeToWaitMs,
                                                 int maximumTimeToWaitMs, float multiplier, int asyncTimeoutMs,
                                                 int maximumRepetition)
    : ExponentialBackOff(nullptr, initialTimeToWaitMs, maximumTimeToWaitMs, multiplier, maximumRepetition),
      _actionToRepeat(std::move(actionToRepeat)),
      _asyncTimeoutMs(asyncTimeoutMs) {}

Task<AsyncResult> ExponentialBackOffAsync::RunAction(CancellationToken loop) {
  // Linked to the loop's source, so ending the loop also cancels the attempt under way.
  const CancellationTokenSource attempt({loop});
  const Task<AsyncResult> run = _actionToRepeat(LoopId(), RepetitionIndex(), attempt.Token());
  const bool ended = co_await engine::WhenAny(run, engine::Delay(_asyncTimeoutMs / 1000.0, attempt.Token())) == 0;
  // Stops the timer if the action was first, and tells the action to give up if the time-out was.
  attempt.Cancel();
  co_return ended ? co_await run : AsyncResult::FAILED_RETRYABLE;
}

}  // namespace vantor
