#pragma once

#include <functional>
#include <string>
#include <vector>

#include "engine/scene/SceneObject.h"

namespace vantor {

inline bool IsDestroyed(const engine::Ref<engine::SceneObject>& object) { return !object; }
std::vector<engine::Ref<engine::SceneObject>> GetChildren(const engine::SceneObject& object);
// The object and all below it.
void SetLayerToAllChildren(engine::SceneObject& object, int layerNumber);
// Nothing happens when it is so already, or without an object.
void SetActiveIfNeeded(const engine::Ref<engine::SceneObject>& object, bool active);
// False for the trees of templates, and for objects that tools hide from people.
bool IsSceneObject(const engine::Ref<engine::SceneObject>& object);
inline engine::Ref<engine::RectTransform> GetRectTransform(const engine::SceneObject& object) {
  return object.RectTransform();
}
// "Root/Panel/Title"
std::string GetHierarchyName(const engine::SceneObject& object);

// Of a scene object, or beside a component.
template <class T, class Where>
bool HasComponent(const Where& where) {
  return static_cast<bool>(where.template Get<T>());
}

inline bool IsDestroyed(const engine::Ref<engine::Component>& component) { return !component; }
// In seconds; at once without a delay. Nothing happens when the component goes, or is switched off, before.
void ExecuteWithDelay(engine::Component& component, float delay, std::function<void()> action,
                      bool usesRealTime = false);
// Once the condition holds, which may be at once; it is tested in each frame. The component may end the wait as above.
void ExecuteWhen(engine::Component& component, std::function<bool()> conditionFunc, std::function<void()> action);
inline void ForceDestroy(const engine::Ref<engine::SceneObject>& gameObject) { engine::Destroy(gameObject); }
inline engine::Ref<engine::RectTransform> GetRectTransform(const engine::Component& component) {
  return component.RectTransform();
}
// In the world. Throws InvalidCastError for what is no interface element.
engine::Vector3 GetCenter(const engine::Component& component);

}  // namespace vantor
