#include "engine/scene/Component.h"

#include <algorithm>

#include "engine/base/App.h"
#include "engine/scene/Scene.h"
#include "engine/types/Describe.h"

namespace engine {

void Component::Describe(TypeBuilder& type) {
  type.Class<Component>()
      .Base<Object>()
      .Field("enabled", &Component::_enabled)
      .Operation("SetEnabled", &Component::SetEnabled, {"enabled"});
}

Component::Component() { std::fill(std::begin(_places), std::end(_places), -1); }
Component::~Component() = default;

SceneObject& Component::Owner() const { return *_owner; }
engine::Transform& Component::Transform() const { return _owner->Transform(); }
Ref<engine::RectTransform> Component::RectTransform() const { return _owner->RectTransform(); }

const std::string& Component::Name() const noexcept {
  const SceneObject* owner = _owner.Get();
  return owner != nullptr ? owner->Name() : Object::Name();
}
void Component::SetName(std::string name) { Owner().SetName(std::move(name)); }

bool Component::IsDying() const noexcept {
  const SceneObject* owner = _owner.Get();
  return _dying || owner == nullptr || owner->IsDying();
}

void Component::SetEnabled(bool enabled) {
  if (_enabled == enabled) return;
  _enabled = enabled;
  if (_owner) SceneWorld::Current().UpdateActive(*this);
}

// --- routines ---

class Component::Routines : public RoutineHost {
 public:
  void RoutineBegan(PromiseBase& promise) override { _running.push_back(&promise); }
  void RoutineEnded(PromiseBase& promise) noexcept override { std::erase(_running, &promise); }

  // Stopping one can end others, and run code that begins new ones, which stay.
  void Stop(const TaskState* only) {
    const Ptr<Routines> self(this);
    for (PromiseBase* promise : std::vector(_running)) {
      if (std::find(_running.begin(), _running.end(), promise) == _running.end()) continue;
      if (only == nullptr || promise->State().Get() == only) promise->Stop();
    }
  }

 private:
  std::vector<PromiseBase*> _running;
};

Component::RoutineStart::RoutineStart(Component& component) {
  if (!component._routines) component._routines = New<Routines>();
  App::Current().Scheduler().SetPendingHost(component._routines.Get());
}
Component::RoutineStart::~RoutineStart() { App::Current().Scheduler().TakePendingHost(); }

bool Component::CanRunRoutines() const { return _owner && _owner->IsActive(); }

void Component::StopRoutine(const TaskBase& routine) {
  if (_routines && routine) _routines->Stop(routine.State().Get());
}
void Component::StopAllRoutines() {
  if (_routines) _routines->Stop(nullptr);
}

}  // namespace engine
