#pragma once

#include <concepts>
#include <coroutine>
#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <type_traits>
#include <vector>

#include "engine/base/Shared.h"

// Asynchronous work.
//
//   Task<int> Shop::BuyAsync(std::string id) {
//     auto answer = co_await _client->Send(id);
//     co_return answer.price;
//   }
//
// A task runs at once in its caller up to its first real wait, and goes on on the main thread. Awaiting a finished one
// goes on at once; any number of callers can await the same one and go on in the order in which they came. A task of an
// object keeps the object's memory, so it may read its fields after the object was destroyed.
//
// Coroutines take their arguments by value, and a lambda with captures can't be one: both would dangle, and don't
// compile.
namespace engine {

class PromiseBase;
class TaskState;
class WaitList;

// A place in a list of those who wait for the same thing. It leaves the list when it goes.
class Waiter {
 public:
  Waiter() = default;
  Waiter(const Waiter&) = delete;
  Waiter& operator=(const Waiter&) = delete;
  virtual ~Waiter();

  // The wait is over. By default the waiting coroutine goes on.
  virtual void Wake();
  // What it waited for went away and will never come.
  virtual void Abandon() noexcept {}
  bool IsWaiting() const noexcept { return _list != nullptr; }

 protected:
  // Suspends a coroutine in this waiter. The coroutine, and the waiter in it, may be gone afterwards.
  void Suspend(PromiseBase& promise, WaitList& list);
  void Suspend(PromiseBase& promise);  // where something other than a list will call Wake
  // Runs a function that the waiting coroutine holds. False when it stopped the coroutine, which is gone then.
  bool CallHeld(const std::function<void()>& function);
  void Leave() noexcept;  // the list that it waits in, if any

 private:
  friend class WaitList;
  WaitList* _list = nullptr;
  Waiter* _previous = nullptr;
  Waiter* _next = nullptr;
  PromiseBase* _promise = nullptr;
};

class WaitList {
 public:
  WaitList() = default;
  WaitList(const WaitList&) = delete;
  WaitList& operator=(const WaitList&) = delete;
  ~WaitList();

  bool IsEmpty() const noexcept { return _first == nullptr; }
  void Add(Waiter& waiter) noexcept;
  void Remove(Waiter& waiter) noexcept;
  Waiter* TakeFirst() noexcept;
  // Wakes those that wait now, in their order; who joins meanwhile waits on.
  void WakeAll();
  void MoveTo(WaitList& other) noexcept;

 private:
  Waiter* _first = nullptr;
  Waiter* _last = nullptr;
};

enum class TaskStatus { Running, Succeeded, Faulted, Cancelled };

// What a task and its handles share.
class TaskState : public Shared {
 public:
  TaskState() = default;
  ~TaskState() override;
  static void* operator new(size_t size);
  static void operator delete(void* memory, size_t size) noexcept;

  TaskStatus Status() const noexcept { return _status; }
  bool IsDone() const noexcept { return _status != TaskStatus::Running; }
  const std::exception_ptr& Error();
  void Observe() noexcept { _observed = true; }
  void ThrowIfFailed();
  WaitList& Waiters() noexcept { return _waiters; }

  // True for the first who claims the right to end the task.
  bool Claim() noexcept { return !_claimed.exchange(true); }
  // Ends the claimed task: at once on the main thread, else with the next posted work.
  static void Finish(Ptr<TaskState> state, std::exception_ptr error = nullptr) noexcept;
  static void Cancel(Ptr<TaskState> state) noexcept;
  // Whether nobody but the caller can still ask for the result.
  bool IsLastOwner() const noexcept { return OwnerCount() == (_completing ? 2u : 1u); }

 private:
  friend class PromiseBase;
  static void End(Ptr<TaskState> state) noexcept;
  void Complete() noexcept;

  std::atomic<bool> _claimed{false};
  bool _cancelled = false;  // without an error: most who stop routines never ask for one
  bool _completing = false;
  std::atomic<TaskStatus> _status{TaskStatus::Running};
  bool _observed = false;
  std::exception_ptr _error;
  std::unique_ptr<const std::string> _failedIn;  // the log's name of the object whose coroutine failed
  WaitList _waiters;
};

struct Unit {};
template <class T>
using ValueOf = std::conditional_t<std::is_void_v<T>, Unit, T>;

template <class T>
class TaskResult : public TaskState {
 public:
  std::optional<ValueOf<T>> value;
};

// A task whose result doesn't matter: every Task is one.
class TaskBase {
 public:
  TaskBase() = default;
  explicit TaskBase(Ptr<TaskState> state) : _state(std::move(state)) {}

  explicit operator bool() const noexcept { return static_cast<bool>(_state); }  // whether there is a task at all
  TaskStatus Status() const { return _state->Status(); }
  bool IsCompleted() const { return _state->IsDone(); }
  bool IsCompletedSuccessfully() const { return Status() == TaskStatus::Succeeded; }
  bool IsFaulted() const { return Status() == TaskStatus::Faulted; }
  bool IsCancelled() const { return Status() == TaskStatus::Cancelled; }
  // The error of a failed or cancelled task. Asking counts as having seen it.
  std::exception_ptr Error() const;
  // Calls the function when the task has ended, at once when it already has. It counts as having seen the error.
  void OnDone(std::function<void()> function) const;
  // Says that nobody waits for this task. Its failure is still logged, or goes to the handler.
  void Forget() const noexcept {}
  void Forget(std::function<void(const std::exception_ptr&)> onError) const;
  const Ptr<TaskState>& State() const noexcept { return _state; }

  friend bool operator==(const TaskBase& a, const TaskBase& b) noexcept { return a._state == b._state; }

 protected:
  Ptr<TaskState> _state;
};

template <class T = void>
class [[nodiscard]] Task : public TaskBase {
 public:
  using value_type = T;

  Task() = default;
  explicit Task(Ptr<TaskResult<T>> state) : TaskBase(std::move(state)) {}

  static Task From(ValueOf<T> value = {}) {
    auto state = New<TaskResult<T>>();
    state->value.emplace(std::move(value));
    state->Claim();
    TaskState::Finish(state);
    return Task(std::move(state));
  }
  static Task Failed(std::exception_ptr error) {
    auto state = New<TaskResult<T>>();
    state->Claim();
    TaskState::Finish(state, std::move(error));
    return Task(std::move(state));
  }
  static Task Cancelled() {
    auto state = New<TaskResult<T>>();
    state->Claim();
    TaskState::Cancel(state);
    return Task(std::move(state));
  }

  // The result of a finished task, or its error. A running one throws InvalidOperationError.
  ValueOf<T>& Result() const {
    if (!IsCompleted()) throw InvalidOperationError("The task has not ended yet.");
    _state->ThrowIfFailed();
    return *static_cast<TaskResult<T>*>(_state.Get())->value;
  }
};

// Ends a task by hand. The first result wins; any thread may give it.
template <class T = void>
class TaskCompletionSource {
 public:
  TaskCompletionSource() : _state(New<TaskResult<T>>()) {}

  Task<T> GetTask() const { return Task<T>(_state); }
  bool IsCompleted() const { return _state->IsDone(); }
  // Whether anybody still has the task, when this is the only source of it.
  bool IsAwaited() const { return _state->OwnerCount() > 1 || !_state->Waiters().IsEmpty(); }

  bool TrySetResult(ValueOf<T> value = {}) const {
    if (!_state->Claim()) return false;
    _state->value.emplace(std::move(value));
    TaskState::Finish(_state);
    return true;
  }
  bool TrySetError(std::exception_ptr error) const {
    if (!_state->Claim()) return false;
    TaskState::Finish(_state, std::move(error));
    return true;
  }
  bool TrySetCancelled() const {
    if (!_state->Claim()) return false;
    TaskState::Cancel(_state);
    return true;
  }
  void SetResult(ValueOf<T> value = {}) const {
    if (!TrySetResult(std::move(value))) throw InvalidOperationError("The task has already ended.");
  }
  void SetError(std::exception_ptr error) const {
    if (!TrySetError(std::move(error))) throw InvalidOperationError("The task has already ended.");
  }

 private:
  Ptr<TaskResult<T>> _state;
};

// --- the machinery of coroutines ---

// Keeps track of the routines that belong to it, until their frame goes.
class RoutineHost : public Shared {
 public:
  virtual void RoutineBegan(PromiseBase& promise) = 0;
  virtual void RoutineEnded(PromiseBase& promise) noexcept = 0;
};

class PromiseBase {
 public:
  PromiseBase(Ptr<TaskState> state, const Shared* self);
  PromiseBase(const PromiseBase&) = delete;
  PromiseBase& operator=(const PromiseBase&) = delete;
  ~PromiseBase();
  static void* operator new(size_t size);
  static void operator delete(void* memory, size_t size) noexcept;

  std::suspend_never initial_suspend() noexcept { return {}; }
  struct FinalAwaiter {
    bool await_ready() noexcept { return false; }
    template <class P>
    void await_suspend(std::coroutine_handle<P> handle) noexcept {
      handle.promise().End();
    }
    void await_resume() noexcept {}
  };
  FinalAwaiter final_suspend() noexcept { return {}; }
  void unhandled_exception() noexcept { _error = std::current_exception(); }

  bool IsRoutine() const noexcept { return _host != nullptr; }
  bool IsStopped() const noexcept { return _stopped; }
  void SetHost(Ptr<RoutineHost> host);
  const Ptr<TaskState>& State() const noexcept { return _state; }
  void Resume();
  // Ends the coroutine where it waits, or at its next wait when it is running. Its task ends as cancelled.
  void Stop() noexcept;

 private:
  friend class Waiter;
  friend class Scheduler;
  void End() noexcept;  // the body has ended: frees the frame, then tells those who wait
  void DropFrame() noexcept;

 protected:
  std::coroutine_handle<> _handle;

 private:
  Ptr<TaskState> _state;
  Ptr<const Shared> _self;
  std::exception_ptr _error;
  Ptr<RoutineHost> _host;
  bool _waiting = false, _stopped = false;
  PromiseBase* _previous = nullptr;  // all live coroutines of the application
  PromiseBase* _next = nullptr;
};

// `Closure` is the type of the lambda that the coroutine is, or void.
template <class T, class Closure>
class TaskPromise;

template <class T, class Closure>
class TaskPromiseBase : public PromiseBase {
 public:
  TaskPromiseBase() : TaskPromiseBase(Made{}, nullptr) {}
  template <class First, class... Rest>
  explicit TaskPromiseBase(First& first, Rest&...) : TaskPromiseBase(Made{}, SelfOf(first)) {}

  Task<T> get_return_object() { return Task<T>(_result); }

 private:
  struct Made {
    Ptr<TaskResult<T>> result = New<TaskResult<T>>();
  };
  TaskPromiseBase(Made made, const Shared* self) : PromiseBase(made.result, self), _result(made.result.Get()) {
    static_assert(std::is_void_v<Closure> || std::is_empty_v<Closure>, "A lambda with captures can't be a coroutine.");
    using Promise = TaskPromise<T, Closure>;
    _handle = std::coroutine_handle<Promise>::from_promise(static_cast<Promise&>(*this));
  }
  template <class First>
  static const Shared* SelfOf(First& first) {
    if constexpr (std::is_base_of_v<Shared, std::remove_cv_t<First>>) {
      return &first;
    } else {
      return nullptr;
    }
  }

 protected:
  TaskResult<T>* _result;  // kept by the base
};

template <class T, class Closure>
class TaskPromise : public TaskPromiseBase<T, Closure> {
 public:
  using TaskPromiseBase<T, Closure>::TaskPromiseBase;
  template <class U = T>
  void return_value(U&& value) {
    this->_result->value.emplace(std::forward<U>(value));
  }
};

template <class Closure>
class TaskPromise<void, Closure> : public TaskPromiseBase<void, Closure> {
 public:
  using TaskPromiseBase<void, Closure>::TaskPromiseBase;
  void return_void() { this->_result->value.emplace(); }
};

template <class T>
class TaskAwaiter : public Waiter {
 public:
  TaskAwaiter(Task<T> task, bool mayMove) : _task(std::move(task)), _mayMove(mayMove) {
    if (!_task) ThrowNullReference("Task");
  }
  bool await_ready() const noexcept { return _task.IsCompleted(); }
  template <class P>
  void await_suspend(std::coroutine_handle<P> handle) {
    _task.State()->Observe();
    Suspend(handle.promise(), _task.State()->Waiters());
  }
  T await_resume() {
    auto& value = _task.Result();
    if constexpr (std::is_void_v<T>) {
      return;
    } else if constexpr (std::copy_constructible<T>) {
      if (!_mayMove || !_task.State()->IsLastOwner()) return value;
      return std::move(value);
    } else {
      return std::move(value);
    }
  }

 private:
  Task<T> _task;
  bool _mayMove;  // the handle was a temporary: when nobody else has one, the result is moved out
};

template <class T>
auto operator co_await(const Task<T>& task) {
  return TaskAwaiter<T>(task, false);
}
template <class T>
auto operator co_await(Task<T>&& task) {
  return TaskAwaiter<T>(std::move(task), true);
}

// Waits for the end of a task, however it ends.
class SettledAwaiter : public Waiter {
 public:
  explicit SettledAwaiter(TaskBase task) : _task(std::move(task)) {}
  bool await_ready() const { return _task.IsCompleted(); }
  template <class P>
  void await_suspend(std::coroutine_handle<P> handle) {
    Suspend(handle.promise(), _task.State()->Waiters());
  }
  void await_resume() const noexcept { _task.State()->Observe(); }

 private:
  TaskBase _task;
};
inline SettledAwaiter Settled(TaskBase task) { return SettledAwaiter(std::move(task)); }

// Known before the lambda's type is complete, unlike its size.
template <class X>
constexpr bool IsLambda() {
  return std::string_view(__PRETTY_FUNCTION__).find("[X = (lambda") != std::string_view::npos;
}

template <class Arg>
constexpr bool kOutlivesCall = !std::is_reference_v<Arg> && !std::is_same_v<std::remove_cv_t<Arg>, std::string_view>;

template <class First, class Object = std::remove_cvref_t<First>>
constexpr auto ClosureOf() {
  if constexpr (!std::is_reference_v<First>) {
    static_assert(kOutlivesCall<First>, "A coroutine takes its arguments by value.");
    return std::type_identity<void>();
  } else if constexpr (IsLambda<Object>()) {
    return std::type_identity<Object>();
  } else {
    static_assert(std::is_base_of_v<Shared, Object> || std::is_empty_v<Object>,
                  "A coroutine belongs to a class that derives from Shared, or takes its arguments by value.");
    return std::type_identity<void>();
  }
}

template <class... Args>
struct CoroutineArguments {
  using Closure = void;
};
template <class First, class... Rest>
struct CoroutineArguments<First, Rest...> {
  static_assert((kOutlivesCall<Rest> && ...), "A coroutine takes its arguments by value.");
  using Closure = typename decltype(ClosureOf<First>())::type;
};

}  // namespace engine

template <class T, class... Args>
struct std::coroutine_traits<engine::Task<T>, Args...> {
  using promise_type = engine::TaskPromise<T, typename engine::CoroutineArguments<Args...>::Closure>;
};
