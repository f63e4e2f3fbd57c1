#pragma once

#include <deque>

#include "engine/base/Cancellation.h"
#include "engine/base/Task.h"

namespace engine {

// Lets a number of tasks through at a time; first come, first served.
class AsyncSemaphore : public Shared {
 public:
  explicit AsyncSemaphore(int free = 1) : _free(free) {}
  ~AsyncSemaphore() override { Dispose(); }

  int Free() const noexcept { return _free; }
  // Ends when a slot was taken for the caller, who gives it back with Release; or as cancelled, without one. Who drops
  // the task meanwhile, as a stopped routine does, leaves the queue.
  Task<> WaitAsync(CancellationToken token = {});
  void Release();
  // From now on WaitAsync fails with DisposedError. Those who wait are cancelled; Release stays allowed.
  void Dispose();

 private:
  int _free;
  bool _disposed = false;
  struct Place {
    TaskCompletionSource<> source;
    Subscription cancellation;
  };
  std::deque<Place> _waiting;
};

}  // namespace engine
