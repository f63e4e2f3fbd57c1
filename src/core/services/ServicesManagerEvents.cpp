/*
 * Delivers the notifications of the start-up, including to listeners that arrive after the fact.
 * Add asks the event's condition, which reads the status of ServicesManager, and either calls the
 * listener at once or keeps it for the next Raise. The status therefore has to be set before the
 * event is raised, or a listener added in between would be kept and miss it.
 */
#include "core/services/ServicesManagerEvents.h"

#include "core/services/ServicesManager.h"
#include "engine/base/App.h"

namespace vantor {

void StartupEvent::Add(const Listener& listener) {
  if (_isSo != nullptr && _isSo()) {
    engine::Event<void()> once;
    once.Add(listener);
    once.Raise();
    return;
  }
  // Removing first keeps a listener that is added twice from being called twice.
  _listeners.Remove(listener);
  _listeners.Add(listener);
}

struct ServicesManagerEvents::Events {
  static ServicesLocatorStatus Status() { return ServicesManager::Instance().Status(); }

  // Also true for FAILED, whose number 6 is above INSTANTIATING.
  StartupEvent instantiated{[] { return Status() > ServicesLocatorStatus::INSTANTIATING; }};
  StartupEvent initialized{[] { return Status() == ServicesLocatorStatus::INITIALIZED; }};
  StartupEvent initializationFailed{[] { return Status() == ServicesLocatorStatus::FAILED; }};
  // These have no condition, so their listeners are always kept and hear just of later raises.
  StartupEvent initProgress, reset, forceNewSession;
};

ServicesManagerEvents::Events& ServicesManagerEvents::All() { return engine::App::Current().Static<Events>(); }

StartupEvent& ServicesManagerEvents::OnServicesInstantiated() { return All().instantiated; }
StartupEvent& ServicesManagerEvents::OnServicesInitialized() { return All().initialized; }
StartupEvent& ServicesManagerEvents::OnServicesInitializationFailed() { return All().initializationFailed; }
StartupEvent& ServicesManagerEvents::OnServicesInitProgress() { return All().initProgress; }
StartupEvent& ServicesManagerEvents::OnServicesReset() { return All().reset; }
StartupEvent& ServicesManagerEvents::OnForceNewSession() { return All().forceNewSession; }

void ServicesManagerEvents::InvokeOnServicesReset(bool forceNewSession) {
  Raise(OnServicesReset());
  if (forceNewSession) Raise(OnForceNewSession());
}

}  // namespace vantor
