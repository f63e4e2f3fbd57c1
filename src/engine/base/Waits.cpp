#include "engine/base/Waits.h"

#include <algorithm>

#include "engine/base/App.h"

namespace engine {

namespace {

Scheduler& CurrentScheduler() { return App::Current().Scheduler(); }

}  // namespace

// --- Scheduler ---

Scheduler::~Scheduler() { DropAll(); }

void Scheduler::AddTimed(TimedAwaiter& waiter) {
  auto& heap = waiter._real ? _real : _game;
  waiter._sequence = ++_sequence;
  waiter._inHeap = true;
  heap.push_back(&waiter);
  std::push_heap(heap.begin(), heap.end(), &TimedAwaiter::IsLater);
}

void Scheduler::RemoveTimed(TimedAwaiter& waiter) noexcept {
  auto& heap = waiter._real ? _real : _game;
  waiter._inHeap = false;
  auto place = std::find(heap.begin(), heap.end(), &waiter);
  if (place == heap.end()) return;
  *place = heap.back();
  heap.pop_back();
  std::make_heap(heap.begin(), heap.end(), &TimedAwaiter::IsLater);
}

void Scheduler::WakeDue(std::vector<TimedAwaiter*>& heap, double now) {
  while (!heap.empty() && heap.front()->_due <= now) {
    TimedAwaiter* waiter = heap.front();
    std::pop_heap(heap.begin(), heap.end(), &TimedAwaiter::IsLater);
    heap.pop_back();
    waiter->_inHeap = false;
    waiter->Waiter::Wake();
  }
}

void Scheduler::WakeFrame() {
  _thisFrame.WakeAll();
  App& app = App::Current();
  WakeDue(_game, app.Time().time);
  WakeDue(_real, app.Clock().RealTime());
}

void Scheduler::AddCoroutine(PromiseBase& promise) noexcept {
  promise._next = _coroutines;
  if (_coroutines != nullptr) _coroutines->_previous = &promise;
  _coroutines = &promise;
}

void Scheduler::RemoveCoroutine(PromiseBase& promise) noexcept {
  (promise._previous != nullptr ? promise._previous->_next : _coroutines) = promise._next;
  if (promise._next != nullptr) promise._next->_previous = promise._previous;
}

void Scheduler::DropAll() noexcept {
  while (_callbacks != nullptr) delete _callbacks;
  while (_coroutines != nullptr) _coroutines->DropFrame();
}

// --- waiters ---

CallbackWaiter::CallbackWaiter(std::function<void()> function) : _function(std::move(function)) {
  Scheduler& scheduler = CurrentScheduler();
  _nextCallback = scheduler._callbacks;
  if (_nextCallback != nullptr) _nextCallback->_previousCallback = this;
  scheduler._callbacks = this;
}

CallbackWaiter::~CallbackWaiter() {
  Leave();  // the function may hold the last handle of the task that it waits for
  (_previousCallback != nullptr ? _previousCallback->_nextCallback : CurrentScheduler()._callbacks) = _nextCallback;
  if (_nextCallback != nullptr) _nextCallback->_previousCallback = _previousCallback;
}

void CallbackWaiter::Wake() {
  const std::unique_ptr<CallbackWaiter> self(this);
  try {
    _function();
  } catch (...) {
    LogCallbackError();
  }
}

void FrameAwaiter::Wake() {
  if (--_frames > 0) {
    _waits->Add(*this);
  } else {
    Waiter::Wake();
  }
}

TimedAwaiter::~TimedAwaiter() {
  if (_inHeap) CurrentScheduler().RemoveTimed(*this);
}

bool TimedAwaiter::Begin(PromiseBase& promise) {
  if (_seconds <= 0 && !promise.IsRoutine()) return false;
  App& app = App::Current();
  _due = (_real ? app.Clock().RealTime() : app.Time().time) + _seconds;
  if (promise.IsRoutine()) {
    Suspend(promise, app.Scheduler().NextFrame());
  } else {
    app.Scheduler().AddTimed(*this);
    Suspend(promise);
  }
  return true;
}

void TimedAwaiter::Interrupt() {
  if (!_inHeap && !IsWaiting()) return;
  if (_inHeap) CurrentScheduler().RemoveTimed(*this);
  Leave();
  Waiter::Wake();
}

// A routine's first frame has passed.
void TimedAwaiter::Wake() {
  App& app = App::Current();
  if (_due <= (_real ? app.Clock().RealTime() : app.Time().time)) {
    Waiter::Wake();
  } else {
    app.Scheduler().AddTimed(*this);
  }
}

WaitList& UntilAwaiter::FrameList() { return CurrentScheduler().NextFrame(); }

void UntilAwaiter::Wake() {
  bool done = true;
  try {
    done = _condition();
  } catch (...) {
    _error = std::current_exception();
  }
  if (done) {
    Waiter::Wake();
  } else {
    FrameList().Add(*this);
  }
}

FrameAwaiter NextFrame() { return FrameAwaiter(CurrentScheduler().NextFrame()); }
FrameAwaiter Frames(int count) { return FrameAwaiter(CurrentScheduler().NextFrame(), count); }
FrameAwaiter EndOfFrame() { return FrameAwaiter(CurrentScheduler().EndOfFrame()); }
FrameAwaiter NextFixedStep() { return FrameAwaiter(CurrentScheduler().FixedStep()); }

// --- tasks ---

namespace {

Task<> CancellableDelay(double seconds, bool real, CancellationToken token) {
  token.ThrowIfCancellationRequested();
  TimedAwaiter wait(seconds, real);
  // Whoever cancels may do so in another thread, and the wait may be over when the main thread hears of it.
  const auto place = std::make_shared<TimedAwaiter*>(&wait);
  const Subscription registration = token.Register([place] {
    App& app = App::Current();
    const auto interrupt = [place] {
      if (*place != nullptr) (*place)->Interrupt();
    };
    app.IsMainThread() ? interrupt() : app.Post(interrupt);
  });
  struct Forget {
    TimedAwaiter*& place;
    ~Forget() { place = nullptr; }
  } forget{*place};
  co_await wait;
  token.ThrowIfCancellationRequested();
}

}  // namespace

Task<> Delay(double realSeconds, CancellationToken token) { return CancellableDelay(realSeconds, true, token); }
Task<> DelayGameTime(double seconds, CancellationToken token) { return CancellableDelay(seconds, false, token); }

Task<> UntilEvery(std::function<bool()> condition, int milliseconds, CancellationToken token) {
  while (!condition()) co_await Delay(milliseconds / 1000.0, token);
}

Task<> WhenAll(std::vector<TaskBase> tasks) {
  std::vector<std::exception_ptr> errors;
  std::exception_ptr cancelled;
  for (const TaskBase& task : tasks) {
    co_await Settled(task);
    if (task.IsCancelled()) {
      cancelled = task.Error();
    } else if (task.IsFaulted()) {
      errors.push_back(task.Error());
    }
  }
  if (errors.size() > 1) throw AggregateError(std::move(errors));
  if (!errors.empty()) std::rethrow_exception(errors.front());
  if (cancelled) std::rethrow_exception(cancelled);
}

Task<> WhenAllSucceed(std::vector<TaskBase> tasks) {
  auto left = std::make_shared<size_t>(tasks.size());
  TaskCompletionSource<> done;
  if (tasks.empty()) co_return;
  for (const TaskBase& task : tasks) {
    task.OnDone([task, left, done] {
      if (!task.IsCompletedSuccessfully()) {
        done.TrySetError(task.Error());
      } else if (--*left == 0) {
        done.TrySetResult();
      }
    });
  }
  co_await done.GetTask();
}

Task<size_t> WhenAny(std::vector<TaskBase> tasks) {
  if (tasks.empty()) throw ArgumentError("There must be a task to wait for.", "tasks");
  TaskCompletionSource<size_t> first;
  for (size_t i = 0; i < tasks.size(); ++i) tasks[i].OnDone([first, i] { first.TrySetResult(i); });
  co_return co_await first.GetTask();
}

}  // namespace engine
