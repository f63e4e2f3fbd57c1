#pragma once

#include "engine/scene/Component.h"
#include "engine/scene/Transform.h"

namespace engine {

class Scene;

enum class HideFlags : int {
  None = 0,
  HideInHierarchy = 1,
  HideInInspector = 2,
  DontSaveInEditor = 4,
  NotEditable = 8,
  DontSaveInBuild = 16,
  DontUnloadUnusedAsset = 32,
};

// An object of the scene tree: a name, a place and its components. The engine owns it until it is destroyed.
class SceneObject final : public Object {
 public:
  static void Describe(TypeBuilder& type);

  // A new object under the parent, or among the roots of the active scene.
  static Ref<SceneObject> Create(std::string name, engine::Transform* parent = nullptr);
  // The same with a RectTransform.
  static Ref<SceneObject> CreateRect(std::string name, engine::Transform* parent = nullptr);
  // Outside every scene, asleep: no hook runs until it is put into a scene or under an awake parent.
  static Ref<SceneObject> CreateAsleep(std::string name, bool rect = false);
  // Copies the tree of any object, awake or asleep; references inside it point to the copy. The copy keeps the local
  // pose, or the world pose when told.
  static Ref<SceneObject> Instantiate(const SceneObject& original, engine::Transform* parent = nullptr,
                                      bool keepWorldPose = false);
  static Ref<SceneObject> Instantiate(const SceneObject& original, Vector3 position, Quaternion rotation,
                                      engine::Transform* parent = nullptr);
  static Ref<SceneObject> CopyAsleep(const SceneObject& original);
  // The same for the object of a component, and gives the copy's component.
  template <class T>
    requires std::is_base_of_v<Component, T>
  static Ref<T> Instantiate(const T& original, engine::Transform* parent = nullptr, bool keepWorldPose = false) {
    return Ref<T>(static_cast<T*>(InstantiateComponent(original, parent, keepWorldPose)));
  }

  engine::Transform& Transform() const;
  Ref<engine::RectTransform> RectTransform() const { return Ref(dynamic_cast<engine::RectTransform*>(_transform)); }
  Ref<engine::Scene> Scene() const noexcept;  // none while it is asleep

  bool IsActiveSelf() const noexcept { return _activeSelf; }
  bool IsActive() const noexcept { return _active; }  // with all its parents, in a scene
  void SetActive(bool active);
  bool IsDying() const noexcept;

  const std::string& Tag() const noexcept { return _tag; }
  void SetTag(std::string tag) { _tag = std::move(tag); }
  bool HasTag(std::string_view tag) const noexcept { return _tag == tag; }
  int Layer() const noexcept { return _layer; }  // 0 to 31
  void SetLayer(int layer);
  engine::HideFlags HideFlags() const noexcept { return _hideFlags; }
  void SetHideFlags(engine::HideFlags flags) { _hideFlags = flags; }

  // --- components ---
  template <class T>
  T& Add() {
    return *static_cast<T*>(TypeInfoOf<T>().From(&Add(TypeInfoOf<T>())));
  }
  // Adds missing companions first, then wakes and enables it. A class that allows one for each object throws
  // InvalidOperationError for the second.
  Component& Add(const TypeInfo& type);
  const std::vector<Component*>& Components() const noexcept { return _components; }

  // Look-ups by class, base or interface: on this object, in its tree (itself first, depth first), among its parents
  // (itself first). Inactive objects are left out of trees unless asked for.
  template <class T>
  Ref<T> Get() const {
    for (Component* component : _components) {
      if (T* found = dynamic_cast<T*>(component)) return Ref<T>(found);
    }
    return {};
  }
  template <class T>
  std::vector<Ref<T>> GetAll() const {
    std::vector<Ref<T>> all;
    Collect<T>(all);
    return all;
  }
  template <class T>
  Ref<T> GetInChildren(bool inactive = false) const {
    if (inactive || _active) {
      if (Ref<T> found = Get<T>()) return found;
    }
    for (engine::Transform* child : _transform->Children()) {
      if (Ref<T> found = child->Owner().template GetInChildren<T>(inactive)) return found;
    }
    return {};
  }
  template <class T>
  std::vector<Ref<T>> GetAllInChildren(bool inactive = false) const {
    std::vector<Ref<T>> all;
    CollectInChildren<T>(all, inactive);
    return all;
  }
  template <class T>
  Ref<T> GetInParents() const {
    for (engine::Transform* at = _transform; at != nullptr; at = at->Parent()) {
      if (Ref<T> found = at->Owner().template Get<T>()) return found;
    }
    return {};
  }
  template <class T>
  std::vector<Ref<T>> GetAllInParents() const {
    std::vector<Ref<T>> all;
    for (engine::Transform* at = _transform; at != nullptr; at = at->Parent()) at->Owner().template Collect<T>(all);
    return all;
  }

  // This object and all below it, each before its children.
  void ForEachInTree(const std::function<void(SceneObject&)>& function);

 private:
  friend class Component;
  friend class Transform;
  friend class SceneWorld;
  SceneObject() = default;
  ~SceneObject() override = default;

  static Component* InstantiateComponent(const Component& original, engine::Transform* parent, bool keepWorldPose);
  template <class T>
  void Collect(std::vector<Ref<T>>& all) const {
    for (Component* component : _components) {
      if (T* found = dynamic_cast<T*>(component)) all.push_back(Ref<T>(found));
    }
  }
  template <class T>
  void CollectInChildren(std::vector<Ref<T>>& all, bool inactive) const {
    if (inactive || _active) Collect<T>(all);
    for (engine::Transform* child : _transform->Children()) {
      child->Owner().template CollectInChildren<T>(all, inactive);
    }
  }

  engine::Transform* _transform = nullptr;
  std::vector<Component*> _components;  // the transform first
  engine::Scene* _scene = nullptr;      // of a root
  bool _activeSelf = true, _active = false, _dying = false, _ending = false;
  int _layer = 0;
  engine::HideFlags _hideFlags = engine::HideFlags::None;
  std::string _tag;
};

// Asks for the end of an object with its tree, or of one component. It takes effect in the destruction step of the
// frame in which the delay (seconds of game time) is over; absent ones are no matter.
void Destroy(const Ref<SceneObject>& object, float delay = 0);
void Destroy(const Ref<Component>& component, float delay = 0);
// At once, in this call.
void DestroyNow(const Ref<SceneObject>& object);
void DestroyNow(const Ref<Component>& component);

template <class T>
Ref<T> Component::Get() const {
  return Owner().Get<T>();
}
template <class T>
Ref<T> Component::GetInChildren(bool inactive) const {
  return Owner().GetInChildren<T>(inactive);
}
template <class T>
Ref<T> Component::GetInParents() const {
  return Owner().GetInParents<T>();
}

}  // namespace engine
