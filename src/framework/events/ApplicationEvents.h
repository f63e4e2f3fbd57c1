#pragma once

#include "engine/scene/Scene.h"
#include "framework/events/EventDispatcherService.h"

namespace vantor {

struct OnApplicationQuitEvent {};
struct OnApplicationPauseEvent {
  bool isPaused = false;  // true when the application goes to the background
};
struct OnApplicationActiveSceneChangedEvent {
  std::string sceneName;  // of the scene that is active now
};

// Tells the event bus of quit, pause and changes of the active scene.
class ApplicationEventsController : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder& type);
  void OnWake() override;
  void OnQuit() override;
  void OnPause(bool paused) override;

 private:
  void ActiveSceneChanged(const engine::Ptr<engine::Scene>& from, const engine::Ptr<engine::Scene>& to);
  template <class T>
  void Raise(const T& event) {
    if (const auto& bus = _eventDispatcher.TryCache()) bus->Raise(event);
  }
  CachedService<EventDispatcherService> _eventDispatcher;
};

}  // namespace vantor
