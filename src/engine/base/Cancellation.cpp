/*
 * Holds the state that tokens and sources share. Callbacks wait in a map under rising numbers, and
 * Cancel takes them out from the highest down. They run with no lock held, so they may register,
 * unregister or cancel themselves. A linked source registers with the tokens of others and keeps
 * those subscriptions until it is disposed.
 */
#include "engine/base/Cancellation.h"

#include <atomic>
#include <map>
#include <mutex>

namespace engine {

class CancellationState : public std::enable_shared_from_this<CancellationState> {
 public:
  bool IsCancelled() const noexcept { return _cancelled.load(std::memory_order_acquire); }
  bool IsDisposed() const noexcept { return _disposed.load(std::memory_order_acquire); }

  Subscription Register(std::function<void()> callback) {
    std::unique_lock lock(_mutex);
    // Cancel sets the flag under the same lock. So a callback either gets into the map before that
    // and is found there, or sees the flag and runs here.
    if (IsCancelled()) {
      lock.unlock();
      callback();
      return {};
    }
    const uint64_t id = ++_lastId;
    _callbacks.emplace(id, std::move(callback));
    // The subscription doesn't keep the state alive; ending it later than the state does nothing.
    return Subscription([weak = weak_from_this(), id] {
      if (auto self = weak.lock()) self->Unregister(id);
    });
  }

  void Cancel() {
    {
      std::lock_guard lock(_mutex);
      if (IsDisposed()) throw DisposedError("The cancellation source was released.");
      // Only the first call runs the callbacks. Another returns at once, even while that pass is
      // under way.
      if (_cancelled.exchange(true)) return;
    }
    while (true) {
      Callbacks::node_type last;
      {
        std::lock_guard lock(_mutex);
        if (_callbacks.empty()) return;
        // One at a time, so that a callback may still end others: of 1, 2 and 3, the third runs
        // first, and if it ends 1, only 2 follows.
        last = _callbacks.extract(std::prev(_callbacks.end()));
      }
      last.mapped()();
    }
  }

  void Dispose() {
    // Both lists are declared before the lock and so freed after it, since what the callbacks hold
    // may call back into this state.
    Callbacks dropped;
    std::vector<Subscription> links;
    std::lock_guard lock(_mutex);
    _disposed = true;
    dropped.swap(_callbacks);
    links.swap(_links);
  }

  void LinkTo(const std::vector<CancellationToken>& tokens) {
    for (const CancellationToken& token : tokens) {
      // No lock is held here: a token already cancelled runs the callback at once, and Cancel
      // takes the lock itself.
      Subscription link = token.Register([weak = weak_from_this()] {
        auto self = weak.lock();
        // A disposed state would throw from Cancel, and the error would end the other source's
        // pass.
        if (self && !self->IsDisposed()) self->Cancel();
      });
      std::lock_guard lock(_mutex);
      _links.push_back(std::move(link));
    }
  }

 private:
  using Callbacks = std::map<uint64_t, std::function<void()>>;

  void Unregister(uint64_t id) {
    Callbacks::node_type dropped;  // freed after the lock
    std::lock_guard lock(_mutex);
    // Finds nothing when Cancel or Dispose has already taken the callback.
    dropped = _callbacks.extract(id);
  }

  std::mutex _mutex;
  std::atomic<bool> _cancelled{false}, _disposed{false};
  uint64_t _lastId = 0;
  Callbacks _callbacks;
  std::vector<Subscription> _links;
};

bool CancellationToken::IsCancellationRequested() const noexcept { return _state && _state->IsCancelled(); }

void CancellationToken::ThrowIfCancellationRequested() const {
  if (IsCancellationRequested()) throw CancelledError("The operation was canceled.");
}

Subscription CancellationToken::Register(std::function<void()> callback) const {
  return _state ? _state->Register(std::move(callback)) : Subscription();
}

CancellationTokenSource::CancellationTokenSource() : _state(std::make_shared<CancellationState>()) {}

CancellationTokenSource::CancellationTokenSource(const std::vector<CancellationToken>& linked)
    : CancellationTokenSource() {
  // Needs the delegated constructor to have finished: weak_from_this works only once a shared_ptr
  // owns the state.
  _state->LinkTo(linked);
}

CancellationToken CancellationTokenSource::Token() const {
  if (IsDisposed()) throw DisposedError("The cancellation source was released.");
  return CancellationToken(_state);
}

bool CancellationTokenSource::IsCancellationRequested() const noexcept { return _state->IsCancelled(); }
bool CancellationTokenSource::IsDisposed() const noexcept { return _state->IsDisposed(); }
void CancellationTokenSource::Cancel() const {
  const auto state = _state;  // a callback may free whoever has the source
  state->Cancel();
}
void CancellationTokenSource::Dispose() const { _state->Dispose(); }

}  // namespace engine
