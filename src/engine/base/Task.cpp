/*
 * Suspends, resumes and stops coroutines and settles their tasks. A coroutine that waits has a
 * Waiter, often linked into a WaitList, and waking it resumes the frame through its PromiseBase.
 * One that ends or is stopped loses its frame first; then its TaskState is settled and wakes its
 * own waiters. _waiting says that the frame is suspended and may be destroyed, _stopped that it
 * has to go at its next wait.
 */
#include "engine/base/Task.h"

#include "engine/base/App.h"
#include "engine/base/FreeList.h"
#include "engine/base/Waits.h"

namespace engine {

// A waiter that is destroyed while linked unlinks itself, so its list can't wake it afterwards.
Waiter::~Waiter() { Leave(); }

void Waiter::Leave() noexcept {
  if (_list != nullptr) _list->Remove(*this);
}

void Waiter::Wake() { _promise->Resume(); }

void Waiter::Suspend(PromiseBase& promise) {
  _promise = &promise;
  promise._waiting = true;
  // A stop that came while the coroutine ran takes effect here. It destroys the frame, so a waiter
  // inside that frame is gone afterwards.
  if (promise._stopped) promise.Stop();
}

// Runs the function while the coroutine stays suspended. False means that it was stopped meanwhile
// and its frame is destroyed.
bool Waiter::CallHeld(const std::function<void()>& function) {
  PromiseBase& promise = *_promise;
  promise._waiting = false;  // so that it isn't freed meanwhile
  function();
  // Set before Stop is called, which frees only a waiting frame.
  promise._waiting = true;
  if (!promise._stopped) return true;
  promise.Stop();
  return false;
}

void Waiter::Suspend(PromiseBase& promise, WaitList& list) {
  list.Add(*this);
  Suspend(promise);
}

WaitList::~WaitList() {
  while (Waiter* waiter = TakeFirst()) waiter->Abandon();
}

// The waiter must not be in a list already, as its links are overwritten.
void WaitList::Add(Waiter& waiter) noexcept {
  waiter._list = this;
  waiter._previous = _last;
  waiter._next = nullptr;
  (_last != nullptr ? _last->_next : _first) = &waiter;
  _last = &waiter;
}

void WaitList::Remove(Waiter& waiter) noexcept {
  (waiter._previous != nullptr ? waiter._previous->_next : _first) = waiter._next;
  (waiter._next != nullptr ? waiter._next->_previous : _last) = waiter._previous;
  waiter._list = nullptr;
  waiter._previous = waiter._next = nullptr;
}

Waiter* WaitList::TakeFirst() noexcept {
  Waiter* waiter = _first;
  if (waiter != nullptr) Remove(*waiter);
  return waiter;
}

void WaitList::MoveTo(WaitList& other) noexcept {
  while (Waiter* waiter = TakeFirst()) other.Add(*waiter);
}

void WaitList::WakeAll() {
  if (IsEmpty()) return;
  // Waking from a separate list leaves those who wait again meanwhile for the next call, and the
  // loop no longer touches this list.
  WaitList now;
  MoveTo(now);
  while (Waiter* waiter = now.TakeFirst()) waiter->Wake();
}

void* TaskState::operator new(size_t size) { return FreeList::Take(size); }
void TaskState::operator delete(void* memory, size_t size) noexcept { FreeList::Return(memory, size); }

TaskState::~TaskState() {
  // A failure that nobody asked about is logged when the last owner lets go.
  if (_status == TaskStatus::Faulted && !_observed) {
    try {
      LogException(_error, 0, _failedIn ? *_failedIn : std::string());
    } catch (...) {  // a log that can't be written must not end the program
    }
  }
}

const std::exception_ptr& TaskState::Error() {
  if (!_error && _status == TaskStatus::Cancelled) _error = std::make_exception_ptr(CancelledError());
  return _error;
}

void TaskState::ThrowIfFailed() {
  _observed = true;
  if (Error()) std::rethrow_exception(_error);
}

void TaskState::Finish(Ptr<TaskState> state, std::exception_ptr error) noexcept {
  state->_error = std::move(error);
  End(std::move(state));
}

void TaskState::Cancel(Ptr<TaskState> state) noexcept {
  state->_cancelled = true;
  End(std::move(state));
}

// From another thread the completion is posted, so the status may still be unchanged when this
// returns. The state is owned here or by the posted work while its waiters run.
void TaskState::End(Ptr<TaskState> state) noexcept {
  App* app = App::Active();
  if (app == nullptr || app->IsMainThread()) {
    state->Complete();
  } else {
    app->Post([state = std::move(state)] { state->Complete(); });
  }
}

void TaskState::Complete() noexcept {
  // Cancellation wins over an error that is also there.
  _status = _cancelled || IsCancellation(_error) ? TaskStatus::Cancelled
            : _error                             ? TaskStatus::Faulted
                                                 : TaskStatus::Succeeded;
  if (_waiters.IsEmpty()) return;
  const App* app = App::Active();
  if (app != nullptr && app->IsEnding()) return;  // nobody may begin anything any more
  // Unlike WakeAll, this loop takes from the live list, so waiters added during it are woken too.
  _completing = true;
  while (Waiter* waiter = _waiters.TakeFirst()) waiter->Wake();
  _completing = false;
}

std::exception_ptr TaskBase::Error() const {
  _state->Observe();
  return _state->Error();
}

void TaskBase::OnDone(std::function<void()> function) const {
  _state->Observe();
  if (_state->IsDone()) {
    function();
  } else {
    _state->Waiters().Add(*new CallbackWaiter(std::move(function)));
  }
}

void TaskBase::Forget(std::function<void(const std::exception_ptr&)> onError) const {
  OnDone([state = _state, onError = std::move(onError)] {
    // Success and cancellation pass without a call.
    if (state->Status() == TaskStatus::Faulted) onError(state->Error());
  });
}

PromiseBase::PromiseBase(Ptr<TaskState> state, const Shared* self) : _state(std::move(state)), _self(self) {
  Scheduler& scheduler = App::Current().Scheduler();
  scheduler.AddCoroutine(*this);
  if (RoutineHost* host = scheduler.SetPendingHost(nullptr)) SetHost(host);
}

PromiseBase::~PromiseBase() {
  App::Current().Scheduler().RemoveCoroutine(*this);
  if (_host != nullptr) _host->RoutineEnded(*this);
}

void PromiseBase::SetHost(Ptr<RoutineHost> host) {
  // The old host is told while _host still keeps it.
  if (_host) _host->RoutineEnded(*this);
  _host = std::move(host);
  if (_host) _host->RoutineBegan(*this);
}

void* PromiseBase::operator new(size_t size) { return FreeList::Take(size); }
void PromiseBase::operator delete(void* memory, size_t size) noexcept { FreeList::Return(memory, size); }

void PromiseBase::Resume() {
  // Cleared first, so that a Stop during the run only sets its flag. The frame may be gone once
  // resume returns.
  _waiting = false;
  _handle.resume();
}

void PromiseBase::DropFrame() noexcept {
  _waiting = false;  // what the frame holds may ask to stop it once more
  _handle.destroy();
}

void PromiseBase::End() noexcept {
  // The promise lies in the frame that DropFrame destroys, so whatever is needed later moves into
  // locals, and no member may be used after it.
  Ptr<TaskState> state = _state;
  std::exception_ptr error = std::move(_error);
  if (error && _self) state->_failedIn = std::make_unique<const std::string>(_self->LogName());
  // The coroutine's locals are destroyed before the task is settled, so those it wakes find them
  // released.
  DropFrame();
  if (state->Claim()) TaskState::Finish(std::move(state), std::move(error));
}

void PromiseBase::Stop() noexcept {
  _stopped = true;
  // A running frame can't be destroyed; its next Suspend calls Stop again.
  if (!_waiting) return;
  Ptr<TaskState> state = _state;
  DropFrame();
  if (state->Claim()) TaskState::Cancel(std::move(state));
}

}  // namespace engine
