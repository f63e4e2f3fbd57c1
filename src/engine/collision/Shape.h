#pragma once

#include <optional>

#include "engine/base/Math.h"

namespace engine {

// Where a ray enters something.
struct SurfaceHit {
  float distance = 0;
  Vector3 normal;  // of unit length, outwards
};

// A ball, a capsule or a box anywhere in the world: everything within `radius` of the points
// center + a * edges[0] + b * edges[1] + c * edges[2], where the factors run from -1 to 1. Edges of a skewed box stand
// at any angle.
struct Shape {
  Vector3 center;
  Vector3 edges[3];
  int edgeCount = 0;  // 0, 1 or 3
  float radius = 0;

  engine::Bounds Bounds() const;
  Vector3 ClosestPoint(Vector3 point) const;  // the point itself when it is inside
  // With a direction of unit length. None when it begins inside.
  std::optional<SurfaceHit> Cast(const Ray& ray, float limit) const;
};

struct Triangle {
  Vector3 corners[3];

  Vector3 ClosestPoint(Vector3 point) const;
};

inline constexpr float kNeverTouches = 2;
// Which part of its way, from 0 to 1, a shape has gone when it first comes within `reach` of another one; 0 when it
// begins there.
float TimeOfTouch(const Shape& moving, Vector3 way, const Shape& other, float reach = 0);
float TimeOfTouch(const Shape& moving, Vector3 way, const Triangle& other, float reach = 0);

}  // namespace engine
