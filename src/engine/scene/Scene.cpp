/*
 * Keeps the trees of scene objects and calls the hooks of their components in the promised order.
 * Changes to a tree first only relink it; UpdateActive then works out who became active or
 * inactive and calls the hooks. Components that became active wait for their OnStart, then join
 * the lists that each stage of the app runs through. Destruction is queued until its stage or done
 * at once, and tells a whole tree before it frees any of it. Since any hook may change anything,
 * components are gathered before they are called and looked at again before each step.
 */
#include "engine/scene/Scene.h"

#include <algorithm>
#include <array>
#include <limits>
#include <map>

#include "engine/base/App.h"

namespace engine {

namespace {

// An exception from a hook ends that hook alone: it is logged under the component, and the caller
// goes on with the next.
template <class F>
void Guarded(const Component& component, F&& call) {
  try {
    call();
  } catch (...) {
    LogException(std::current_exception(), component.InstanceId(), component.LogName());
  }
}

}  // namespace

// --- the lists of hooks ---

// The components that have a hook, by order number and then in the order in which they joined. Who joins during a pass
// is called from the next one on.
class HookList {
 public:
  explicit HookList(Hook hook) : _hook(static_cast<int>(hook)) {}

  // The component remembers its index for this hook, so that Remove needs no search. Whatever
  // moves an item must update `_places` too.
  void Add(Component& component, int order) {
    Bucket& bucket = _buckets[order];
    component._places[_hook] = static_cast<int>(bucket.items.size());
    bucket.items.push_back(&component);
  }
  void Remove(Component& component, int order) {
    Bucket& bucket = _buckets[order];
    // Leaves a hole instead of closing up, because a pass that is under way counts by index and
    // would skip the next component.
    bucket.items[static_cast<size_t>(component._places[_hook])] = nullptr;
    bucket.holes = true;
  }

  template <class... Args>
  void Run(void (Component::*hook)(Args...), Args... args) {
    ++_passes;
    // Sets where the pass ends. A component that a hook adds to three others lands at index 3,
    // beyond the end, unless a nested pass measures again. A bucket added meanwhile begins with 0,
    // and inserting into a map doesn't disturb the loop.
    for (auto& [order, bucket] : _buckets) bucket.present = bucket.items.size();
    for (auto& [order, bucket] : _buckets) {
      for (size_t i = 0; i < bucket.present;) {
        // One try covers many calls. After an exception `i` still points at the component that
        // threw; it is logged and stepped over, and the loop resumes behind it.
        try {
          for (; i < bucket.present; ++i) {
            if (Component* component = bucket.items[i]) (component->*hook)(args...);
          }
        } catch (...) {
          const Component* component = bucket.items[i++];  // none when it ended itself
          if (component != nullptr) {
            LogException(std::current_exception(), component->InstanceId(), component->LogName());
          } else {
            LogCallbackError();
          }
        }
      }
    }
    // Closing holes moves items, so only the outermost pass may do it.
    if (--_passes > 0) return;  // a hook began this pass within another one
    for (auto& [order, bucket] : _buckets) {
      if (bucket.holes) Close(bucket);
    }
  }

 private:
  struct Bucket {
    std::vector<Component*> items;
    size_t present = 0;  // when the pass began
    bool holes = false;
  };
  // Keeps the order: of A, a hole and C, C moves from place 2 to 1.
  void Close(Bucket& bucket) {
    size_t kept = 0;
    for (Component* component : bucket.items) {
      if (component == nullptr) continue;
      component->_places[_hook] = static_cast<int>(kept);
      bucket.items[kept++] = component;
    }
    bucket.items.resize(kept);
    bucket.holes = false;
  }
  int _hook;
  int _passes = 0;
  std::map<int, Bucket> _buckets;
};

// One list for each hook, the components that wait for OnStart, and those that ended during a
// pass. `_passes` counts across all the lists, since a frame hook may set off a focus pass.
class SceneWorld::Hooks {
 public:
  template <class... Args>
  void Run(Hook hook, void (Component::*method)(Args...), Args... args) {
    ++_passes;
    _lists[static_cast<size_t>(hook)].Run(method, args...);
    if (--_passes > 0) return;
    const auto freed = std::exchange(_ended, {});  // their destructors may end others
  }
  // Lets go of a component that has ended; after the pass that is under way, since its own hook may be running.
  void Free(Component& component) {
    // Takes a share before the engine's is released below; the other way round the component could
    // be gone in between.
    if (_passes > 0) Keep(Ptr<Component>(&component));
    component.Release();
  }
  // Until the end of the present or next pass.
  void Keep(Ptr<Component> component) { _ended.push_back(std::move(component)); }

  // By order number, and then in the order in which they became active. Components join the lists when they start, so
  // that no hook comes before OnStart. Those that become active meanwhile start too.
  void RunStarts() {
    for (size_t i = 0; i < _waiting.size();) {
      // Sorts only what hasn't had its turn. With 5 and 0 waiting, 0 starts and then 5; a
      // component of order -5 that one of them activates comes after both, in the next round.
      std::ranges::stable_sort(std::span(_waiting).subspan(i), {}, &Waiting::order);
      for (const size_t end = _waiting.size(); i < end; ++i) {
        const Ptr<Component> component = _waiting[i].component.Lock();
        // One that was switched off and on before its start waits here twice; the second entry
        // finds it started. One that is off now is dropped and waits anew when it is activated.
        if (!component || !component->_active || component->_started) continue;
        // Set before the call, so that a component which its own OnStart switches off and on joins
        // the lists instead of waiting for a second start.
        component->_started = true;
        Guarded(*component, [&] { component->OnStart(); });
        if (component->_active) List(*component);
      }
    }
    _waiting.clear();
  }
  void Activated(Component& component) {
    component._started ? List(component) : _waiting.push_back({component.Type().Order(), Ref<Component>(&component)});
  }
  void Deactivated(Component& component) {
    // One that hasn't started is in no list. Its entry among the waiting stays, and RunStarts
    // passes over it.
    if (!component._listed) return;
    component._listed = false;
    Each(component, [&](HookList& list, int order) { list.Remove(component, order); });
  }

 private:
  struct Waiting {
    int order;
    Ref<Component> component;
  };
  void List(Component& component) {
    if (component._listed) return;
    component._listed = true;
    Each(component, [&](HookList& list, int order) { list.Add(component, order); });
  }
  template <class F>
  void Each(Component& component, F&& function) {
    const TypeInfo& type = component.Type();
    for (size_t i = 0; i < _lists.size(); ++i) {
      // The shift binds before the and. A class that wants only OnFrame has the value 2, which is
      // bit 1, and joins `_lists[1]` alone.
      if (type.Hooks() & 1u << i) function(_lists[i], type.Order());
    }
  }

  // The index into this array is the number of the hook, so the order must be that of the enum.
  std::array<HookList, static_cast<size_t>(Hook::Count)> _lists{HookList(Hook::FixedStep), HookList(Hook::Frame),
                                                                HookList(Hook::LateFrame), HookList(Hook::Focus),
                                                                HookList(Hook::Pause),     HookList(Hook::Quit)};
  int _passes = 0;
  std::vector<Ptr<Component>> _ended;
  std::vector<Waiting> _waiting;
};

// --- SceneWorld: begin and end ---

SceneWorld& SceneWorld::Current() { return App::Current().Static<SceneWorld>(); }

SceneWorld::SceneWorld() : _hooks(std::make_unique<Hooks>()) {
  TypeRegistry::Current().Add<SceneObject, Transform, RectTransform>();
  // Made without Make, so it isn't among `_scenes`: Find doesn't give it, and searches visit it
  // separately.
  _lasting = New<Scene>();
  _lasting->_loaded = true;
  _active = Make("");

  App& app = App::Current();
  const auto run = [this](Hook hook, void (Component::*method)()) {
    return [this, hook, method] {
      // Starts come before every one of these stages, so a component activated in one stage gets
      // its OnStart before the next one's hooks.
      _hooks->RunStarts();
      _hooks->Run(hook, method);
    };
  };
  app.On(Stage::FixedSteps, run(Hook::FixedStep, &Component::OnFixedStep));
  app.On(Stage::Updates, run(Hook::Frame, &Component::OnFrame));
  app.On(Stage::LateUpdates, run(Hook::LateFrame, &Component::OnLateFrame));
  app.On(Stage::Destruction, [this] { RunDestruction(); });
  app.FocusHooks.Add([this](bool focus) { _hooks->Run(Hook::Focus, &Component::OnFocus, focus); });
  app.PauseHooks.Add([this](bool paused) { _hooks->Run(Hook::Pause, &Component::OnPause, paused); });
  app.QuitHooks.Add([this] { _hooks->Run(Hook::Quit, &Component::OnQuit); });
  app.OnEnd([this] { EndAll(); });
}

// What was made after the end of the scenes never woke.
SceneWorld::~SceneWorld() { EndAll(); }

void SceneWorld::EndAll() {
  std::vector<Ptr<Scene>> all = _scenes;
  all.push_back(_lasting);
  all.push_back(_active);  // which may have ended before, and still gets what is made
  EndScenes(all);
  while (!_asleep.empty()) EndObject(*_asleep.back());
  _doomed.clear();
}

SceneWorld::Components SceneWorld::TakeList() {
  if (_spareLists.empty()) return {};
  // Hooks can lead back into the functions that use these lists, so each call takes one of its
  // own. Returned lists are kept to save their memory for later calls.
  Components list = std::move(_spareLists.back());
  _spareLists.pop_back();
  return list;
}

void SceneWorld::ReturnList(Components list) {
  // Clearing can free the last share of a component and run its destructor, so the list is offered
  // again only afterwards.
  list.clear();
  _spareLists.push_back(std::move(list));
}

// --- the tree ---

SceneObject* SceneWorld::MakeObject(std::string name, bool rect, Transform* parent) {
  auto* object = new SceneObject;  // the engine's share of it goes in EndObject
  object->SetName(std::move(name));
  // The transform is made first and so is the first of the object's components.
  Component* transform = MakeComponent(*object, rect ? TypeInfoOf<RectTransform>() : TypeInfoOf<Transform>());
  object->_transform = static_cast<Transform*>(transform);
  if (parent != nullptr) {
    object->_transform->_parent = parent;
    parent->_children.push_back(object->_transform);
  } else {
    // Without a parent the object belongs to no scene yet, and can't become active until Relink
    // puts it into one.
    _asleep.push_back(object);
  }
  return object;
}

Component* SceneWorld::MakeComponent(SceneObject& object, const TypeInfo& type) {
  const Ptr<Shared> made = type.Create();
  // Checked before the engine takes its share, so that a wrong object goes with `made`. Nothing
  // wakes here: the caller has to update the active state.
  auto* component = dynamic_cast<Component*>(made.Get());
  if (component == nullptr) throw InvalidCastError(type.FullName() + " is no component.");
  component->Retain();  // the engine's share; it goes in EndComponent
  component->_owner = Ref<SceneObject>(&object);
  object._components.push_back(component);
  return component;
}

// An object hangs in exactly one place: below a parent, among the roots of a scene, or in
// `_asleep`. The link back is cleared along with the entry, which keeps the two in step.
void SceneWorld::Unlink(SceneObject& object) {
  Transform& transform = *object._transform;
  if (Transform* parent = std::exchange(transform._parent, nullptr)) {
    std::erase(parent->_children, &transform);
  } else if (Scene* scene = std::exchange(object._scene, nullptr)) {
    std::erase(scene->_roots, &object);
  } else {
    std::erase(_asleep, &object);
  }
}

void SceneWorld::Relink(SceneObject& object, Transform* parent) {
  // Without a parent it becomes a root of the active scene.
  if (parent == nullptr) return Relink(object, _active.Get());
  Unlink(object);
  object._transform->_parent = parent;
  parent->_children.push_back(object._transform);
}

// No hooks are called here. Whoever relinks must bring the active state up to date afterwards, as
// Move does.
void SceneWorld::Relink(SceneObject& object, Scene* scene) {
  Unlink(object);
  object._scene = scene;
  (scene != nullptr ? scene->_roots : _asleep).push_back(&object);
}

void SceneWorld::Settle(SceneObject& object, const Ref<Transform>& before) {
  const Ptr<SceneObject> pin(&object);
  // Read before the first hook is called, since a hook may move or end the object.
  const Ref<Transform> parent(object._transform->_parent);
  if (before) before->TellChildrenChanged();
  if (parent) parent->TellChildrenChanged();
  if (object.IsAlive()) UpdateActive(object);
}

void SceneWorld::TellParentChanged(SceneObject& object) {
  // Gathered first, because the hooks may rearrange the tree that is being walked.
  Components told = TakeList();
  const auto collect = [&](SceneObject& each) {
    for (Component* component : each._components) {
      if (component->_awake) told.emplace_back(component);
    }
  };
  object.ForEachInTree(std::ref(collect));
  for (const Ptr<Component>& component : told) {
    if (component.IsAlive()) Guarded(*component, [&] { component->OnParentChanged(); });
  }
  ReturnList(std::move(told));
}

void SceneWorld::Keep(Ptr<Component> component) { _hooks->Keep(std::move(component)); }

void SceneWorld::Tell(SceneObject& object, void (Component::*hook)()) {
  const Ptr<SceneObject> pin(&object);
  // The size is read anew each time and the component held during its call, since a hook may add
  // or remove components.
  for (size_t i = 0; i < object._components.size(); ++i) {
    const Ptr<Component> component(object._components[i]);
    if (component->_active) Guarded(*component, [&] { ((*component).*hook)(); });
  }
}

// --- active state ---

void SceneWorld::UpdateActive(SceneObject& top) {
  SceneObject* const tops[] = {&top};
  UpdateActive(tops);
}

void SceneWorld::UpdateActive(std::span<SceneObject* const> tops) {
  Components on = TakeList(), off = TakeList();
  const auto update = [&](SceneObject& object) {
    const Transform* parent = object._transform->_parent;
    // Rests on the parent being up to date, so the tree has to be walked from the top down. A root
    // is judged by its scene, which must be loaded.
    const bool outer = parent != nullptr ? parent->Owner()._active : object._scene != nullptr && object._scene->_loaded;
    const bool active = outer && object._activeSelf && !object._ending;
    if (active == object._active) return;
    object._active = active;
    auto& list = active ? on : off;
    list.insert(list.end(), object._components.begin(), object._components.end());
  };
  for (SceneObject* top : tops) top->ForEachInTree(std::ref(update));
  // All that goes off hears of it before anything new wakes.
  SwitchOff(off);
  // By order number, and for one number as they stand in the trees. There are few numbers: each gets a pass.
  constexpr int64_t kNone = std::numeric_limits<int64_t>::max();
  // Each pass serves one number and finds the next higher one. With 5, 0 and -5 the first pass, at
  // the lowest int, finds -5; then come -5, 0 and 5, and kNone ends the loop. The counter is wider
  // than int so that kNone can't be an order.
  for (int64_t order = std::numeric_limits<int>::min(), next = kNone; order != kNone;
       order = std::exchange(next, kNone)) {
    for (const Ptr<Component>& component : on) {
      const int64_t its = component->Type().Order();
      if (its > order) next = std::min(next, its);
      if (its == order && component.IsAlive()) UpdateActive(*component);
    }
  }
  ReturnList(std::move(off));
  ReturnList(std::move(on));
}

// A hook may change what the next step rests on, so each step looks again.
void SceneWorld::UpdateActive(Component& component) {
  const Ptr<Component> pin(&component);
  const auto inActiveObject = [&] { return component.IsAlive() && !component._ending && component._owner->_active; };
  if (inActiveObject() && !component._awake) {
    // Set before the call, so that OnWake can lead back here without waking it twice. A disabled
    // component wakes too, if its object is active.
    component._awake = true;
    Guarded(component, [&] { component.OnWake(); });
  }
  const bool active = inActiveObject() && component._enabled;
  if (active == component._active) return;
  if (!active) return SwitchOff(component);
  component._active = true;
  // Comes before OnEnable, so that a hook which switches the component off again finds it entered
  // and can take it out.
  _hooks->Activated(component);
  Guarded(component, [&] { component.OnEnable(); });
}

void SceneWorld::SwitchOff(const Components& components) {
  for (const Ptr<Component>& component : components) {
    if (!component.IsAlive() || component->_owner->_active) continue;  // a hook has switched it on again
    SwitchOff(*component);
    // Routines end when the object goes off, even those of a disabled component. Disabling a
    // component alone doesn't come through here and leaves them running.
    component->StopAllRoutines();
  }
}

void SceneWorld::SwitchOff(Component& component) {
  if (!component._active) return;
  // Cleared first, so that a call from within OnDisable ends at once.
  component._active = false;
  _hooks->Deactivated(component);
  Guarded(component, [&] { component.OnDisable(); });
}

// --- destruction ---

Ptr<Component> SceneWorld::FirstAwake(const SceneObject& object) {
  const auto first = std::ranges::find_if(object._components, &Component::_awake);
  return first != object._components.end() ? Ptr(*first) : Ptr<Component>();
}

void SceneWorld::TellDestroyed(const Ptr<Component>& component) {
  SwitchOff(*component);
  component->StopAllRoutines();
  // Taking the flag away makes OnDestroy come once, and lets the loop over FirstAwake move on to
  // the next component.
  if (std::exchange(component->_awake, false)) Guarded(*component, [&] { component->OnDestroy(); });
}

void SceneWorld::EndComponent(Component& component) {
  if (!component.IsAlive()) return;
  const Ptr<Component> pin(&component);
  // From here on it neither wakes nor starts routines.
  component._ending = component._dying = true;
  TellDestroyed(pin);
  // OnDestroy may have ended the component itself or its object; then the inner call has done the
  // rest.
  if (!component.IsAlive()) return;
  std::erase(component._owner->_components, &component);
  component.EndLife();
  _hooks->Free(component);
}

void SceneWorld::EndObject(SceneObject& top) {
  if (!top.IsAlive() || top._ending) return;
  top._ending = top._dying = true;
  Components list = TakeList();
  const auto collect = [&](SceneObject& object) {
    // The whole tree counts as inactive before any hook is called, or SwitchOff would pass over
    // components whose object still seems active. So OnDisable goes through the tree before
    // OnDestroy begins.
    object._active = false;
    list.insert(list.end(), object._components.begin(), object._components.end());
  };
  top.ForEachInTree(std::ref(collect));
  SwitchOff(list);
  ReturnList(std::move(list));
  Free(TellTreeDestroyed(top));
}

// What is still in the tree now goes, wherever hooks put it, and what they bring in goes too. Only what another call is
// ending already is left to that one.
std::vector<SceneObject*> SceneWorld::TellTreeDestroyed(SceneObject& top) {
  std::vector<SceneObject*> objects{&top};
  const auto add = [&](SceneObject& object) {
    object._dying = true;  // also once a hook has moved it out
    if (!std::exchange(object._ending, true)) objects.push_back(&object);
  };
  top.ForEachInTree(std::ref(add));
  for (size_t i = 0; i < objects.size(); ++i) {
    while (const Ptr<Component> component = FirstAwake(*objects[i])) TellDestroyed(component);
    // At the end of the list it looks once more for children that hooks brought in. If the last
    // OnDestroy hangs C below the first object, C is appended here and the loop goes on with it.
    if (i + 1 < objects.size()) continue;
    for (size_t parent = 0; parent <= i; ++parent) {
      for (const Transform* child : objects[parent]->_transform->_children) {
        if (!child->Owner()._ending) child->Owner().ForEachInTree(std::ref(add));
      }
    }
  }
  return objects;
}

// Takes the objects apart in an order that keeps links whole. Roots leave their scene first, while
// a missing parent still marks them. Then each object drops all its children at once, so whoever
// still has a parent hangs below one that stays, and is unlinked from it singly.
void SceneWorld::Free(const std::vector<SceneObject*>& objects) {
  std::vector<Ref<Transform>> parents;  // around what goes
  for (SceneObject* object : objects) {
    if (object->_transform->_parent == nullptr) Unlink(*object);
  }
  for (SceneObject* object : objects) {
    for (Transform* child : std::exchange(object->_transform->_children, {})) child->_parent = nullptr;
  }
  for (SceneObject* object : objects) {
    if (object->_transform->_parent == nullptr) continue;
    parents.emplace_back(object->_transform->_parent);
    Unlink(*object);
  }
  Components components = TakeList();
  for (SceneObject* object : objects) {
    for (Component* component : std::exchange(object->_components, {})) {
      // Holds every component until all have ended, so that no destructor runs while others are
      // half taken apart.
      components.emplace_back(component);
      component->EndLife();
      _hooks->Free(*component);
    }
    object->_transform = nullptr;
    object->EndLife();
    // Gives back the share that came with `new` in MakeObject.
    object->Release();
  }
  ReturnList(std::move(components));  // frees them, now that all have ended
  for (const Ref<Transform>& parent : parents) {
    if (parent) parent->TellChildrenChanged();
  }
}

void SceneWorld::RunDestruction() {
  // What hooks doom meanwhile goes in the same step.
  std::vector<Doomed> due;
  do {
    due.clear();
    const double now = App::Current().Time().time;
    // What is due is taken out of the queue before anything ends, because hooks may add to the
    // queue meanwhile.
    std::erase_if(_doomed, [&](const Doomed& doomed) {
      if (doomed.due > now) return false;
      due.push_back(doomed);
      return true;
    });
    for (const Doomed& doomed : due) {
      // An entry names either an object or a component, and what it names may have ended through
      // an earlier one; then there is nothing to do.
      if (SceneObject* object = doomed.object.Get()) EndObject(*object);
      if (Component* component = doomed.component.Get()) EndComponent(*component);
    }
  } while (!due.empty());
}

// Doomed without a delay: it is due whatever the clock says.
template <class T>
void SceneWorld::Doom(const Ref<T>& what, float delay, Ref<T> Doomed::* place) {
  Doomed doomed;
  doomed.due = delay > 0 ? App::Current().Time().time + delay : 0;
  doomed.*place = what;
  // With a delay it doesn't count as dying yet: asked at time 2 with 0.03, it stays an ordinary
  // object until 2.03, and searches still find it.
  if (delay <= 0) what->_dying = true;
  _doomed.push_back(std::move(doomed));
}

void Destroy(const Ref<SceneObject>& object, float delay) {
  if (object) SceneWorld::Current().Doom(object, delay, &SceneWorld::Doomed::object);
}

namespace {

// The links of the tree run through the transforms, and an object without one couldn't be walked
// or unlinked.
void CheckIsNoTransform(const Component& component) {
  if (&component == &component.Owner().Transform()) {
    throw InvalidOperationError("A transform goes only with its object.");
  }
}

}  // namespace

void Destroy(const Ref<Component>& component, float delay) {
  if (!component) return;
  CheckIsNoTransform(*component);
  SceneWorld::Current().Doom(component, delay, &SceneWorld::Doomed::component);
}

void DestroyNow(const Ref<SceneObject>& object) {
  if (object) SceneWorld::Current().EndObject(*object);
}
void DestroyNow(const Ref<Component>& component) {
  if (!component) return;
  CheckIsNoTransform(*component);
  SceneWorld::Current().EndComponent(*component);
}

// --- scenes ---

void SceneWorld::SetSource(Ptr<SceneSource> source) { _source = std::move(source); }

Ptr<Scene> SceneWorld::Make(std::string name) {
  auto scene = New<Scene>();
  scene->_name = std::move(name);
  scene->_loaded = true;
  _scenes.push_back(scene);
  return scene;
}

// Names needn't be unique: the first scene in the list wins. Without a match the answer is empty.
Ptr<Scene> SceneWorld::Find(std::string_view name) const {
  for (const Ptr<Scene>& scene : _scenes) {
    if (scene->_name == name) return scene;
  }
  return {};
}

bool SceneWorld::SetActive(const Ptr<Scene>& scene) {
  if (!scene || !scene->_loaded) return false;
  if (scene == _active) return true;
  // Exchanged before the event, so that listeners already see the new scene as the active one.
  const Ptr<Scene> before = std::exchange(_active, scene);
  ActiveChanged.Raise(before, scene);
  return true;
}

void SceneWorld::EndScenes(const std::vector<Ptr<Scene>>& scenes) {
  // The second time goes what hooks of the later ones made in the earlier ones, where nothing wakes any more.
  for (int time = 0; time < 2; ++time) {
    for (const Ptr<Scene>& scene : scenes) {
      // Must come before the roots end: what hooks still make in this scene then finds it unloaded
      // and stays inactive.
      scene->_loaded = false;
      while (!scene->_roots.empty()) EndObject(*scene->_roots.front());
      std::erase(_scenes, scene);
    }
  }
}

void SceneWorld::Move(SceneObject& root, const Ptr<Scene>& scene) {
  // A child takes its scene from its root, so it can't be moved without leaving its parent.
  if (root._transform->_parent != nullptr) {
    throw InvalidOperationError("Only roots can change their scene: " + root.Name());
  }
  if (!scene || !scene->_loaded) throw ArgumentError("The scene isn't loaded.", "scene");
  if (root._scene == scene.Get()) return;
  Relink(root, scene.Get());
  // Between two loaded scenes nothing changes and no hook is called; an object that was in no
  // scene wakes here.
  UpdateActive(root);
}

void SceneWorld::KeepForever(SceneObject& object) { Move(object._transform->Root().Owner(), _lasting); }

// --- searches ---

void SceneWorld::ForEachObject(bool inactive, const std::function<bool(SceneObject&)>& function) const {
  // False ends the whole search, true goes on. A dying object, or an inactive one if those aren't
  // wanted, is passed over with all that is below it. The children are walked in place, so the
  // function must not change the tree.
  const std::function<bool(SceneObject&)> visit = [&](SceneObject& object) {
    if (object._dying || (!inactive && !object._active)) return true;
    if (!function(object)) return false;
    for (const Transform* child : object._transform->_children) {
      if (!visit(child->Owner())) return false;
    }
    return true;
  };
  const auto visitScene = [&](const Scene& scene) {
    return std::all_of(scene._roots.begin(), scene._roots.end(), [&](SceneObject* root) { return visit(*root); });
  };
  for (const Ptr<Scene>& scene : _scenes) {
    if (!visitScene(*scene)) return;
  }
  visitScene(*_lasting);
}

// Finds active objects only, each before its children and one scene after the other, the lasting
// one at the end. The first match stops the search.
Ref<SceneObject> SceneWorld::FindByName(std::string_view name) const {
  Ref<SceneObject> found;
  ForEachObject(false, [&](SceneObject& object) {
    if (object.Name() == name) found = Ref<SceneObject>(&object);
    return !found;
  });
  return found;
}

Ref<SceneObject> SceneWorld::FindByTag(std::string_view tag) const {
  Ref<SceneObject> found;
  ForEachObject(false, [&](SceneObject& object) {
    if (object.HasTag(tag)) found = Ref<SceneObject>(&object);
    return !found;
  });
  return found;
}

}  // namespace engine
