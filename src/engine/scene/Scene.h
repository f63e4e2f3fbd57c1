#pragma once

#include <optional>
#include <span>

#include "engine/base/App.h"
#include "engine/base/Event.h"
#include "engine/base/Task.h"
#include "engine/scene/SceneObject.h"

namespace engine {

// A set of object trees that comes and goes together.
class Scene : public Shared {
 public:
  const std::string& Name() const noexcept { return _name; }
  bool IsLoaded() const noexcept { return _loaded; }  // false while it is loading, and after its end
  const std::vector<SceneObject*>& Roots() const noexcept { return _roots; }

 private:
  friend class SceneObject;
  friend class SceneWorld;
  friend class Transform;
  std::string _name;
  bool _loaded = false;
  std::vector<SceneObject*> _roots;
};

// A scene on its way in. The handle may be dropped.
class SceneLoading : public Shared {
 public:
  const Ptr<engine::Scene>& Scene() const noexcept { return _scene; }
  bool IsDone() const noexcept { return _done.IsCompleted(); }
  // Ends when the scene's objects have woken; fails when the scene can't be loaded.
  Task<> Done() const { return _done.GetTask(); }
  // While it is off, the loaded scene waits.
  void SetActivationAllowed(bool allowed) { _mayActivate = allowed; }

 private:
  friend class SceneWorld;
  Ptr<engine::Scene> _scene;
  bool _mayActivate = true;
  TaskCompletionSource<> _done;
};

// Where scenes come from.
class SceneSource : public Shared {
 public:
  // By their build index. The first is the scene that the program starts with.
  virtual std::vector<std::string> Names() = 0;
  // Makes the scene's roots, asleep.
  virtual Task<std::vector<Ref<SceneObject>>> Load(std::string name) = 0;
};

// All scenes of the application, and the hooks of their objects.
class SceneWorld {
 public:
  static SceneWorld& Current();
  SceneWorld();
  ~SceneWorld();

  void SetSource(Ptr<SceneSource> source);
  const Ptr<SceneSource>& Source() const noexcept { return _source; }

  // Loads beside the present scenes, or in their place; those go when the new one activates. Without a source or a
  // scene of that name the task Done fails. A load ends in a later frame than it began in.
  Ptr<SceneLoading> Load(std::string name, bool additive = false);
  Ptr<SceneLoading> Load(int buildIndex, bool additive = false);
  // The same for a scene that the source doesn't name; the function makes its roots, asleep.
  using Maker = std::function<Task<std::vector<Ref<SceneObject>>>()>;
  Ptr<SceneLoading> Load(std::string name, Maker make, bool additive);
  // Switches all objects but lasting ones off, ends them with this frame, and loads the first scene. Scenes that are on
  // their way never arrive: their tasks Done are cancelled.
  Ptr<SceneLoading> BeginAnew();
  // Ends when the scene's objects are gone; fails for a scene that isn't loaded.
  Task<> Unload(const Ptr<Scene>& scene);
  Task<> Unload(std::string name);
  // An empty scene made by code.
  Ptr<Scene> Make(std::string name);

  // In loading order, without the lasting one.
  const std::vector<Ptr<Scene>>& Scenes() const noexcept { return _scenes; }
  Ptr<Scene> Find(std::string_view name) const;
  // Where new roots go. There always is one.
  const Ptr<Scene>& Active() const noexcept { return _active; }
  bool SetActive(const Ptr<Scene>& scene);  // false when it isn't loaded

  // Moves a root, with its tree; a child throws InvalidOperationError.
  void Move(SceneObject& root, const Ptr<Scene>& scene);
  // The root of this object survives every switch of scenes.
  void KeepForever(SceneObject& object);

  Event<void(const Ptr<Scene>&)> Loaded, Unloaded;
  Event<void(const Ptr<Scene>&, const Ptr<Scene>&)> ActiveChanged;  // from, to

  // Searches over all scenes. They skip what is dying and, unless asked, what is inactive.
  template <class T>
  std::vector<Ref<T>> FindAll(bool inactive = false) const {
    std::vector<Ref<T>> found;
    ForEachObject(inactive, [&](SceneObject& object) {
      for (Component* component : object.Components()) {
        if (T* match = component->IsDying() ? nullptr : dynamic_cast<T*>(component)) found.push_back(Ref<T>(match));
      }
      return true;
    });
    return found;
  }
  template <class T>
  Ref<T> FindFirst(bool inactive = false) const {
    Ref<T> found;
    ForEachObject(inactive, [&](SceneObject& object) {
      for (Component* component : object.Components()) {
        if (T* match = component->IsDying() ? nullptr : dynamic_cast<T*>(component)) {
          found = Ref<T>(match);
          return false;
        }
      }
      return true;
    });
    return found;
  }
  Ref<SceneObject> FindByName(std::string_view name) const;
  Ref<SceneObject> FindByTag(std::string_view tag) const;
  // In scene and tree order, until the function answers false.
  void ForEachObject(bool inactive, const std::function<bool(SceneObject&)>& function) const;

 private:
  friend class Component;
  friend class RectTransform;
  friend class SceneObject;
  friend class SceneEra;
  friend class Transform;
  friend void Destroy(const Ref<SceneObject>&, float);
  friend void Destroy(const Ref<Component>&, float);
  friend void DestroyNow(const Ref<SceneObject>&);
  friend void DestroyNow(const Ref<Component>&);
  class Hooks;

  // An empty list for one walk over components. It keeps its memory for the next walk; hooks may begin another one
  // meanwhile.
  using Components = std::vector<Ptr<Component>>;
  Components TakeList();
  void ReturnList(Components list);

  SceneObject* MakeObject(std::string name, bool rect, Transform* parent = nullptr);
  Component* MakeComponent(SceneObject& object, const TypeInfo& type);
  // Takes an object out of its place in the tree and puts it behind the children of the parent, among the roots of a
  // scene, or among those that sleep.
  void Relink(SceneObject& object, engine::Transform* parent);
  void Relink(SceneObject& object, Scene* scene);
  void Unlink(SceneObject& object);
  // The hooks that follow from an object's new place, once its pose is set too. Each may end the object. `before` is
  // the parent that it left.
  void Settle(SceneObject& object, const Ref<Transform>& before = {});
  void TellParentChanged(SceneObject& object);
  // Brings the active state of trees to what their flags say, with all the hooks that come of it.
  void UpdateActive(std::span<SceneObject* const> tops);
  void UpdateActive(SceneObject& top);
  void UpdateActive(Component& component);
  void SwitchOff(const Components& components);
  void SwitchOff(Component& component);
  void Tell(SceneObject& object, void (Component::*hook)());
  void EndObject(SceneObject& object);
  static Ptr<Component> FirstAwake(const SceneObject& object);
  void TellDestroyed(const Ptr<Component>& component);
  std::vector<SceneObject*> TellTreeDestroyed(SceneObject& top);  // the objects that go with it
  void Free(const std::vector<SceneObject*>& objects);
  void EndComponent(Component& component);
  void Keep(Ptr<Component> component);  // for a while, after its end
  void RunDestruction();
  void EndScenes(const std::vector<Ptr<Scene>>& scenes);
  SceneObject* CopyTree(const SceneObject& original);
  static Task<> RunLoad(SceneWorld* world, Ptr<SceneLoading> loading, Maker make, bool additive);
  static Task<std::vector<Ref<SceneObject>>> MakeFromSource(SceneWorld* world, Ptr<Scene> scene);
  static Task<> RunUnload(SceneWorld* world, Ptr<Scene> scene);
  void EndAll();

  struct Doomed {
    double due = 0;
    Ref<SceneObject> object;
    Ref<Component> component;
  };
  template <class T>
  void Doom(const Ref<T>& what, float delay, Ref<T> Doomed::* place);

  Ptr<SceneSource> _source;
  std::vector<Ptr<Scene>> _scenes;
  Ptr<Scene> _active, _lasting;
  int _beginnings = 0;
  std::vector<Doomed> _doomed;
  std::unique_ptr<Hooks> _hooks;
  std::vector<Components> _spareLists;
  std::vector<SceneObject*> _asleep;  // roots outside every scene, to be freed with the application
};

// The time from one SceneWorld::BeginAnew to the next, in which it was made. For tasks that no component ends, and that
// change scenes after they have waited.
class SceneEra {
 public:
  // As App::Static, but each era begins with a new T, in the same place.
  template <class T>
  static T& Static() {
    struct Kept {
      T value{};
      SceneEra era;
    };
    auto& kept = App::Current().Static<std::optional<Kept>>();
    if (!kept || kept->era.IsOver()) kept.emplace();
    return kept->value;
  }

  bool IsOver() const { return SceneWorld::Current()._beginnings != _beginnings; }
  void ThrowIfOver() const {
    if (IsOver()) throw CancelledError();
  }

 private:
  int _beginnings = SceneWorld::Current()._beginnings;
};

}  // namespace engine
