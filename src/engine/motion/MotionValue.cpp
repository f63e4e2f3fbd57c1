/*
 * Mixes and adds values of any kind without knowing their C++ type. Whole numbers take the same
 * path as doubles, so 0 to 5 at 0.5 stays 2.5 here and is rounded only in FromMotion.
 */
#include "engine/motion/MotionValue.h"

#include <algorithm>

namespace engine {

namespace {

// Slerp goes on beyond both ends.
Quaternion Turn(Quaternion from, Quaternion to, float t) {
  if (t >= 0 && t <= 1) return Slerp(from, to, t);
  Quaternion way = from.Inverse() * to;
  // A quaternion and its negative are the same rotation; a positive w picks the shorter way.
  if (way.w < 0) way = {-way.x, -way.y, -way.z, -way.w};
  // Rounding can lift w above 1, where acos gives no number. A way of 90 degrees at t = 1.5 turns
  // by 135.
  const float angle = 2 * std::acos(std::min(1.0f, way.w)) * kDegrees;
  return from * Quaternion::FromAxis({way.x, way.y, way.z}, angle * t);
}

}  // namespace

MotionValue Mix(MotionKind kind, const MotionValue& from, const MotionValue& to, float t) {
  // The sum below could miss the end by a rounding error.
  if (t == 1) return to;  // exactly
  MotionValue result;
  if (kind == MotionKind::Floats) {
    for (int i = 0; i < 4; ++i) result.floats[i] = from.floats[i] + (to.floats[i] - from.floats[i]) * t;
  } else if (kind == MotionKind::Rotation) {
    return ToMotion(Turn(FromMotion<Quaternion>(from), FromMotion<Quaternion>(to), t));
  } else {
    result.number = from.number + (to.number - from.number) * static_cast<double>(t);
  }
  return result;
}

MotionValue Add(MotionKind kind, const MotionValue& value, const MotionValue& change) {
  MotionValue result;
  if (kind == MotionKind::Floats) {
    for (int i = 0; i < 4; ++i) result.floats[i] = value.floats[i] + change.floats[i];
  } else if (kind == MotionKind::Rotation) {
    // The change goes on the right, as the way does in Turn: it is applied in the axes of the
    // value itself.
    return ToMotion(FromMotion<Quaternion>(value) * FromMotion<Quaternion>(change));
  } else {
    result.number = value.number + change.number;
  }
  return result;
}

}  // namespace engine
