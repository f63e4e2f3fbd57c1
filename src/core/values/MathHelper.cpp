/*
 * Converts numbers to int without overflow and moves rotations and colours through time.
 * Integration and damping treat a rotation as four plain numbers, which takes it off unit length,
 * so Unit brings it back. AngVelToDeriv feeds IntegrateRotation, and DerivToAngVel undoes it for a
 * unit rotation. The damping overloads keep their speed in the caller's reference argument.
 */
#include "core/values/MathHelper.h"

#include "engine/base/App.h"

using namespace engine;

namespace vantor {

namespace {

constexpr Quaternion Scaled(Quaternion q, float s) { return {q.x * s, q.y * s, q.z * s, q.w * s}; }
constexpr Quaternion Sum(Quaternion a, Quaternion b) { return {a.x + b.x, a.y + b.y, a.z + b.z, a.w + b.w}; }
constexpr float Dot(Quaternion a, Quaternion b) { return a.x * b.x + a.y * b.y + a.z * b.z + a.w * b.w; }

// All zero without a length, where a rotation would be the identity.
Quaternion Unit(Quaternion q) {
  const float length = std::sqrt(Dot(q, q));
  return length > 0.00001f ? Scaled(q, 1 / length) : Quaternion{0, 0, 0, 0};
}

}  // namespace

int TruncateToInt(double value) {
  // The clamp comes before the cast, because casting a double outside the range of int is
  // undefined: 3e9 ends as 2147483647.
  return std::isnan(value) ? 0 : static_cast<int>(std::clamp(value, -2147483648.0, 2147483647.0));
}
int RoundToInt(double value) { return TruncateToInt(std::nearbyint(value)); }
int CeilToInt(float value) { return TruncateToInt(std::ceil(double{value})); }

Quaternion AngVelToDeriv(Quaternion current, Vector3 angVel) {
  return Scaled(Quaternion{angVel.x, angVel.y, angVel.z, 0} * current, 0.5f);
}

Vector3 DerivToAngVel(Quaternion current, Quaternion deriv) {
  const Quaternion rest = deriv * current.Inverse();
  return Vector3(rest.x, rest.y, rest.z) * 2;
}

Quaternion IntegrateRotation(Quaternion rotation, Vector3 angularVelocity, float deltaTime) {
  if (deltaTime < kEpsilon) return rotation;
  return Unit(Sum(rotation, Scaled(AngVelToDeriv(rotation, angularVelocity), deltaTime)));
}

Quaternion RotateTowards(Quaternion from, Quaternion to, float degrees) {
  const float angle = Angle(from, to);
  // Turning by 30 of 90 degrees slerps by a third. Equal rotations take the first branch, so with
  // a limit of 0 or more nothing is divided by zero.
  return angle <= degrees ? to : Slerp(from, to, degrees / angle);
}

float AngleBetween(Vector3 a, Vector3 b) {
  const float lengths = std::sqrt(a.SquaredLength() * b.SquaredLength());
  // Rounding can push the cosine just past 1, where acos would give NaN.
  return lengths < 1e-15f ? 0 : std::acos(std::clamp(Dot(a, b) / lengths, -1.f, 1.f)) * kDegrees;
}

Quaternion SmoothDamp(Quaternion rot, Quaternion target, Quaternion& deriv, float time, float dt) {
  if (engine::Time().delta < kEpsilon) return rot;
  // A quaternion and its negative are the same rotation, so the sign nearer to rot is chosen.
  if (Dot(rot, target) <= 0) target = Scaled(target, -1);
  const Quaternion result = Unit(
      {engine::SmoothDamp(rot.x, target.x, deriv.x, time, dt), engine::SmoothDamp(rot.y, target.y, deriv.y, time, dt),
       engine::SmoothDamp(rot.z, target.z, deriv.z, time, dt), engine::SmoothDamp(rot.w, target.w, deriv.w, time, dt)});
  const float length = Dot(result, result);
  // Takes out the part of the speed along the result, which would only change its length. The
  // check covers the all-zero result of Unit.
  if (length > 0) deriv = Sum(deriv, Scaled(result, -Dot(deriv, result) / length));
  return result;
}

engine::Color SmoothDamp(Color current, Color target, Color& velocity, float smoothTime, float deltaTime) {
  return {engine::SmoothDamp(current.r, target.r, velocity.r, smoothTime, deltaTime),
          engine::SmoothDamp(current.g, target.g, velocity.g, smoothTime, deltaTime),
          engine::SmoothDamp(current.b, target.b, velocity.b, smoothTime, deltaTime),
          engine::SmoothDamp(current.a, target.a, velocity.a, smoothTime, deltaTime)};
}

}  // namespace vantor
