#pragma once

#include <array>
#include <atomic>
#include <cstring>
#include <functional>
#include <memory>
#include <type_traits>
#include <utility>
#include <vector>

#include "engine/base/Shared.h"

// Callback lists. A listener is an object and one of its methods, and is removed by naming the same pair again; a
// function object is removed by the Subscription that adding it returned, or by the Delegate that it was added as.
namespace engine {

template <class Signature>
class Delegate;

// Something to call that can be compared. It keeps its target object not alive; a call after the object's end does
// nothing.
template <class... Args>
class Delegate<void(Args...)> {
 public:
  Delegate() = default;

  template <class T, class U>
    requires std::is_base_of_v<T, U>
  Delegate(U* object, void (T::*method)(Args...)) : Delegate(object, method, 0) {}
  template <class T, class U>
    requires std::is_base_of_v<T, U>
  Delegate(const U* object, void (T::*method)(Args...) const) : Delegate(const_cast<U*>(object), method, 0) {}

  template <class F>
    requires(std::invocable<F&, Args...> && !std::is_same_v<std::remove_cvref_t<F>, Delegate>)
  Delegate(F&& function) : _function(std::make_shared<std::function<void(Args...)>>(std::forward<F>(function))) {}

  // A function object that counts as listener of `owner`: it is skipped once the owner is gone.
  template <class F>
    requires std::invocable<F&, Args...>
  Delegate(const Shared* owner, F&& function) : Delegate(std::forward<F>(function)) {
    _target = Ref<const Shared>(owner);
    _bound = true;
  }

  explicit operator bool() const noexcept { return _invoke != nullptr || _function != nullptr; }
  bool IsExpired() const noexcept { return _bound && !_target; }
  Ptr<const Shared> Pin() const { return _target.Lock(); }

  // Calls without a look at the target's life; the caller has pinned it.
  void CallPinned(Args... args) const {
    if (_invoke != nullptr) {
      _invoke(*this, args...);
    } else if (_function != nullptr) {
      (*_function)(args...);
    }
  }
  void operator()(Args... args) const {
    if (IsExpired()) return;
    Ptr<const Shared> pin = Pin();
    CallPinned(args...);
  }

  friend bool operator==(const Delegate& a, const Delegate& b) noexcept {
    return a._object == b._object && a._invoke == b._invoke && a._function == b._function && a._method == b._method;
  }

 private:
  using Method = std::array<std::byte, 2 * sizeof(void*)>;

  template <class T, class M>
  Delegate(T* object, M method, int)
      : _target(SharedOf(object)), _bound(true), _object(object), _invoke(&Invoke<T, M>) {
    static_assert(sizeof(M) <= sizeof(Method));
    std::memcpy(_method.data(), &method, sizeof(M));
  }

  template <class T, class M>
  static void Invoke(const Delegate& self, Args... args) {
    M method;
    std::memcpy(&method, self._method.data(), sizeof(M));
    (static_cast<T*>(self._object)->*method)(args...);
  }

  Ref<const Shared> _target;
  bool _bound = false;
  void* _object = nullptr;
  void (*_invoke)(const Delegate&, Args...) = nullptr;
  Method _method{};
  std::shared_ptr<std::function<void(Args...)>> _function;
};

// Ends something when it goes out of scope, or earlier on request. Not copyable.
class Subscription {
 public:
  Subscription() = default;
  explicit Subscription(std::function<void()> end) : _end(std::move(end)) {}
  Subscription(Subscription&& other) noexcept : _end(std::exchange(other._end, nullptr)) {}
  Subscription& operator=(Subscription&& other) noexcept {
    if (this != &other) {
      Dispose();
      _end = std::exchange(other._end, nullptr);
    }
    return *this;
  }
  ~Subscription() { Dispose(); }
  void Dispose() {
    if (auto end = std::exchange(_end, nullptr)) end();
  }
  explicit operator bool() const noexcept { return _end != nullptr; }

 private:
  std::function<void()> _end;
};

void LogCallbackError() noexcept;  // the error being handled, to the log console

template <class Signature>
class Event;

// Listeners are called in the order in which they were added. A raise calls those that were there when it began, and
// keeps their objects until it ends; an object that was destroyed is skipped. A listener that throws is logged and the
// others run. Adding and removing work from any thread.
template <class... Args>
class Event<void(Args...)> {
 public:
  using Listener = Delegate<void(Args...)>;

  Event() = default;
  ~Event() {
    if (Core* core = _core.load(std::memory_order_acquire)) Drop(core);
  }
  Event(const Event&) = delete;
  Event& operator=(const Event&) = delete;

  void Add(Listener listener) {
    Made().Change([&](List& list) { list.push_back(std::move(listener)); });
  }
  template <class U, class M>
  void Add(U* object, M method) {
    Add(Listener(object, method));
  }

  // Removes the last one that is equal; without one it does nothing.
  void Remove(const Listener& listener) {
    Made().Change([&](List& list) {
      for (size_t i = list.size(); i-- > 0;) {
        if (list[i] == listener) {
          list.erase(list.begin() + static_cast<std::ptrdiff_t>(i));
          return;
        }
      }
    });
  }
  template <class U, class M>
  void Remove(U* object, M method) {
    Remove(Listener(object, method));
  }

  // Listens as long as the result is kept.
  template <class... Target>
  [[nodiscard]] Subscription Subscribe(Target&&... target) {
    Listener listener(std::forward<Target>(target)...);
    Add(listener);
    return Subscription([core = Held(), listener] { core->Change([&](List& list) { std::erase(list, listener); }); });
  }

  void Clear() {
    Made().Change([](List& list) { list.clear(); });
  }
  size_t Count() const {
    auto list = Snapshot();
    return list ? list->size() : 0;
  }
  bool IsEmpty() const { return Count() == 0; }

  void Raise(Args... args) const {
    const std::shared_ptr<const List> list = Snapshot();
    if (!list || list->empty()) return;
    constexpr size_t kInline = 16;
    std::array<Ptr<const Shared>, kInline> few;
    std::vector<Ptr<const Shared>> many;
    Ptr<const Shared>* pins = few.data();
    if (list->size() > kInline) {
      many.resize(list->size());
      pins = many.data();
    }
    for (size_t i = 0; i < list->size(); ++i) pins[i] = (*list)[i].Pin();
    for (size_t i = 0; i < list->size(); ++i) {
      if ((*list)[i].IsExpired()) continue;
      try {
        (*list)[i].CallPinned(args...);
      } catch (...) {
        LogCallbackError();
      }
    }
  }

 protected:
  // For events that are part of a movable record. The listeners go along.
  Event(Event&& other) noexcept : _core(other._core.exchange(nullptr, std::memory_order_acq_rel)) {}

 private:
  using List = std::vector<Listener>;

  // Holds the listeners. Made when the first one comes, and outlives the event while a Subscription refers to it.
  struct Core {
    std::atomic<int> owners{1};
    std::atomic_flag busy = ATOMIC_FLAG_INIT;
    std::shared_ptr<const List> list;

    void Lock() {
      while (busy.test_and_set(std::memory_order_acquire)) busy.wait(true, std::memory_order_relaxed);
    }
    void Unlock() {
      busy.clear(std::memory_order_release);
      busy.notify_one();
    }
    template <class F>
    void Change(F&& change) {
      std::shared_ptr<const List> old;  // freed after the lock: a listener's destructor may come back here
      Lock();
      auto changed = list ? std::make_shared<List>(*list) : std::make_shared<List>();
      std::erase_if(*changed, [](const Listener& listener) { return listener.IsExpired(); });
      change(*changed);
      old = std::move(list);
      if (!changed->empty()) list = std::move(changed);
      Unlock();
    }
  };
  static void Drop(Core* core) {
    if (core->owners.fetch_sub(1, std::memory_order_acq_rel) == 1) delete core;
  }
  std::shared_ptr<Core> Held() {
    Core& core = Made();
    core.owners.fetch_add(1, std::memory_order_relaxed);
    return std::shared_ptr<Core>(&core, &Drop);
  }
  Core& Made() {
    Core* core = _core.load(std::memory_order_acquire);
    if (core != nullptr) return *core;
    auto* created = new Core;
    if (_core.compare_exchange_strong(core, created, std::memory_order_acq_rel)) return *created;
    delete created;  // another thread was first
    return *core;
  }
  std::shared_ptr<const List> Snapshot() const {
    Core* core = _core.load(std::memory_order_acquire);
    if (core == nullptr) return nullptr;
    core->Lock();
    auto list = core->list;
    core->Unlock();
    return list;
  }

  std::atomic<Core*> _core{nullptr};
};

}  // namespace engine
