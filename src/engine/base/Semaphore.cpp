/*
 * Hands out slots: WaitAsync takes a free one at once or queues a task, and Release passes its
 * slot straight to the first waiter who still wants it, raising _free only when there is none.
 */
#include "engine/base/Semaphore.h"

namespace engine {

Task<> AsyncSemaphore::WaitAsync(CancellationToken token) {
  if (token.IsCancellationRequested()) return Task<>::Cancelled();
  if (_disposed) return Task<>::Failed(std::make_exception_ptr(DisposedError("The semaphore was released.")));
  if (_free > 0) {
    --_free;
    return Task<>::From();
  }
  const TaskCompletionSource<> source;
  _waiting.push_back({source, token.Register([task = Ref<TaskState>(source.GetTask().State())] {
                        const Ptr<TaskState> waiting = task.Lock();
                        if (waiting && waiting->Claim()) TaskState::Cancel(waiting);
                      })});
  return source.GetTask();
}

void AsyncSemaphore::Release() {
  while (!_waiting.empty()) {
    const Place next = std::move(_waiting.front());
    _waiting.pop_front();
    if (next.source.IsAwaited() && next.source.TrySetResult()) return;  // else it was cancelled
  }
  ++_free;
}

void AsyncSemaphore::Dispose() {
  _disposed = true;
  // The queue is emptied before anyone is cancelled, so code that this wakes finds no old places.
  for (const Place& place : std::exchange(_waiting, {})) place.source.TrySetCancelled();
}

}  // namespace engine
