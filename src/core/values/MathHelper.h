#pragma once

#include <algorithm>
#include <cstdint>
#include <limits>

#include "engine/base/Math.h"

namespace Game::Core::Helpers {

namespace MathHelper {

using engine::Vector2, engine::Vector3, engine::Vector4;

// An index as people count, and back.
constexpr int ToHumanReadable(int value) { return value + 1; }
constexpr int FromHumanReadable(int value) { return value - 1; }
constexpr float FractionToPercentage(float value) { return value * 100; }
constexpr float PercentageToFraction(float value) { return value / 100; }
constexpr float TakePercentage(float value, float percentage) { return value * percentage / 100; }

// Places on the ground.
constexpr Vector2 XZ(Vector3 vector) { return {vector.x, vector.z}; }
constexpr Vector3 FromXZ(Vector2 vector, float y = 0) { return {vector.x, y, vector.y}; }

constexpr Vector3 WithX(Vector3 vector, float x) { return {x, vector.y, vector.z}; }
constexpr Vector3 WithY(Vector3 vector, float y) { return {vector.x, y, vector.z}; }
constexpr Vector3 WithZ(Vector3 vector, float z) { return {vector.x, vector.y, z}; }
constexpr Vector2 WithX(Vector2 vector, float x) { return {x, vector.y}; }
constexpr Vector2 WithY(Vector2 vector, float y) { return {vector.x, y}; }

constexpr float SqrDistance(Vector3 a, Vector3 b) { return (a - b).SquaredLength(); }
constexpr float SqrDistance(Vector2 a, Vector2 b) { return (a - b).SquaredLength(); }

inline constexpr float kEpsilon = std::numeric_limits<float>::denorm_min();
constexpr float FastAbs(float value) { return value < 0 ? -value : value; }
constexpr bool FastApproximately(float a, float b) {
  return FastAbs(b - a) < std::max(0.000001f * std::max(FastAbs(a), FastAbs(b)), 8 * kEpsilon);
}
constexpr bool FastApproximately(Vector3 a, Vector3 b) {
  return FastApproximately(a.x, b.x) && FastApproximately(a.y, b.y) && FastApproximately(a.z, b.z);
}
constexpr bool FastApproximately(Vector4 a, Vector4 b) {
  return FastApproximately(Vector3(a.x, a.y, a.z), Vector3(b.x, b.y, b.z)) && FastApproximately(a.w, b.w);
}
constexpr bool FastApproximately(engine::Quaternion a, engine::Quaternion b) {
  return FastApproximately(Vector4(a.x, a.y, a.z, a.w), Vector4(b.x, b.y, b.z, b.w));
}
constexpr bool FastApproximately(const engine::Matrix4& a, const engine::Matrix4& b) {
  return std::equal(&a.m[0][0], &a.m[0][0] + 16, &b.m[0][0], [](float x, float y) { return FastApproximately(x, y); });
}

constexpr int FastHashSetCombine(int hash1, int hash2) {
  return static_cast<int>(static_cast<uint32_t>(hash1) * 397 ^ static_cast<uint32_t>(hash2));
}

}  // namespace MathHelper

namespace QuaternionHelper {

using engine::Quaternion, engine::Vector3;

// How fast the components of a rotation change at an angular velocity in radians a second, and back.
Quaternion AngVelToDeriv(Quaternion current, Vector3 angVel);
Vector3 DerivToAngVel(Quaternion current, Quaternion deriv);
Quaternion IntegrateRotation(Quaternion rotation, Vector3 angularVelocity, float deltaTime);
// A step towards the target by the shorter way. The caller keeps the derivative from step to step; nothing moves while
// the game's time stands still.
Quaternion SmoothDamp(Quaternion rot, Quaternion target, Quaternion& deriv, float time, float dt);

}  // namespace QuaternionHelper

namespace ColorHelper {

using engine::Color, engine::Vector3, engine::Vector4;

constexpr Color WithAlpha(Color color, float alpha) { return color.WithAlpha(alpha); }
constexpr Color WithR(Color color, float r) { return {r, color.g, color.b, color.a}; }
constexpr Color WithG(Color color, float g) { return {color.r, g, color.b, color.a}; }
constexpr Color WithB(Color color, float b) { return {color.r, color.g, b, color.a}; }
constexpr Color Transparent(Color color) { return color.WithAlpha(0); }
constexpr Color Opaque(Color color) { return color.WithAlpha(1); }
constexpr Vector3 ToVector3(Color color) { return {color.r, color.g, color.b}; }
constexpr Vector4 ToVector4(Color color) { return {color.r, color.g, color.b, color.a}; }
constexpr Color ToColor(Vector3 vector) { return {vector.x, vector.y, vector.z}; }
constexpr Color ToColor(Vector4 vector) { return {vector.x, vector.y, vector.z, vector.w}; }
Color SmoothDamp(Color current, Color target, Color& velocity, float smoothTime, float deltaTime);

}  // namespace ColorHelper

}  // namespace Game::Core::Helpers
