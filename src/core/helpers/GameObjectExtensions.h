#pragma once

#include <functional>
#include <string>
#include <vector>

#include "engine/scene/SceneObject.h"

namespace Zelkor::Extensions {

namespace GameObjectExtensions {

using engine::Ref, engine::SceneObject;

inline bool IsDestroyed(const Ref<SceneObject>& object) { return !object; }
std::vector<Ref<SceneObject>> GetChildren(const SceneObject& object);
// The object and all below it.
void SetLayerToAllChildren(SceneObject& object, int layerNumber);
// Nothing happens when it is so already, or without an object.
void SetActiveIfNeeded(const Ref<SceneObject>& object, bool active);
// False for the trees of templates, and for objects that tools hide from people.
bool IsSceneObject(const Ref<SceneObject>& object);
inline Ref<engine::RectTransform> GetRectTransform(const SceneObject& object) { return object.RectTransform(); }
// "Root/Panel/Title"
std::string GetHierarchyName(const SceneObject& object);

}  // namespace GameObjectExtensions

namespace GameObjectUtils {

// Of a scene object, or beside a component.
template <class T, class Where>
bool HasComponent(const Where& where) {
  return static_cast<bool>(where.template Get<T>());
}

}  // namespace GameObjectUtils

namespace MonoBehaviourExtensions {

using engine::Component, engine::Ref;

inline bool IsDestroyed(const Ref<Component>& component) { return !component; }
// In seconds; at once without a delay. Nothing happens when the component goes, or is switched off, before.
void ExecuteWithDelay(Component& component, float delay, std::function<void()> action, bool usesRealTime = false);
// Once the condition holds, which may be at once; it is tested in each frame. The component may end the wait as above.
void ExecuteWhen(Component& component, std::function<bool()> conditionFunc, std::function<void()> action);
inline void ForceDestroy(const Ref<engine::SceneObject>& gameObject) { engine::Destroy(gameObject); }
inline Ref<engine::RectTransform> GetRectTransform(const Component& component) { return component.RectTransform(); }
// In the world. Throws InvalidCastError for what is no interface element.
engine::Vector3 GetCenter(const Component& component);

}  // namespace MonoBehaviourExtensions

}  // namespace Zelkor::Extensions
