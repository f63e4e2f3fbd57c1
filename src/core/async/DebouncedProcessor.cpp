#include "core/async/DebouncedProcessor.h"

#include "core/log/ZelLog.h"
#include "engine/base/App.h"
#include "engine/base/Clock.h"
#include "engine/base/Waits.h"

namespace vantor {

using engine::Task;

Task<> DebouncedProcessor::Trigger() {
  const double now = engine::App::Current().Clock().RealTime();
  if (_startTime < 0) _startTime = now;
  // In single precision, so that times which only rounding keeps apart are the same.
  const float age = static_cast<float>(now - _startTime) * 1000;
  if (age >= static_cast<float>(_debounceMaxDelayMs)) return ProcessLate(this);
  // The request before is cancelled last: whoever waits for it may come back here, or free this object.
  const auto previous = std::exchange(_wait, engine::CancellationTokenSource());
  auto request = WaitAndProcess(this, _wait->Token());
  if (previous) previous->Cancel();
  return request;
}

Task<> DebouncedProcessor::ProcessLate(engine::Ref<DebouncedProcessor> self) {
  try {
    co_await self->ProcessNow();
  } catch (const engine::CancelledError&) {
  } catch (...) {
    ZelLog::Exception(std::current_exception());
  }
}

Task<> DebouncedProcessor::WaitAndProcess(engine::Ref<DebouncedProcessor> self, engine::CancellationToken token) {
  try {
    co_await engine::Delay(self->_debounceWindowMs / 1000.0, token);
  } catch (const engine::CancelledError&) {
    co_return;
  }
  co_await self->ProcessNow();
}

Task<> DebouncedProcessor::ProcessNow() {
  _startTime = -1;
  Cancel();
  if (!IsRunning()) _actionTask = _debouncedAction();
  co_await _actionTask;
}

Task<> DebouncedProcessor::WaitForActionEnd() {
  if (IsRunning()) co_await _actionTask;
}

void DebouncedProcessor::Cancel() {
  if (_wait) _wait->Cancel();
}

}  // namespace vantor
