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
  // When frames take a fixed time, results arrive in the frame after the one that asked, which waits for them: so a run
  // repeats exactly, however fast the machine is.
  explicit Workers(bool areFramesFixed) : _areFramesFixed(areFramesFixed) {}
  ~Workers();
  void Run(std::function<void()> work);
  // The same, with a task that ends on the main thread.
  Task<> Await(std::function<void()> work);
  // The frame has come to the results that are due.
  void FinishDue(int frame);

 private:
  struct Awaited {
    int dueFrame;
    TaskCompletionSource<> done;
    std::atomic<bool> isReady{false};
  };
  void Loop();

  const bool _areFramesFixed;
  std::deque<std::shared_ptr<Awaited>> _awaited;  // with fixed frames, in the order of their begin
  std::mutex _mutex;
  std::condition_variable _changed;
  std::deque<std::function<void()>> _work;
  size_t _idle = 0;
  bool _closing = false;
  std::vector<std::thread> _threads;
};

template <class F>
struct WorkerCall : Shared {
  using Result = std::invoke_result_t<F&>;
  explicit WorkerCall(F function) : function(std::move(function)) {}
  void Run() noexcept {
    try {
      if constexpr (std::is_void_v<Result>) {
        function();
      } else {
        value.emplace(function());
      }
    } catch (...) {
      error = std::current_exception();
    }
  }
  F function;
  std::optional<ValueOf<Result>> value;
  std::exception_ptr error;
};

// Runs a function on a worker thread; the task ends on the main thread. The function must not touch engine objects, nor
// wait for the main thread; it is freed on the main thread, so it may hold references that it doesn't use. It runs to
// its end, also when the task is stopped.
template <class F>
auto RunOnWorker(F function) -> Task<std::invoke_result_t<F&>> {
  const auto call = New<WorkerCall<F>>(std::move(function));
  co_await App::Current().Workers().Await([call] { call->Run(); });
  if (call->error) std::rethrow_exception(call->error);
  if constexpr (!std::is_void_v<std::invoke_result_t<F&>>) co_return std::move(*call->value);
}

}  // namespace engine
