/*
 * Wakes coroutines and callbacks when the frame, time, condition or task that they wait for has
 * come. Frame waits stand in wait lists, timed waits in two heaps, one for game time and one for
 * real time. In each frame BeginFrame must come before WakeFrame, as it hands over the list that
 * WakeFrame wakes first, ahead of the timed waits. The functions that return tasks build on these
 * awaiters and add cancellation, or watch other tasks.
 */
#include "engine/base/Waits.h"

#include <algorithm>
#include <deque>

#include "engine/base/App.h"
#include "engine/base/Clock.h"

namespace engine {

namespace {

Scheduler& CurrentScheduler() { return App::Current().Scheduler(); }

}  // namespace

// --- Scheduler ---

Scheduler::~Scheduler() { DropAll(); }

TimedWaits& Scheduler::TimedLike(const TimedAwaiter& waiter) noexcept { return waiter._real ? _real : _game; }

void Scheduler::AddTimed(TimedAwaiter& waiter) {
  // Unique, so it settles the order of waits due at the same time, and tells WakeFrame which ones
  // began after the waking did.
  waiter._sequence = ++_sequence;
  TimedLike(waiter).Add(waiter);
}

void Scheduler::RemoveTimed(TimedAwaiter& waiter) noexcept { TimedLike(waiter).Remove(waiter); }

void Scheduler::WakeDue(TimedWaits& waits, double now, uint64_t last) {
  while (TimedAwaiter* waiter = waits.First()) {
    // A wait begun during the waking is due now at the earliest and has a higher number, so it
    // stands behind all older ones that are due. Stopping at it passes over none of them, and a
    // loop of 0 s waits can't hold up the frame.
    if (waiter->_due > now || waiter->_sequence > last) return;
    waits.Remove(*waiter);
    // The base version, since TimedAwaiter::Wake is for a routine's first frame. The waiter has
    // left the heap before, because the coroutine that goes on here may end and take it along.
    waiter->Waiter::Wake();
  }
}

// Who begins to wait meanwhile waits for the next frame, whatever the time.
void Scheduler::WakeFrame() {
  App& app = App::Current();
  const uint64_t last = _sequence;
  const double time = app.Time().time, realTime = app.Clock().RealTime();
  _thisFrame.WakeAll();
  WakeDue(_game, time, last);
  WakeDue(_real, realTime, last);
}

void Scheduler::AddCoroutine(PromiseBase& promise) noexcept {
  promise._next = _coroutines;
  if (_coroutines != nullptr) _coroutines->_previous = &promise;
  _coroutines = &promise;
}

PromiseBase* Scheduler::FindCoroutine(const TaskState& task) const noexcept {
  PromiseBase* promise = _coroutines;
  while (promise != nullptr && promise->_state != &task) promise = promise->_next;
  return promise;
}

void Scheduler::RemoveCoroutine(PromiseBase& promise) noexcept {
  (promise._previous != nullptr ? promise._previous->_next : _coroutines) = promise._next;
  if (promise._next != nullptr) promise._next->_previous = promise._previous;
}

void Scheduler::DropAll() noexcept {
  while (_callbacks != nullptr) delete _callbacks;
  while (_coroutines != nullptr) _coroutines->DropFrame();
}

// --- TimedWaits: a binary heap ---

void TimedWaits::Add(TimedAwaiter& waiter) {
  // An empty place for Settle to fill. It is never compared: at the end it has no children, and a
  // move upwards overwrites it first.
  _heap.push_back(nullptr);
  Settle(_heap.size() - 1, waiter);
}

void TimedWaits::Remove(TimedAwaiter& waiter) noexcept {
  TimedAwaiter* last = _heap.back();
  _heap.pop_back();
  // The last one fills the gap and may belong above or below it, as it can come from another
  // branch. If the waiter was last itself, there is no gap.
  if (last != &waiter) Settle(waiter._place, *last);
  waiter._place = TimedAwaiter::kNowhere;
}

// Moves the free place up or down to where the waiter belongs.
void TimedWaits::Settle(size_t place, TimedAwaiter& waiter) noexcept {
  const auto put = [this](size_t at, TimedAwaiter* moved) {
    _heap[at] = moved;
    moved->_place = at;
  };
  // Place 4 has its parent at (4 - 1) / 2 = 1 and its children at 9 and 10. At most one of the two
  // loops moves anything: a waiter that rose above a parent is also before all that stood below
  // it.
  for (size_t above; place > 0 && waiter.IsBefore(*_heap[above = (place - 1) / 2]); place = above) {
    put(place, _heap[above]);
  }
  for (size_t below; (below = 2 * place + 1) < _heap.size(); place = below) {
    if (below + 1 < _heap.size() && _heap[below + 1]->IsBefore(*_heap[below])) ++below;
    if (!_heap[below]->IsBefore(waiter)) break;
    put(place, _heap[below]);
  }
  put(place, &waiter);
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
  // Owns itself during the call, so that it is deleted afterwards, also when the function throws.
  const std::unique_ptr<CallbackWaiter> self(this);
  try {
    _function();
  } catch (...) {
    LogCallbackError();
  }
}

void FrameAwaiter::Wake() {
  // With 3 frames it is woken with 2, 1 and 0 left and goes on in the third.
  if (--_frames > 0) {
    _waits->Add(*this);
  } else {
    Waiter::Wake();
  }
}

TimedAwaiter::~TimedAwaiter() {
  if (_place != kNowhere) CurrentScheduler().RemoveTimed(*this);
}

void TimedAwaiter::Begin(PromiseBase& promise) {
  App& app = App::Current();
  _due = (_real ? app.Clock().RealTime() : app.Time().time) + std::max(_seconds, 0.0);
  // A routine first spends a frame in the list, whatever the time; its Wake then ends the wait or
  // puts it into the heap.
  if (promise.IsRoutine()) {
    Suspend(promise, app.Scheduler().NextFrame());
  } else {
    app.Scheduler().AddTimed(*this);
    Suspend(promise);
  }
}

void TimedAwaiter::Interrupt() {
  // In neither place before it began and after its end: then there is nothing to interrupt. A
  // routine in its first frame waits outside the heap, so both are asked.
  if (_place == kNowhere && !IsWaiting()) return;
  if (_place != kNowhere) CurrentScheduler().RemoveTimed(*this);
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
  // Stays true when the condition throws, so that the coroutine goes on and await_resume throws
  // the error there.
  bool done = true;
  const auto test = [&] {
    try {
      done = _condition();
    } catch (...) {
      _error = std::current_exception();
    }
  };
  if (!CallHeld(std::ref(test))) return;
  if (done) {
    Waiter::Wake();
  } else {
    FrameList().Add(*this);
  }
}

FrameAwaiter NextFrame() { return FrameAwaiter(CurrentScheduler().NextFrame()); }
FrameAwaiter Frames(int count) { return FrameAwaiter(CurrentScheduler().NextFrame(), count); }
FrameAwaiter EndOfFrame() { return FrameAwaiter(CurrentScheduler().EndOfFrame()); }

// --- tasks ---

namespace {

Task<> CancellableDelay(double seconds, bool real, CancellationToken token) {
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
  // Declared last, so it goes first: the pointer is null before the wait is destroyed, and an
  // interrupt that was posted but runs later finds nothing to touch.
  struct Forget {
    TimedAwaiter*& place;
    ~Forget() { place = nullptr; }
  } forget{*place};
  // Interrupt does nothing before the wait has begun, so a token cancelled by then must end the
  // task here.
  token.ThrowIfCancellationRequested();
  co_await wait;
  // An interrupt merely ends the wait; this turns it into a cancellation.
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

namespace {

// Calls a function when a task has ended. It belongs to the coroutine that waits for several, so that those that go on
// for long don't gather listeners.
class Watcher : public Waiter {
 public:
  Watcher(const TaskBase& task, std::function<void()> ended) : _ended(std::move(ended)) {
    task.State()->Observe();
    task.IsCompleted() ? Wake() : task.State()->Waiters().Add(*this);
  }
  void Wake() override {
    const auto ended = std::move(_ended);  // the coroutine may end with the call
    ended();
  }

 private:
  std::function<void()> _ended;
};

}  // namespace

Task<> WhenAllSucceed(std::vector<TaskBase> tasks) {
  if (tasks.empty()) co_return;
  TaskCompletionSource<> done;
  size_t left = tasks.size();
  // The tasks' lists refer to the watchers by address, and a deque doesn't move its elements as it
  // grows at the end, unlike a vector.
  std::deque<Watcher> watchers;
  for (const TaskBase& task : tasks) {
    watchers.emplace_back(task, [&task, &left, done] {
      // With 3 tasks `left` goes to 2, 1 and 0. A failed one never counts down, so success can't
      // be reported after it, and of several failures the first is kept.
      if (!task.IsCompletedSuccessfully()) {
        done.TrySetError(task.Error());
      } else if (--left == 0) {
        done.TrySetResult();
      }
    });
  }
  co_await done.GetTask();
}

Task<size_t> WhenAny(std::vector<TaskBase> tasks) {
  if (tasks.empty()) throw ArgumentError("There must be a task to wait for.", "tasks");
  TaskCompletionSource<size_t> first;
  std::deque<Watcher> watchers;
  for (size_t i = 0; i < tasks.size(); ++i) {
    // Watchers of tasks that have ended call at once, so among several such tasks the lowest index
    // wins.
    watchers.emplace_back(tasks[i], [first, i] { first.TrySetResult(i); });
  }
  co_return co_await first.GetTask();
}

}  // namespace engine
