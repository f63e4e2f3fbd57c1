/*
 * Ties listener registrations to the life of the set that holds them. Subscribe makes an object
 * that registers its listener at once and keeps both dispatcher and listener for the removal,
 * which comes with Clear or the set's destructor. The two derived sets only choose the dispatcher,
 * at the moment of the call; without one the subscription is dropped, not kept for later.
 */
#pragma once

#include "framework/events/EventDispatcherService.h"

namespace vantor {

// Hides the event class, so that one set can hold registrations for different events.
class IEventSubscription : public engine::Shared {
 public:
  virtual void Dispose() = 0;
};

// One registration on one dispatcher.
template <class T>
class EventSubscription : public IEventSubscription {
 public:
  using Listener = EventDispatcher::Listener<T>;
  EventSubscription(engine::Ptr<EventDispatcher> dispatcher, Listener action)
      : _dispatcher(std::move(dispatcher)), _action(std::move(action)) {
    // Registers a copy, because Dispose needs an equal listener for the removal. The dispatcher
    // must not be null here, which Subscribe checks.
    _dispatcher->template AddListener<T>(_action);
  }
  void Dispose() override {
    // Emptying _action first makes a second Dispose do nothing. The removal goes to the dispatcher
    // that took the registration, even if the service has a new one by now.
    if (const Listener action = std::exchange(_action, {})) _dispatcher->template RemoveListener<T>(action);
  }

 private:
  engine::Ptr<EventDispatcher> _dispatcher;
  Listener _action;
};

// Registrations that end together: by Clear, or with the set.
class EventSubscriptions {
 public:
  EventSubscriptions() = default;
  // A copy would share the registrations, and the first set destroyed would end them for both.
  EventSubscriptions(const EventSubscriptions&) = delete;
  EventSubscriptions& operator=(const EventSubscriptions&) = delete;
  ~EventSubscriptions() { Clear(); }

  template <class T>
  void Subscribe(engine::Ptr<EventDispatcher> dispatcher, typename EventSubscription<T>::Listener action) {
    if (!dispatcher) return;  // without a bus there is nothing to hear
    _subscriptions.push_back(engine::New<EventSubscription<T>>(std::move(dispatcher), std::move(action)));
  }
  bool IsEmpty() const noexcept { return _subscriptions.empty(); }
  void Clear() {
    // The set is emptied before the first Dispose, so a call back into it can't disturb this loop.
    for (const auto& subscription : std::exchange(_subscriptions, {})) subscription->Dispose();
  }
  void Dispose() { Clear(); }

 private:
  std::vector<engine::Ptr<IEventSubscription>> _subscriptions;
};

// Subscriptions to the global event bus: Subscribe(this, &Shop::OnCurrencyChanged).
class DefaultEventSubscriptions : public EventSubscriptions {
 public:
  template <class T>
  void Subscribe(typename EventSubscription<T>::Listener action) {
    if (const auto& bus = _dispatcherService.TryCache()) {
      EventSubscriptions::Subscribe<T>(bus->EventDispatcher(), std::move(action));
    }
  }
  template <class U, class C, class T>
  void Subscribe(U* object, void (C::*method)(const T&)) {
    Subscribe<T>(typename EventSubscription<T>::Listener(object, method));
  }

 private:
  CachedService<EventDispatcherService> _dispatcherService;
};

// Subscriptions to a given bus.
class ServiceEventSubscriptions : public EventSubscriptions {
 public:
  explicit ServiceEventSubscriptions(engine::Ref<EventDispatcherService> service)
      : _dispatcherService(std::move(service)) {}
  template <class T>
  void Subscribe(typename EventSubscription<T>::Listener action) {
    if (_dispatcherService) {
      EventSubscriptions::Subscribe<T>(_dispatcherService->EventDispatcher(), std::move(action));
    }
  }
  template <class U, class C, class T>
  void Subscribe(U* object, void (C::*method)(const T&)) {
    Subscribe<T>(typename EventSubscription<T>::Listener(object, method));
  }

 private:
  engine::Ref<EventDispatcherService> _dispatcherService;
};

}  // namespace vantor
