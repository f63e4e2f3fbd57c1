#pragma once

#include "engine/base/Event.h"

namespace vantor {

// A notification of the start-up. Who listens late to something that is so already is called at once, and not kept. The
// same listener is held once.
class StartupEvent {
 public:
  using Listener = engine::Delegate<void()>;
  explicit StartupEvent(bool (*isSo)() = nullptr) : _isSo(isSo) {}

  void Add(const Listener& listener);
  template <class U, class M>
  void Add(U* object, M method) {
    Add(Listener(object, method));
  }
  void Remove(const Listener& listener) { _listeners.Remove(listener); }
  template <class U, class M>
  void Remove(U* object, M method) {
    Remove(Listener(object, method));
  }

 private:
  friend class ServicesManagerEvents;
  bool (*_isSo)();
  engine::Event<void()> _listeners;
};

class ServicesManagerEvents {
 public:
  static StartupEvent& OnServicesInstantiated();
  static StartupEvent& OnServicesInitialized();
  static StartupEvent& OnServicesInitializationFailed();
  static StartupEvent& OnServicesInitProgress();
  static StartupEvent& OnServicesReset();
  static StartupEvent& OnForceNewSession();

  // --- for the start-up ---
  static void InvokeOnServicesInstantiated() { Raise(OnServicesInstantiated()); }
  static void InvokeOnServicesInitialized() { Raise(OnServicesInitialized()); }
  static void InvokeOnServicesInitializationFailed() { Raise(OnServicesInitializationFailed()); }
  static void InvokeOnServicesInitProgress() { Raise(OnServicesInitProgress()); }
  static void InvokeOnServicesReset(bool forceNewSession = true);

 private:
  struct Events;
  static Events& All();
  static void Raise(const StartupEvent& event) { event._listeners.Raise(); }
};

}  // namespace vantor
