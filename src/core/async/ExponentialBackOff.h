#pragma once

#include <functional>
#include <limits>
#include <optional>
#include <string>

#include "engine/base/Cancellation.h"
#include "engine/base/Task.h"
#include "engine/types/Enum.h"

namespace vantor {

// How one attempt ended.
ENGINE_ENUM(AsyncResult, SUCCEEDED, FAILED_RETRYABLE, FAILED_DEFINITE);

// Repeats an action until it succeeds or fails for good, and waits longer after each attempt. The loop ends with this
// object.
class ExponentialBackOff : public engine::Shared {
 public:
  using Action = std::function<AsyncResult(const std::string& loopId, int attempt)>;
  // The number of attempts is unlimited at -1; there is always one.
  ExponentialBackOff(Action actionToRepeat, int initialTimeToWaitMs, int maximumTimeToWaitMs, float multiplier,
                     int maximumRepetition = std::numeric_limits<int>::max());
  ~ExponentialBackOff() override;

  // Begins a new loop in place of the one that runs. True when an attempt succeeded; false after a failure, a
  // cancellation and a Reset. An error of the action ends the loop and reaches the caller.
  engine::Task<bool> Start(engine::CancellationToken cancellationToken = {});
  void Reset();

  // A loop runs; others can wait for it and needn't start another.
  bool IsPending() const { return !_hasSucceeded && !_hasFailed; }
  bool HasSucceeded() const { return _hasSucceeded; }  // also before the first loop
  bool HasFailed() const { return _hasFailed; }
  int RepetitionIndex() const { return _repetitionIndex; }  // of the next attempt
  int CurrentDelay() const { return _currentDelay; }        // the next wait, in milliseconds

 protected:
  virtual engine::Task<AsyncResult> RunAction(engine::CancellationToken loop);
  const std::string& LoopId() const { return _loopId; }

 private:
  // Back to the beginning; answers the source of the loop that ran.
  std::optional<engine::CancellationTokenSource> Renew();
  static engine::Task<bool> Run(engine::Ref<ExponentialBackOff> self, std::string loopId,
                                engine::CancellationTokenSource loop, engine::CancellationToken caller);
  static engine::Task<bool> Repeat(engine::Ref<ExponentialBackOff> self, std::string loopId,
                                   engine::CancellationToken loop);

  Action _actionToRepeat;
  int _initialTimeToWaitMs, _maximumTimeToWaitMs;
  float _multiplier;
  int _maximumRepetition;
  std::string _loopId;
  std::optional<engine::CancellationTokenSource> _loop;
  int _repetitionIndex = 0, _currentDelay = 0;
  bool _hasFailed = false, _hasSucceeded = true;
};

// The same for an action that takes its time. An attempt that hasn't ended after the time-out counts as retryable, and
// its token is cancelled.
class ExponentialBackOffAsync : public ExponentialBackOff {
 public:
  using AsyncAction =
      std::function<engine::Task<AsyncResult>(const std::string& loopId, int attempt, engine::CancellationToken token)>;
  ExponentialBackOffAsync(AsyncAction actionToRepeat, int initialTimeToWaitMs, int maximumTimeToWaitMs,
                          float multiplier, int asyncTimeoutMs,
                          int maximumRepetition = std::numeric_limits<int>::max());

 protected:
  engine::Task<AsyncResult> RunAction(engine::CancellationToken loop) override;

 private:
  AsyncAction _actionToRepeat;
  int _asyncTimeoutMs;
};

}  // namespace vantor
