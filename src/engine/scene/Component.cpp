/*
 * Gives components their name, their enabled state and their routines. What concerns being active
 * is left to SceneWorld, which holds the hooks' order. A routine is started inside a RoutineStart,
 * which numbers the start and offers the component's Routines as host to the next coroutine;
 * Settle then makes sure that the task which the function returned is the one that is hosted.
 * Routines keeps the running promises, so that they can be stopped together.
 */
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

// -1 stands for no place in a list of hooks.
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

std::string Component::LogName() const {
  // The owner can be there without its transform, since that is itself a component and is made
  // before the object points to it.
  const SceneObject* owner = _owner.Get();
  std::string path = owner != nullptr ? owner->Name() : "a destroyed object";
  if (owner != nullptr && owner->_transform != nullptr) {
    for (const auto* at = owner->_transform->Parent(); at != nullptr; at = at->Parent()) path = at->Name() + "/" + path;
  }
  return path + " (" + Type().FullName() + ")";
}

bool Component::IsDying() const noexcept {
  const SceneObject* owner = _owner.Get();
  return _dying || owner == nullptr || owner->IsDying();
}

void Component::SetEnabled(bool enabled) {
  if (_enabled == enabled) return;
  _enabled = enabled;
  // Without an owner, as in a constructor, only the flag is kept; it counts once the component is
  // attached and updated.
  if (_owner) SceneWorld::Current().UpdateActive(*this);
}

// --- routines ---

class Component::Routines : public RoutineHost {
 public:
  void RoutineBegan(PromiseBase& promise) override { _running.push_back({&promise, start}); }
  void RoutineEnded(PromiseBase& promise) noexcept override {
    std::erase_if(_running, [&](const Running& each) { return each.promise == &promise; });
  }

  // The one that began for the present start, if it is still there.
  PromiseBase* Latest() const noexcept {
    const auto found =
        std::find_if(_running.rbegin(), _running.rend(), [&](auto& each) { return each.start == start; });
    return found != _running.rend() ? found->promise : nullptr;
  }

  // Stopping one can end others, and run code that begins new ones, which stay.
  void Stop(const TaskState* only) {
    // Stopping runs foreign code that may let go of the component, and this list with it.
    const Ptr<Routines> self(this);
    const uint32_t last = lastStart;
    if (only == nullptr) ++stops;
    for (size_t i = 0; i < _running.size();) {
      const auto [promise, itsStart] = _running[i];
      // Starts made by the code that stopping runs have higher numbers: if 4 was the last on
      // entry, a routine of start 5 stays. Those already stopped but still listed are passed over,
      // or the loop would never end.
      if (itsStart > last || promise->IsStopped() || (only != nullptr && promise->State() != only)) {
        ++i;
      } else {
        promise->Stop();
        // The list may have changed anywhere, so no index holds any more.
        i = 0;
      }
    }
  }

  uint32_t start = 0, lastStart = 0;  // calls of StartRoutine: the present one, and how many there were
  uint32_t stops = 0;

 private:
  struct Running {
    PromiseBase* promise;
    uint32_t start;
  };
  std::vector<Running> _running;
};

Component::RoutineStart::RoutineStart(Component& component) {
  if (!component._routines) component._routines = New<Routines>();
  _routines = component._routines;
  // Starts can nest, when a routine's first stretch starts another. The outer number is put back
  // by the destructor.
  _outerStart = std::exchange(_routines->start, ++_routines->lastStart);
  _stops = _routines->stops;
  _outerHost = App::Current().Scheduler().SetPendingHost(_routines.Get());
}

Component::RoutineStart::~RoutineStart() {
  _routines->start = _outerStart;
  App::Current().Scheduler().SetPendingHost(_outerHost);
}

void Component::RoutineStart::Settle(const TaskBase& routine) {
  PromiseBase* first = _routines->Latest();
  if (first != nullptr && first->State() == routine.State()) return;
  // The function began another coroutine before the one it returned, so that one loses its host
  // and goes on as a plain task.
  if (first != nullptr) first->SetHost(nullptr);
  if (!routine || routine.IsCompleted()) return;
  PromiseBase* promise = App::Current().Scheduler().FindCoroutine(*routine.State());
  // One that is a routine already keeps the host it has.
  if (promise == nullptr || promise->IsRoutine()) return;
  promise->SetHost(_routines);
  // Somebody stopped all routines while the function ran. This one wasn't in the list then, so it
  // is stopped now.
  if (_routines->stops != _stops) promise->Stop();
}

// Being enabled isn't asked for: a disabled component of an active object can run routines.
bool Component::CanRunRoutines() const { return !_ending && _owner && _owner->IsActive(); }

void Component::StopRoutine(const TaskBase& routine) {
  // An empty task must not get through, because Stop takes null to mean all of them.
  if (_routines && routine) _routines->Stop(routine.State().Get());
}
void Component::StopAllRoutines() {
  if (_routines) _routines->Stop(nullptr);
}

}  // namespace engine
