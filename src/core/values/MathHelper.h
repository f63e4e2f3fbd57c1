#pragma once

#include <algorithm>
#include <cstdint>
#include <limits>

#include "engine/base/Math.h"

namespace vantor {

// An index as people count, and back.
constexpr int ToHumanReadable(int value) { return value + 1; }
constexpr int FromHumanReadable(int value) { return value - 1; }
constexpr float FractionToPercentage(float value) { return value * 100; }
constexpr float PercentageToFraction(float value) { return value / 100; }
constexpr float TakePercentage(float value, float percentage) { return value * percentage / 100; }

// Stops at the ends of the range.
constexpr int ClampToInt(int64_t value) {
  return static_cast<int>(std::clamp<int64_t>(value, std::numeric_limits<int>::min(), std::numeric_limits<int>::max()));
}
constexpr int AddSaturated(int a, int b) { return ClampToInt(int64_t{a} + b); }
// These give 0 for what isn't a number.
int TruncateToInt(double value);
int RoundToInt(double value);  // halves to even
int CeilToInt(float value);

// Places on the ground.
constexpr engine::Vector2 XZ(engine::Vector3 vector) { return {vector.x, vector.z}; }
constexpr engine::Vector3 FromXZ(engine::Vector2 vector, float y = 0) { return {vector.x, y, vector.y}; }

constexpr engine::Vector3 WithX(engine::Vector3 vector, float x) { return {x, vector.y, vector.z}; }
constexpr engine::Vector3 WithY(engine::Vector3 vector, float y) { return {vector.x, y, vector.z}; }
constexpr engine::Vector3 WithZ(engine::Vector3 vector, float z) { return {vector.x, vector.y, z}; }
constexpr engine::Vector2 WithX(engine::Vector2 vector, float x) { return {x, vector.y}; }
constexpr engine::Vector2 WithY(engine::Vector2 vector, float y) { return {vector.x, y}; }

constexpr float SqrDistance(engine::Vector3 a, engine::Vector3 b) { return (a - b).SquaredLength(); }
constexpr float SqrDistance(engine::Vector2 a, engine::Vector2 b) { return (a - b).SquaredLength(); }

inline constexpr float kEpsilon = std::numeric_limits<float>::denorm_min();
constexpr float FastAbs(float value) { return value < 0 ? -value : value; }
constexpr bool FastApproximately(float a, float b) {
  return FastAbs(b - a) < std::max(0.000001f * std::max(FastAbs(a), FastAbs(b)), 8 * kEpsilon);
}
constexpr bool FastApproximately(engine::Vector3 a, engine::Vector3 b) {
  return FastApproximately(a.x, b.x) && FastApproximately(a.y, b.y) && FastApproximately(a.z, b.z);
}
constexpr bool FastApproximately(engine::Vector4 a, engine::Vector4 b) {
  return FastApproximately(engine::Vector3(a.x, a.y, a.z), engine::Vector3(b.x, b.y, b.z)) &&
         FastApproximately(a.w, b.w);
}
constexpr bool FastApproximately(engine::Quaternion a, engine::Quaternion b) {
  return FastApproximately(engine::Vector4(a.x, a.y, a.z, a.w), engine::Vector4(b.x, b.y, b.z, b.w));
}
constexpr bool FastApproximately(const engine::Matrix4& a, const engine::Matrix4& b) {
  return std::equal(&a.m[0][0], &a.m[0][0] + 16, &b.m[0][0], [](float x, float y) { return FastApproximately(x, y); });
}

constexpr int FastHashSetCombine(int hash1, int hash2) {
  return static_cast<int>(static_cast<uint32_t>(hash1) * 397 ^ static_cast<uint32_t>(hash2));
}

// How fast the components of a rotation change at an angular velocity in radians a second, and back.
engine::Quaternion AngVelToDeriv(engine::Quaternion current, engine::Vector3 angVel);
engine::Vector3 DerivToAngVel(engine::Quaternion current, engine::Quaternion deriv);
engine::Quaternion IntegrateRotation(engine::Quaternion rotation, engine::Vector3 angularVelocity, float deltaTime);
// Turns by so many degrees at most.
engine::Quaternion RotateTowards(engine::Quaternion from, engine::Quaternion to, float degrees);
// Degrees in [0, 180] between two directions; 0 when one has no length.
float AngleBetween(engine::Vector3 a, engine::Vector3 b);
// A step towards the target by the shorter way. The caller keeps the derivative from step to step; nothing moves while
// the game's time stands still.
engine::Quaternion SmoothDamp(engine::Quaternion rot, engine::Quaternion target, engine::Quaternion& deriv, float time,
                              float dt);

constexpr engine::Color WithR(engine::Color color, float r) { return {r, color.g, color.b, color.a}; }
constexpr engine::Color WithG(engine::Color color, float g) { return {color.r, g, color.b, color.a}; }
constexpr engine::Color WithB(engine::Color color, float b) { return {color.r, color.g, b, color.a}; }
constexpr engine::Color Transparent(engine::Color color) { return color.WithAlpha(0); }
constexpr engine::Color Opaque(engine::Color color) { return color.WithAlpha(1); }
constexpr engine::Vector3 ToVector3(engine::Color color) { return {color.r, color.g, color.b}; }
constexpr engine::Vector4 ToVector4(engine::Color color) { return {color.r, color.g, color.b, color.a}; }
constexpr engine::Color ToColor(engine::Vector3 vector) { return {vector.x, vector.y, vector.z}; }
constexpr engine::Color ToColor(engine::Vector4 vector) { return {vector.x, vector.y, vector.z, vector.w}; }
engine::Color SmoothDamp(engine::Color current, engine::Color target, engine::Color& velocity, float smoothTime,
                         float deltaTime);

}  // namespace vantor
