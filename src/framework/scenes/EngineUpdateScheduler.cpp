/*
 * Passes the engine's frame callback on to objects that are not components. The first
 * ScheduleUpdate creates a scene object with an Updater, whose event calls Update with the frame's
 * delta. Dispose empties both lists and destroys that object, and the next ScheduleUpdate builds
 * it anew.
 */
#include "framework/scenes/EngineUpdateScheduler.h"

#include <algorithm>

#include "engine/base/App.h"
#include "engine/scene/Scene.h"
#include "engine/types/Describe.h"

namespace vantor {

class EngineUpdateScheduler::Updater : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder& type) {
    type.Class<Updater>("Zelkor.Utils.EngineUpdateScheduler.Updater").Base<engine::Component>();
  }
  void OnFrame() override { OnUpdate.Raise(engine::Time().delta); }
  engine::Event<void(float)> OnUpdate;
};

void EngineUpdateScheduler::ScheduleUpdate(IUpdatable& updatable) {
  if (!_updater) {
    const auto object = engine::SceneObject::Create("UpdateRunner");
    engine::SceneWorld::Current().KeepForever(*object);
    _updater = &object->Add<Updater>();
    _updater->OnUpdate.Add(this, &EngineUpdateScheduler::Update);
  }
  if (std::ranges::find(_registeredUpdatables, &updatable) != _registeredUpdatables.end()) return;
  _registeredUpdatables.emplace_back(&updatable);
}

void EngineUpdateScheduler::UnscheduleUpdate(IUpdatable& updatable) { std::erase(_registeredUpdatables, &updatable); }

void EngineUpdateScheduler::Update(float deltaTime) {
  std::erase(_registeredUpdatables, nullptr);  // those that are gone
  // Callbacks may schedule or unschedule, which changes the registered list, so the loop works on
  // a copy.
  _updating = _registeredUpdatables;
  // The size is read anew each time, so a Dispose from within a callback ends the loop.
  for (size_t i = 0; i < _updating.size(); ++i) {
    const auto updatable = _updating[i].Lock();
    if (!updatable) continue;
    try {
      updatable->UpdateDelta(deltaTime);
    } catch (...) {
      engine::LogCallbackError();
    }
  }
}

void EngineUpdateScheduler::Dispose() {
  _registeredUpdatables.clear();
  _updating.clear();
  if (const auto updater = std::exchange(_updater, {})) Destroy(engine::Ref(&updater->Owner()));
}

}  // namespace vantor
