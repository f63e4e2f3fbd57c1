#pragma once

#include <cmath>
#include <functional>
#include <limits>
#include <string_view>
#include <vector>

#include "engine/scene/Transform.h"
#include "engine/types/Enum.h"

namespace Zelkor::Extensions {

// Whether all of something shows within a size, or it fills the size.
ENGINE_ENUM(RESCALE_MODE, FIT, COVER);

namespace TransformUtils {

using engine::RectTransform, engine::Transform, engine::Vector2, engine::Vector3;

constexpr Vector3 To3(Vector2 vector, float z = 0) { return {vector, z}; }
constexpr Vector2 To2(Vector3 vector) { return vector.XY(); }
inline Vector3 ToVector(engine::Quaternion rotation) { return rotation.ToEuler(); }
inline engine::Quaternion ToQuaternion(Vector3 degrees) { return engine::Quaternion::FromEuler(degrees); }
inline float ToAngle(Vector2 vector) { return std::atan2(vector.y, vector.x) * engine::kDegrees; }

// To the origin of the world, unturned and in its own size.
void Reset(Transform& transform);
// Takes over the place in the world and the local scale.
void ApplyFrom(Transform& dst, const Transform& src);

// These replace the numbers that are given and keep the others.
inline constexpr float kKept = std::numeric_limits<float>::quiet_NaN();
void SetPosition(Transform& transform, float x = kKept, float y = kKept, float z = kKept);
void SetLocalPosition(Transform& transform, float x = kKept, float y = kKept, float z = kKept);
void SetRotation(Transform& transform, float x = kKept, float y = kKept, float z = kKept);  // degrees
void SetLocalRotation(Transform& transform, float x = kKept, float y = kKept, float z = kKept);
void SetScale(Transform& transform, float x = kKept, float y = kKept, float z = kKept);
inline void SetScaleX(Transform& transform, float x) { SetScale(transform, x); }
inline void SetScaleY(Transform& transform, float y) { SetScale(transform, kKept, y); }
inline void SetScaleZ(Transform& transform, float z) { SetScale(transform, kKept, kKept, z); }
inline void SetAllScale(Transform& transform, float s) { transform.SetLocalScale(engine::kOne * s); }

// The direct children that there are now, whatever the action does to them.
void ForAllChildren(const Transform& transform, const std::function<void(Transform&)>& action);
void DestroyAllChildren(const Transform& transform);

// The transform itself, else a direct child, else the first one further below; none when nothing has the name.
Transform* FindChildWithName(Transform& transform, std::string_view name);
// All in the tree, each before its children.
std::vector<Transform*> FindChildrenWithName(Transform& transform, std::string_view name);

// In a box around the origin.
Vector3 RandomPointInside(Vector3 size);
// Keeps the proportions. A rectangle without a size keeps that too.
void Rescale(RectTransform& rect, int width, int height, RESCALE_MODE rescaleMode = RESCALE_MODE::FIT);

}  // namespace TransformUtils

}  // namespace Zelkor::Extensions
