/*
 * Forwards callbacks of the engine to the event bus as small structs; when no bus can be had, the
 * event is dropped.
 */
#include "framework/events/ApplicationEvents.h"

#include "engine/types/Describe.h"

namespace vantor {

void ApplicationEventsController::Describe(engine::TypeBuilder& type) {
  type.Class<ApplicationEventsController>("Game.Core.ApplicationEvents.ApplicationEventsController")
      .Base<engine::Component>();
}

void ApplicationEventsController::OnWake() {
  // Scene changes reach this class through the world and not through an override, so they need
  // this subscription.
  engine::SceneWorld::Current().ActiveChanged.Add(this, &ApplicationEventsController::ActiveSceneChanged);
}

void ApplicationEventsController::OnQuit() { Raise(OnApplicationQuitEvent()); }
void ApplicationEventsController::OnPause(bool paused) { Raise(OnApplicationPauseEvent{paused}); }
void ApplicationEventsController::ActiveSceneChanged(const engine::Ptr<engine::Scene>&,
                                                     const engine::Ptr<engine::Scene>& to) {
  Raise(OnApplicationActiveSceneChangedEvent{to->Name()});
}

}  // namespace vantor
