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
#include "engine/base/Subscription.h"

// Callback lists. A listener is an object and one of its methods, and is removed by naming the same pair again; a
// function object is removed by the Subscription that adding it returned, or by the Delegate that it was added as.
namespace engine {

// Something to call that can be compared, whatever it is called with. It doesn't keep its object alive.
class AnyDelegate {
 public:
  explicit operator bool() const noexcept { return _call != nullptr; }
  // Its object was destroyed, or its Subscription has ended.
  bool IsExpired() const noexcept {
    return (_bound && !_target) || (_ended && _ended->load(std::memory_order_acquire));
  }
  Ptr<const Shared> Pin() const { return _target.Lock(); }

  friend bool operator==(const AnyDelegate& a, const AnyDelegate& b) noexcept {
    return a._receiver == b._receiver && a._call == b._call && a._method == b._method;
  }

 private:
  template <class Signature>
  friend class Delegate;
  friend class AnyEvent;

  Ref<const Shared> _target;
  bool _bound = false;              // to the life of the target
  void (*_call)() = nullptr;        // the Delegate that made it knows its type
  std::shared_ptr<void> _receiver;  // a function object, or the object of the method, which it doesn't own
  std::array<std::byte, 2 * sizeof(void*)> _method{};
  std::shared_ptr<const std::atomic<bool>> _ended;  // with a Subscription
};

template <class Signature>
class Delegate;

// A call after its object's end does nothing.
template <class... Args>
class Delegate<void(Args...)> : public AnyDelegate {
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
  Delegate(F&& function) {
    using Function = std::remove_cvref_t<F>;
    _receiver = std::make_shared<Function>(std::forward<F>(function));
    SetCall([](const AnyDelegate& self, Args... args) { (*static_cast<Function*>(self._receiver.get()))(args...); });
  }

  // A function object that counts as listener of `owner`: it is skipped once the owner is gone.
  template <class F>
    requires std::invocable<F&, Args...>
  Delegate(const Shared* owner, F&& function) : Delegate(std::forward<F>(function)) {
    _target = Ref<const Shared>(owner);
    _bound = true;
  }

  void operator()(Args... args) const {
    if (IsExpired()) return;
    const Ptr<const Shared> pin = Pin();
    Call(*this, args...);
  }
  // Calls what was a Delegate of this kind, without a look at its object's life; the caller has pinned it.
  static void Call(const AnyDelegate& delegate, Args... args) {
    if (delegate._call != nullptr) reinterpret_cast<Caller>(delegate._call)(delegate, args...);
  }

 private:
  using Caller = void (*)(const AnyDelegate&, Args...);
  void SetCall(Caller call) noexcept { _call = reinterpret_cast<void (*)()>(call); }

  template <class T, class M>
  Delegate(T* object, M method, int) {
    _target = Ref<const Shared>(SharedOf(object));
    _bound = true;
    _receiver = std::shared_ptr<void>(std::shared_ptr<void>(), object);
    static_assert(sizeof(M) <= sizeof(_method));
    std::memcpy(_method.data(), &method, sizeof(M));
    SetCall([](const AnyDelegate& self, Args... args) {
      M its;
      std::memcpy(&its, self._method.data(), sizeof(M));
      (static_cast<T*>(self._receiver.get())->*its)(args...);
    });
  }
};

void LogCallbackError() noexcept;  // the error being handled, to the log console

// What all events are: a list of listeners that any thread may change.
class AnyEvent {
 public:
  AnyEvent(const AnyEvent&) = delete;
  AnyEvent& operator=(const AnyEvent&) = delete;

  void Clear();
  size_t Count() const;
  bool IsEmpty() const { return Count() == 0; }

 protected:
  using List = std::vector<AnyDelegate>;

  AnyEvent() = default;
  AnyEvent(AnyEvent&& other) noexcept;
  ~AnyEvent();
  void AddListener(AnyDelegate listener);
  void RemoveListener(const AnyDelegate& listener);
  Subscription SubscribeListener(AnyDelegate listener);

  // The listeners that are there when a raise begins. Their objects are kept until it ends.
  class Round {
   public:
    explicit Round(const AnyEvent& event);
    ~Round();
    const AnyDelegate* begin() const noexcept { return _list ? _list->data() : nullptr; }
    const AnyDelegate* end() const noexcept { return _list ? _list->data() + _list->size() : nullptr; }

   private:
    std::shared_ptr<const List> _list;
    std::array<Ptr<const Shared>, 16> _few;
    std::vector<Ptr<const Shared>> _many;
  };

 private:
  struct Core;
  Core& Made();

  std::atomic<Core*> _core{nullptr};
};

template <class Signature>
class Event;

// Listeners are called in the order in which they were added. A raise calls those that were there when it began, and
// keeps their objects until it ends; an object that was destroyed, and a listener whose Subscription has ended, is
// skipped. A listener that throws is logged and the others run. Adding and removing work from any thread. Where other
// threads raise it, listeners are functions that own what they use: the object of a method could end meanwhile.
template <class... Args>
class Event<void(Args...)> : public AnyEvent {
 public:
  using Listener = Delegate<void(Args...)>;

  Event() = default;

  void Add(Listener listener) { AddListener(std::move(listener)); }
  template <class U, class M>
  void Add(U* object, M method) {
    Add(Listener(object, method));
  }

  // Removes the last one that is equal; without one it does nothing.
  void Remove(const Listener& listener) { RemoveListener(listener); }
  template <class U, class M>
  void Remove(U* object, M method) {
    Remove(Listener(object, method));
  }

  // Listens as long as the result is kept, and not a call longer: what is freed together with it is safe to use.
  template <class... Target>
  [[nodiscard]] Subscription Subscribe(Target&&... target) {
    return SubscribeListener(Listener(std::forward<Target>(target)...));
  }

  void Raise(Args... args) const {
    for (const AnyDelegate& listener : Round(*this)) {
      if (listener.IsExpired()) continue;
      try {
        Listener::Call(listener, args...);
      } catch (...) {
        LogCallbackError();
      }
    }
  }

 protected:
  // For events that are part of a movable record. The listeners go along.
  Event(Event&& other) noexcept = default;
};

}  // namespace engine
