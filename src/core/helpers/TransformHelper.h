#pragma once

#include <vector>

#include "engine/scene/SceneObject.h"

namespace vantor {

// To the origin, unturned and in its own size: of its parent, or of the world.
void ResetLocalTransform(engine::Transform& transform);
void ResetTransform(engine::Transform& transform);
// An interface element goes to its anchors. Nothing happens to anything else.
void ResetRectTransform(engine::Transform& transform);
// Fills the parent, if there is one.
void StretchToParent(const engine::Ref<engine::RectTransform>& rectTransform);

// Also of itself; false when one of them is absent.
inline bool IsChildOfRecursively(const engine::Ref<engine::Transform>& transform,
                                 const engine::Ref<engine::Transform>& parent) {
  return transform && parent && transform->IsChildOf(*parent);
}

// Fills the list with the topmost components of a class in each branch, the object itself included. Nothing below one
// that was found is looked at.
template <class T>
void GetDirectComponentsInChildren(const engine::SceneObject& object, std::vector<engine::Ref<T>>& components) {
  components.clear();
  const auto visit = [&](const auto& self, const engine::SceneObject& at) -> void {
    if (engine::Ref<T> found = at.Get<T>()) return components.push_back(std::move(found));
    for (const engine::Transform* child : at.Transform().Children()) self(self, child->Owner());
  };
  visit(visit, object);
}

// A mark that scenes may put on an object.
class RecordableCursor : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder& type);
};

}  // namespace vantor
