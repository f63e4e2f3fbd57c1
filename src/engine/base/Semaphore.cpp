#include "engine/base/Semaphore.h"

namespace engine {

Task<> AsyncSemaphore::WaitAsync() {
  if (_disposed) return Task<>::Failed(std::make_exception_ptr(DisposedError("The semaphore was released.")));
  if (_free > 0) {
    --_free;
    return Task<>::From();
  }
  return _waiting.emplace_back().GetTask();
}

void AsyncSemaphore::Release() {
  if (_waiting.empty()) {
    ++_free;
    return;
  }
  const TaskCompletionSource<> next = _waiting.front();
  _waiting.erase(_waiting.begin());
  next.SetResult();
}

void AsyncSemaphore::Dispose() {
  _disposed = true;
  for (const TaskCompletionSource<>& waiter : std::exchange(_waiting, {})) waiter.TrySetCancelled();
}

}  // namespace engine
