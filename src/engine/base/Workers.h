#pragma once

#include <condition_variable>
#include <deque>
#include <mutex>
#include <thread>

#include "engine/base/App.h"
#include "engine/base/Task.h"

namespace engine {

// Threads for functions over plain data. Ending the application waits for those that were begun or queued.
class Workers {
 public:
  ~Workers();
  void Run(std::function<void()> work);

 private:
  void Loop();
  std::mutex _mutex;
  std::condition_variable _changed;
  std::deque<std::function<void()>> _work;
  size_t _idle = 0;
  bool _closing = false;
  std::vector<std::thread> _threads;
};

template <class F>
struct WorkerFunction : Shared {
  explicit WorkerFunction(F function) : function(std::move(function)) {}
  F function;
};

// Runs a function on a worker thread; the task ends on the main thread. The function must not touch engine objects; it
// is freed on the main thread, so it may hold references that it doesn't use. It runs to its end, also when the task is
// stopped.
template <class F>
auto RunOnWorker(F function) -> Task<std::invoke_result_t<F&>> {
  using T = std::invoke_result_t<F&>;
  TaskCompletionSource<T> done;
  App::Current().Workers().Run([done, work = New<WorkerFunction<F>>(std::move(function))] {
    try {
      if constexpr (std::is_void_v<T>) {
        work->function();
        done.TrySetResult();
      } else {
        done.TrySetResult(work->function());
      }
    } catch (...) {
      done.TrySetError(std::current_exception());
    }
  });
  co_return co_await done.GetTask();
}

}  // namespace engine
