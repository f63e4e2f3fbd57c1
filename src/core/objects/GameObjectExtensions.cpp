/*
 * Helpers for the tree of scene objects and for work that a component starts and leaves to run.
 * The tree helpers walk the transforms, which hold the links between parents and children. The
 * delayed calls run as routines of the component, which is what ends them along with it.
 */
#include "core/objects/GameObjectExtensions.h"

#include "core/objects/RectTransformExtensions.h"

using namespace engine;

namespace vantor {

std::vector<Ref<SceneObject>> GetChildren(const SceneObject& object) {
  std::vector<Ref<SceneObject>> children;
  // Direct children only. The result is a list of its own, so the caller may move or destroy
  // children while going through it.
  for (const engine::Transform* child : object.Transform().Children()) children.emplace_back(&child->Owner());
  return children;
}

void SetLayerToAllChildren(SceneObject& object, int layerNumber) {
  object.ForEachInTree([layerNumber](SceneObject& each) { each.SetLayer(layerNumber); });
}

void SetActiveIfNeeded(const Ref<SceneObject>& object, bool active) {
  // Compares the object's own switch: one that is on beneath an inactive parent counts as active
  // and is left alone.
  if (object && object->IsActiveSelf() != active) object->SetActive(active);
}

bool IsSceneObject(const Ref<SceneObject>& object) {
  constexpr auto kHidden =
      static_cast<engine::HideFlags>(61);  // from people, from their changes and from what is saved
  // Both values are compared as a whole and not bit by bit, so an object with another mix of flags
  // still counts.
  return object && object->Scene() && object->HideFlags() != engine::HideFlags::NotEditable &&
         object->HideFlags() != kHidden;
}

std::string GetHierarchyName(const SceneObject& object) {
  const engine::Transform* parent = object.Transform().Parent();
  // Climbs until a transform has no parent; the root gives its bare name, and each level on the
  // way back adds a slash and its own.
  return parent != nullptr ? GetHierarchyName(parent->Owner()) + "/" + object.Name() : object.Name();
}

namespace {

// The action is taken by value, as it must live in the coroutine's frame after the caller has
// returned. With a delay of zero or less there is no wait at all.
engine::Task<> RunAfter(float delay, std::function<void()> action, bool usesRealTime) {
  if (delay > 0) co_await engine::TimedAwaiter(delay, usesRealTime);
  action();
}

engine::Task<> RunWhen(std::function<bool()> condition, std::function<void()> action) {
  co_await engine::Until(std::move(condition));
  action();
}

}  // namespace

void ExecuteWithDelay(Component& component, float delay, std::function<void()> action, bool usesRealTime) {
  // Nobody awaits the routine, so its task is let go here.
  component.StartRoutine(RunAfter, delay, std::move(action), usesRealTime).Forget();
}

void ExecuteWhen(Component& component, std::function<bool()> conditionFunc, std::function<void()> action) {
  component.StartRoutine(RunWhen, std::move(conditionFunc), std::move(action)).Forget();
}

engine::Vector3 GetCenter(const Component& component) {
  // Calls the overload for a RectTransform, not this function again.
  if (const auto rect = component.RectTransform()) return GetCenter(*rect);
  throw engine::InvalidCastError("MonoBehaviour with name '" + component.Name() +
                                 "' doesn't have a RectTransform component");
}

}  // namespace vantor
