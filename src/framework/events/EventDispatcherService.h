#pragma once

#include "core/services/ServicesManager.h"
#include "framework/events/EventDispatcher.h"

namespace vantor {

// The global event bus, through which features talk that don't know each other. Before its initialisation and after its
// reset there is no bus: nothing is registered, and raised events reach nobody.
class EventDispatcherService : public engine::Shared, public IService {
 public:
  using Dispatcher = vantor::EventDispatcher;
  static void Describe(engine::TypeBuilder& type);

  engine::Task<ServiceInitializationResponse> AsyncInit() override;
  void ResetService() override;

  const engine::Ptr<Dispatcher>& EventDispatcher() const noexcept { return _dispatcher; }
  void SetEventDispatcher(engine::Ptr<Dispatcher> dispatcher) { _dispatcher = std::move(dispatcher); }

  template <class T>
  void AddListener(Dispatcher::Listener<T> listener) {
    if (_dispatcher) _dispatcher->AddListener<T>(std::move(listener));
  }
  template <class U, class C, class T>
  void AddListener(U* object, void (C::*method)(const T&)) {
    AddListener<T>(Dispatcher::Listener<T>(object, method));
  }
  template <class T>
  void RemoveListener(Dispatcher::Listener<T> listener) {
    if (_dispatcher) _dispatcher->RemoveListener<T>(std::move(listener));
  }
  template <class U, class C, class T>
  void RemoveListener(U* object, void (C::*method)(const T&)) {
    RemoveListener<T>(Dispatcher::Listener<T>(object, method));
  }
  template <class T>
  void Raise(const T& event) {
    if (_dispatcher) _dispatcher->Raise(event);
  }
  template <class T>
  void Raise() {
    Raise(T());
  }

 private:
  engine::Ptr<Dispatcher> _dispatcher;
};

}  // namespace vantor
