#pragma once

#include <cmath>
#include <functional>
#include <limits>
#include <string_view>
#include <vector>

#include "engine/scene/SceneObject.h"
#include "engine/types/Enum.h"

namespace vantor {

// Whether all of something shows within a size, or it fills the size.
ENGINE_ENUM(RESCALE_MODE, FIT, COVER);

constexpr engine::Vector3 To3(engine::Vector2 vector, float z = 0) { return {vector, z}; }
constexpr engine::Vector2 To2(engine::Vector3 vector) { return vector.XY(); }
inline engine::Vector3 ToVector(engine::Quaternion rotation) { return rotation.ToEuler(); }
inline engine::Quaternion ToQuaternion(engine::Vector3 degrees) { return engine::Quaternion::FromEuler(degrees); }
inline float ToAngle(engine::Vector2 vector) { return std::atan2(vector.y, vector.x) * engine::kDegrees; }

// Takes over the place in the world and the local scale.
void ApplyFrom(engine::Transform& dst, const engine::Transform& src);

// These replace the numbers that are given and keep the others.
inline constexpr float kKept = std::numeric_limits<float>::quiet_NaN();
void SetPosition(engine::Transform& transform, float x = kKept, float y = kKept, float z = kKept);
void SetLocalPosition(engine::Transform& transform, float x = kKept, float y = kKept, float z = kKept);
void SetRotation(engine::Transform& transform, float x = kKept, float y = kKept, float z = kKept);  // degrees
void SetLocalRotation(engine::Transform& transform, float x = kKept, float y = kKept, float z = kKept);
void SetScale(engine::Transform& transform, float x = kKept, float y = kKept, float z = kKept);
inline void SetScaleX(engine::Transform& transform, float x) { SetScale(transform, x); }
inline void SetScaleY(engine::Transform& transform, float y) { SetScale(transform, kKept, y); }
inline void SetScaleZ(engine::Transform& transform, float z) { SetScale(transform, kKept, kKept, z); }
inline void SetAllScale(engine::Transform& transform, float s) { transform.SetLocalScale(engine::kOne * s); }

// The direct children that there are now, whatever the action does to them.
void ForAllChildren(const engine::Transform& transform, const std::function<void(engine::Transform&)>& action);
void DestroyAllChildren(const engine::Transform& transform);

// The transform itself, else a direct child, else the first one further below; none when nothing has the name.
engine::Transform* FindChildWithName(engine::Transform& transform, std::string_view name);
// All in the tree, each before its children.
std::vector<engine::Transform*> FindChildrenWithName(engine::Transform& transform, std::string_view name);

// In a box around the origin.
engine::Vector3 RandomPointInside(engine::Vector3 size);
// Keeps the proportions. A rectangle without a size keeps that too.
void Rescale(engine::RectTransform& rect, int width, int height, RESCALE_MODE rescaleMode = RESCALE_MODE::FIT);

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

}  // namespace vantor
