#include "engine/base/Semaphore.h"

namespace engine {

namespace {

Task<> WaitOrCancel(TaskCompletionSource<> place, CancellationToken token) {
  const Subscription registration = token.Register([place] { place.TrySetCancelled(); });
  co_await place.GetTask();
}

}  // namespace

Task<> AsyncSemaphore::WaitAsync(CancellationToken token) {
  if (token.IsCancellationRequested()) return Task<>::Cancelled();
  if (_disposed) return Task<>::Failed(std::make_exception_ptr(DisposedError("The semaphore was released.")));
  if (_free > 0) {
    --_free;
    return Task<>::From();
  }
  const TaskCompletionSource<> place = _waiting.emplace_back();
  return token.CanBeCancelled() ? WaitOrCancel(place, std::move(token)) : place.GetTask();
}

void AsyncSemaphore::Release() {
  while (!_waiting.empty()) {
    const TaskCompletionSource<> next = _waiting.front();
    _waiting.pop_front();
    if (next.TrySetResult()) return;  // else it was cancelled
  }
  ++_free;
}

void AsyncSemaphore::Dispose() {
  _disposed = true;
  for (const TaskCompletionSource<>& waiter : std::exchange(_waiting, {})) waiter.TrySetCancelled();
}

}  // namespace engine
