#pragma once

#include <functional>
#include <optional>

#include "engine/base/Cancellation.h"
#include "engine/base/Task.h"

namespace vantor {

// Runs an action once for a burst of requests: when no request came for the time of the window, or at the first request
// that comes when the burst is older than the maximum delay. The action never runs twice at the same time. Pending
// requests end with this object.
class DebouncedProcessor : public engine::Shared {
 public:
  using Action = std::function<engine::Task<>()>;
  DebouncedProcessor(Action debouncedAction, int debounceWindowMs, int debounceMaxDelayMs)
      : _debouncedAction(std::move(debouncedAction)),
        _debounceWindowMs(debounceWindowMs),
        _debounceMaxDelayMs(debounceMaxDelayMs) {}
  ~DebouncedProcessor() override { Cancel(); }

  // A request. Ends when another one took its place, or with the run that it led to.
  engine::Task<> Trigger();
  // Runs the action at once, or joins the run under way; ends with it.
  engine::Task<> ProcessNow();
  // Ends with the run under way, if there is one.
  engine::Task<> WaitForActionEnd();
  // Drops the pending request. The next one still belongs to the same burst.
  void Cancel();

 private:
  static engine::Task<> WaitAndProcess(engine::Ref<DebouncedProcessor> self, engine::CancellationToken token);
  static engine::Task<> ProcessLate(engine::Ref<DebouncedProcessor> self);
  bool IsRunning() const { return _actionTask && !_actionTask.IsCompleted(); }

  Action _debouncedAction;
  int _debounceWindowMs, _debounceMaxDelayMs;
  double _startTime = -1;  // of the pending burst, in seconds of real time
  std::optional<engine::CancellationTokenSource> _wait;
  engine::Task<> _actionTask;
};

}  // namespace vantor
