/*
 * Runs the loop behind a timer: Start makes a cancellation source and launches Update, which
 * raises the events until the clock is past the end. The source in _run is also the sign that the
 * timer has been started, so Stop empties it as it cancels.
 */
#include "framework/time/ATimer.h"

#include "core/values/ObjectExtension.h"
#include "engine/base/Format.h"
#include "engine/base/Waits.h"

namespace vantor {

ATimer::ATimer(engine::Ref<ADateService> dateService, int64_t startTime, int64_t duration, float updateDeltaTime)
    : _dateService(std::move(dateService)),
      _startTime(startTime),
      _duration(duration),
      _updateDeltaTime(updateDeltaTime) {}

ATimer::~ATimer() { Stop(); }

void ATimer::Start(bool forceIfFinished) {
  if (HasBeenStarted() || (IsFinished() && !forceIfFinished)) return;
  const engine::CancellationToken run = _run.emplace().Token();
  if (_coroutineRunner) {
    _coroutineRunner->StartRoutine([this, run] { return Update(run); }).Forget();
  } else {
    Update(run).Forget();
  }
}

void ATimer::Stop() {
  if (const auto run = std::exchange(_run, std::nullopt)) run->Cancel();
}

engine::Task<> ATimer::Update(engine::CancellationToken run) {
  bool isTold = false;
  while (!IsFinished()) {
    // Asked in each round, because the timer may be started before its start time.
    if (!isTold && IsInProgress()) {
      isTold = true;
      StartedEvent.Raise();
    }
    co_await engine::Delay(_updateDeltaTime, run);
    UpdatedEvent.Raise();
    // A handler of UpdatedEvent may have called Stop, and the old loop must not go on beside a new
    // one.
    run.ThrowIfCancellationRequested();
  }
  // Comes first, so that a handler of FinishedEvent can start the timer again.
  Stop();
  FinishedEvent.Raise();
}

std::string ATimer::ToString() const {
  return engine::Format("[Timer StartTime={0}, Duration={1}, HasBeenStarted={2}, IsInProgress={3}, IsFinished={4}]",
                        _startTime, _duration, ToStringInvariantCulture(HasBeenStarted()),
                        ToStringInvariantCulture(IsInProgress()), ToStringInvariantCulture(IsFinished()));
}

}  // namespace vantor
