/*
 * Builds a list of functions that each make a task, one for each step, and plays them in order on
 * an executor. The adding calls only store a step; its task is made when its turn comes, so a
 * repeated pass makes fresh ones. The public run calls end in RunOn, which clears the stop flags
 * and starts RunSteps, and that loop reads the flags between steps.
 */
#include "framework/scenes/Sequence.h"

#include "core/async/MainThreadExecutor.h"
#include "core/services/GetService.h"
#include "engine/base/App.h"
#include "engine/base/Waits.h"

namespace vantor {

using engine::Task;

namespace {

Task<> Until(std::function<bool()> condition) { co_await engine::Until(std::move(condition)); }
// Counted from this frame, whatever stage it is in.
Task<> Frames(int count) {
  // The end is fixed when the step begins: from frame 10, a count of 3 ends at frame 13.
  return Until([end = engine::Time().frame + count] { return engine::Time().frame >= end; });
}

}  // namespace

Sequence& Sequence::AddAction(std::function<void()> action) {
  return AddAction([action = std::move(action)] {
    // An empty action is skipped but still costs its frame.
    if (action) action();
    return Frames(1);
  });
}

Sequence& Sequence::AddSequence(const Sequence& other) {
  const auto steps = other._registeredCoroutines;  // it may be this one
  // Inserting a vector's own range would leave the iterators dangling when it grows, hence the
  // copy.
  _registeredCoroutines.insert(_registeredCoroutines.end(), steps.begin(), steps.end());
  return *this;
}

Sequence& Sequence::WaitUntil(std::function<bool()> condition) {
  // A missing condition gives a finished task, so the step does not wait.
  return AddAction([condition = std::move(condition)] { return condition ? Until(condition) : Task<>::From(); });
}
Sequence& Sequence::AddDelay(float seconds) {
  return AddAction([seconds] { return engine::DelayGameTime(seconds); });
}
Sequence& Sequence::AddRealTimeDelay(float seconds) {
  return AddAction([seconds] { return engine::Delay(seconds); });
}
Sequence& Sequence::AddFrameDelay(int frameCount) {
  return AddAction([frameCount] { return Frames(frameCount); });
}

void Sequence::RunRepeat(int numberOfRepeat, float initialDelay, float repeatRate) {
  const auto executor = GetService<MainThreadExecutor>();
  if (executor) RunOn(*executor, initialDelay, repeatRate, numberOfRepeat);
}

void Sequence::RunOn(MainThreadExecutor& executor, float initialDelay, float repeatRate, int numberOfRepeat) {
  if (_isRunning) return;
  _stop = _stopNow = false;
  executor.StartRoutine([&] { return RunSteps(initialDelay, repeatRate, numberOfRepeat); }).Forget();
}

Task<> Sequence::RunSteps(float initialDelay, float repeatRate, int numberOfRepeat) {
  _isRunning = true;
  const engine::Subscription end([this] { _isRunning = false; });  // however the routine ends

  if (initialDelay > 0) co_await engine::Seconds(initialDelay);
  // The count is tested after a pass, so 0 runs once, just like 1, and 3 gives three passes.
  for (int remaining = numberOfRepeat;;) {
    const int frame = engine::Time().frame;
    // The size is read anew each time, so steps that a step adds still run in this pass.
    for (size_t i = 0; i < _registeredCoroutines.size() && !_stopNow; ++i) {
      const Routine step = _registeredCoroutines[i];  // the step may change the list
      co_await step();
    }
    if (_stop || _stopNow) co_return;
    if (numberOfRepeat != -1 && --remaining < 1) co_return;
    if (repeatRate > 0) {
      co_await engine::Seconds(repeatRate);
    } else if (frame == engine::Time().frame) {
      co_await engine::NextFrame();  // steps that take no time must not stop it
    }
  }
}

}  // namespace vantor
