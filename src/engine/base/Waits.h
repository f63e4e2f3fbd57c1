#pragma once

#include <functional>
#include <vector>

#include "engine/base/Cancellation.h"
#include "engine/base/Task.h"

// What a coroutine can wait for, and the scheduler that wakes it. Waits end in the stage Waits of a frame, unless their
// name says otherwise. Also a timed wait of 0 s is one, so that a loop of them runs once a frame; in a routine it costs
// at least one whole frame.
namespace engine {

class CallbackWaiter;
class TimedAwaiter;

// Timed waits, the earliest first. They know their places, so that each can leave quickly.
class TimedWaits {
 public:
  TimedAwaiter* First() const noexcept { return _heap.empty() ? nullptr : _heap.front(); }
  void Add(TimedAwaiter& waiter);
  void Remove(TimedAwaiter& waiter) noexcept;

 private:
  void Settle(size_t place, TimedAwaiter& waiter) noexcept;
  std::vector<TimedAwaiter*> _heap;
};

class Scheduler {
 public:
  Scheduler() = default;
  ~Scheduler();

  // Those who wait for the next frame go on in the one that begins now.
  void BeginFrame() { _nextFrame.MoveTo(_thisFrame); }
  void WakeFrame();
  void WakeEndOfFrame() { _endOfFrame.WakeAll(); }

  WaitList& NextFrame() noexcept { return _nextFrame; }
  WaitList& EndOfFrame() noexcept { return _endOfFrame; }
  void AddTimed(TimedAwaiter& waiter);
  void RemoveTimed(TimedAwaiter& waiter) noexcept;

  // The next coroutine that begins is a routine of this host. It is still pending when none began.
  RoutineHost* SetPendingHost(RoutineHost* host) noexcept { return std::exchange(_pendingHost, host); }
  PromiseBase* FindCoroutine(const TaskState& task) const noexcept;

  void AddCoroutine(PromiseBase& promise) noexcept;
  void RemoveCoroutine(PromiseBase& promise) noexcept;
  // Drops every coroutine and callback that still waits.
  void DropAll() noexcept;

 private:
  friend class CallbackWaiter;
  TimedWaits& TimedLike(const TimedAwaiter& waiter) noexcept;
  static void WakeDue(TimedWaits& waits, double now, uint64_t last);

  WaitList _nextFrame, _thisFrame, _endOfFrame;
  TimedWaits _game, _real;
  uint64_t _sequence = 0;
  PromiseBase* _coroutines = nullptr;
  CallbackWaiter* _callbacks = nullptr;
  RoutineHost* _pendingHost = nullptr;
};

// Calls a function when a task ends. It lives on the heap and goes with its call, its task or the application.
class CallbackWaiter : public Waiter {
 public:
  explicit CallbackWaiter(std::function<void()> function);
  ~CallbackWaiter() override;
  void Wake() override;
  void Abandon() noexcept override { delete this; }

 private:
  friend class Scheduler;
  std::function<void()> _function;
  CallbackWaiter* _previousCallback = nullptr;
  CallbackWaiter* _nextCallback = nullptr;
};

// Waits in one of the scheduler's lists.
class FrameAwaiter : public Waiter {
 public:
  explicit FrameAwaiter(WaitList& list, int frames = 1) : _waits(&list), _frames(frames) {}
  bool await_ready() const noexcept { return _frames <= 0; }
  template <class P>
  void await_suspend(std::coroutine_handle<P> handle) {
    Suspend(handle.promise(), *_waits);
  }
  void await_resume() const noexcept {}
  void Wake() override;

 private:
  WaitList* _waits;
  int _frames;
};

class TimedAwaiter : public Waiter {
 public:
  TimedAwaiter(double seconds, bool real) : _seconds(seconds), _real(real) {}
  ~TimedAwaiter() override;
  bool await_ready() const noexcept { return false; }
  template <class P>
  void await_suspend(std::coroutine_handle<P> handle) {
    Begin(handle.promise());
  }
  void await_resume() const noexcept {}
  void Wake() override;
  // Ends the wait now, if it is one.
  void Interrupt();

 private:
  friend class Scheduler;
  friend class TimedWaits;
  static constexpr size_t kNowhere = SIZE_MAX;
  void Begin(PromiseBase& promise);
  bool IsBefore(const TimedAwaiter& other) const noexcept {
    return _due != other._due ? _due < other._due : _sequence < other._sequence;
  }

  double _seconds;
  bool _real;
  double _due = 0;
  uint64_t _sequence = 0;
  size_t _place = kNowhere;  // among the timed waits
};

// Tests a condition each frame, the first time at once.
class UntilAwaiter : public Waiter {
 public:
  explicit UntilAwaiter(std::function<bool()> condition) : _condition(std::move(condition)) {}
  bool await_ready() const { return _condition(); }
  template <class P>
  void await_suspend(std::coroutine_handle<P> handle) {
    Suspend(handle.promise(), FrameList());
  }
  void await_resume() const {
    if (_error) std::rethrow_exception(_error);
  }
  void Wake() override;

 private:
  static WaitList& FrameList();
  std::function<bool()> _condition;
  std::exception_ptr _error;
};

FrameAwaiter NextFrame();
FrameAwaiter Frames(int count);
FrameAwaiter EndOfFrame();
// Scaled game time, and real time that runs on while the game is paused.
inline TimedAwaiter Seconds(double seconds) { return {seconds, false}; }
inline TimedAwaiter RealSeconds(double seconds) { return {seconds, true}; }
inline UntilAwaiter Until(std::function<bool()> condition) { return UntilAwaiter(std::move(condition)); }

// The same as tasks, for waits that others join or cancel. A cancelled one ends as cancelled.
Task<> Delay(double realSeconds, CancellationToken token = {});
Task<> DelayGameTime(double seconds, CancellationToken token = {});
// Tests the condition at once and then every so many milliseconds of real time.
Task<> UntilEvery(std::function<bool()> condition, int milliseconds, CancellationToken token = {});

// Ends when all have ended; results in the order of the tasks. One failure is thrown as it is, several as an
// AggregateError, and cancellation only when nothing failed.
Task<> WhenAll(std::vector<TaskBase> tasks);
template <class T>
Task<std::vector<T>> WhenAll(std::vector<Task<T>> tasks) {
  co_await WhenAll(std::vector<TaskBase>(tasks.begin(), tasks.end()));
  std::vector<T> results;
  results.reserve(tasks.size());
  for (auto& task : tasks) results.push_back(task.Result());
  co_return results;
}
// Ends at the first failure or cancellation, or when all have succeeded.
Task<> WhenAllSucceed(std::vector<TaskBase> tasks);
// The index of the first task to end, however it ends. The others go on, and nobody is told of their failures.
Task<size_t> WhenAny(std::vector<TaskBase> tasks);
template <class... T>
Task<size_t> WhenAny(Task<T>... tasks) {
  return WhenAny(std::vector<TaskBase>{std::move(tasks)...});
}

}  // namespace engine
