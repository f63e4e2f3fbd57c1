/*
 * Answers closest points, ray hits and times of touch for balls, capsules, boxes and triangles.
 * Two convex sets touch when the set of their differences contains the origin, so both TimeOfTouch
 * functions describe that set by its farthest point in a direction and hand it to TimeToOrigin.
 * That one moves the set in steps and asks FindGap for a separating plane at each, which FindGap
 * finds by narrowing a Simplex towards the origin. Radii stay out of the sets and are added to the
 * reach. Ray casts take another path and solve the shapes directly.
 */
#include "engine/collision/Shape.h"

#include <algorithm>

namespace engine {

namespace {

constexpr float kTouch = 5e-4f;  // nearer than that is contact
constexpr int kMostRounds = 32;

// Up to four points of a convex set. Finds the nearest point to the origin between them, and forgets those that it
// doesn't lie between.
class Simplex {
 public:
  bool Has(Vector3 point) const { return std::find(_points, _points + _count, point) != _points + _count; }
  void Add(Vector3 point) { _points[_count++] = point; }
  bool IsAround() const { return _count == 4; }  // the origin

  // Drops the points it doesn't need, which makes room for the next Add. Four points stay when the
  // origin is inside, so IsAround has a meaning only after this call.
  Vector3 Nearest() {
    switch (_count) {
      case 1:
        return _points[0];
      case 2:
        return OnSegment();
      case 3:
        return OnTriangle();
      default:
        return InTetrahedron();
    }
  }

 private:
  Vector3 Keep(int a) {
    _points[0] = _points[a];
    _count = 1;
    return _points[0];
  }
  Vector3 Keep(int a, int b, float part) {
    // Copies, because Keep(1, 2) writes over slot 1 while the result still needs the old point.
    const Vector3 from = _points[a], to = _points[b];
    _points[0] = from;
    _points[1] = to;
    _count = 2;
    return from + (to - from) * part;
  }

  // From (-1, 1, 0) to (3, 1, 0) part is 4 and whole is 16, so the result lies a quarter of the
  // way along, at (0, 1, 0). Two equal points give part 0 and return before the division.
  Vector3 OnSegment() {
    const Vector3 along = _points[1] - _points[0];
    const float part = -Dot(_points[0], along), whole = along.SquaredLength();
    if (part <= 0) return Keep(0);
    return part < whole ? Keep(0, 1, part / whole) : Keep(1);
  }

  // Tries corners and edges in turn and forgets the points that the nearest one doesn't depend on.
  // All three stay when it lies within the face.
  Vector3 OnTriangle() {
    const Vector3 a = _points[0], b = _points[1], c = _points[2], ab = b - a, ac = c - a;
    const float a1 = -Dot(ab, a), a2 = -Dot(ac, a);
    if (a1 <= 0 && a2 <= 0) return Keep(0);
    const float b1 = -Dot(ab, b), b2 = -Dot(ac, b);
    if (b1 >= 0 && b2 <= b1) return Keep(1);
    const float partC = a1 * b2 - b1 * a2;
    if (partC <= 0 && a1 >= 0 && b1 <= 0) return Keep(0, 1, a1 / (a1 - b1));
    const float c1 = -Dot(ab, c), c2 = -Dot(ac, c);
    if (c2 >= 0 && c1 <= c2) return Keep(2);
    const float partB = c1 * a2 - a1 * c2;
    if (partB <= 0 && a2 >= 0 && c2 <= 0) return Keep(0, 2, a2 / (a2 - c2));
    const float partA = b1 * c2 - c1 * b2;
    if (partA <= 0 && b2 >= b1 && c1 >= c2) return Keep(1, 2, (b2 - b1) / ((b2 - b1) + (c1 - c2)));
    const Vector3 normal = Cross(ab, ac);
    return normal * (Dot(normal, a) / normal.SquaredLength());
  }

  // Tries each face that doesn't have the origin on its inner side and takes over the points of
  // the nearest result. When no face is left to try, the origin is inside and all four points
  // stay.
  Vector3 InTetrahedron() {
    constexpr int kFaces[4][4] = {{0, 1, 2, 3}, {0, 1, 3, 2}, {0, 2, 3, 1}, {1, 2, 3, 0}};
    Simplex best;
    Vector3 nearest;
    for (const auto& face : kFaces) {
      const Vector3 a = _points[face[0]];
      const Vector3 normal = Cross(_points[face[1]] - a, _points[face[2]] - a);
      if (-Dot(normal, a) * Dot(normal, _points[face[3]] - a) > 0) continue;  // the origin is on the inner side
      Simplex its;
      for (int i = 0; i < 3; ++i) its.Add(_points[face[i]]);
      const Vector3 point = its.OnTriangle();
      if (best._count > 0 && point.SquaredLength() >= nearest.SquaredLength()) continue;
      best = its;
      nearest = point;
    }
    if (best._count > 0) *this = best;
    return nearest;
  }

  Vector3 _points[4];
  int _count = 0;
};

// Takes each edge with the sign that agrees with the direction. Edges (2, 0, 0) and (0, 1, 0) with
// direction (-1, 3, 0) give (-2, 1, 0), measured from the center.
Vector3 FarthestEdges(const Shape& shape, Vector3 direction) {
  Vector3 sum;
  for (int i = 0; i < shape.edgeCount; ++i) {
    sum += shape.edges[i] * std::copysign(1.0f, Dot(shape.edges[i], direction));
  }
  return sum;
}

// A plane between a convex set and the origin.
struct Gap {
  Vector3 direction;  // towards the set
  float width = 0;    // at most the distance; 0 when the origin is inside
};

// Looks for the nearest point of a convex set, given by its farthest point in a direction, and stops as soon as a plane
// proves the set to be farther away than `reach`.
template <class Farthest>
Gap FindGap(const Farthest& farthest, Vector3 nearest, float reach) {
  Simplex simplex;
  for (int i = 0; i < kMostRounds; ++i) {
    const float squared = nearest.SquaredLength();
    if (squared < kTouch * kTouch) return {};
    const float length = std::sqrt(squared);
    const Vector3 direction = nearest / length;
    const Vector3 point = farthest(-direction);
    // The whole set lies beyond the plane at this width, so it is a lower bound of the distance,
    // as length is an upper one.
    const float width = Dot(point, direction);
    if (width > reach + kTouch) return {direction, width};
    // Either the bounds have met, or the farthest point is known already and another round would
    // bring nothing new.
    if (length - width < kTouch / 2 || simplex.Has(point)) return {direction, length};
    simplex.Add(point);
    nearest = simplex.Nearest();
    if (simplex.IsAround()) return {};
  }
  return {nearest.Normalized(), nearest.Length()};
}

// The set comes along `way`. Each plane tells how far it can go without reaching the origin.
template <class Farthest>
float TimeToOrigin(const Farthest& farthest, Vector3 center, Vector3 way, float reach) {
  float time = 0;
  for (int i = 0; i < kMostRounds; ++i) {
    const Vector3 moved = way * time;
    const Gap gap = FindGap([&](Vector3 direction) { return farthest(direction) + moved; }, center + moved, reach);
    const float rest = gap.width - reach;
    if (rest <= kTouch) return time;
    // The direction points from the origin to the set, so an approach counts as positive. With way
    // (-10, 0, 0), direction (1, 0, 0), width 6 and reach 1, rest is 5, speed 10 and the step 0.5.
    const float speed = -Dot(way, gap.direction);
    if (speed <= 0 || time + rest / speed > 1) return kNeverTouches;
    time += rest / speed;
  }
  return time;
}

// Where a ray enters a ball; nothing when it misses it or begins inside.
std::optional<float> EnterBall(const Ray& ray, Vector3 center, float radius) {
  const Vector3 from = ray.origin - center;
  const float along = Dot(from, ray.direction);
  // Half the chord, squared; below zero the ray passes by. Starting 5 before the center and aimed
  // straight at it, a radius of 2 gives 5 - 2 = 3.
  const float square = radius * radius - (from - ray.direction * along).SquaredLength();
  if (along > 0 || square < 0) return {};
  return -along - std::sqrt(square);
}

// Cuts the ray with three pairs of parallel faces. The ray is in the box from the last entry to
// the first exit. Each face normal is the cross product of the two edges that span the face, so
// skewed boxes work too.
std::optional<SurfaceHit> EnterBox(const Ray& ray, const Shape& box) {
  const Vector3 from = ray.origin - box.center;
  SurfaceHit hit{-1, {}};
  float leave = std::numeric_limits<float>::infinity();
  for (int i = 0; i < 3; ++i) {
    const Vector3 across = Cross(box.edges[(i + 1) % 3], box.edges[(i + 2) % 3]);
    if (across == kZero) return {};  // scaled to nothing
    const float size = std::abs(Dot(box.edges[i], across));
    const float at = Dot(from, across), speed = Dot(ray.direction, across);
    if (speed == 0) {
      if (std::abs(at) > size) return {};
      continue;
    }
    const float enter = (-std::copysign(size, speed) - at) / speed;
    leave = std::min(leave, (std::copysign(size, speed) - at) / speed);
    if (enter > hit.distance) hit = {enter, across * -std::copysign(1 / across.Length(), speed)};
  }
  // A start inside leaves the entry negative; a miss has an exit before the last entry.
  return hit.distance >= 0 && hit.distance <= leave ? std::optional(hit) : std::nullopt;
}

// Also a ball, which is a capsule without a length.
std::optional<SurfaceHit> EnterCapsule(const Ray& ray, const Shape& capsule) {
  const auto& [center, edges, edgeCount, radius] = capsule;
  if ((capsule.ClosestPoint(ray.origin) - ray.origin).SquaredLength() == 0) return {};
  float nearest = std::numeric_limits<float>::infinity();
  const auto enter = [&](float distance) {
    // EnterBall can answer a distance behind the start, which is no hit.
    if (distance >= 0) nearest = std::min(nearest, distance);
  };
  const Vector3 edge = edgeCount == 1 ? edges[0] : Vector3{};
  for (const Vector3 end : {center - edge, center + edge}) {
    if (const auto distance = EnterBall(ray, end, radius)) enter(*distance);
  }
  const float half = edge.Length();
  if (half > 0) {  // the side between the ends
    const Vector3 axis = edge / half, from = ray.origin - center;
    const float fromAlong = Dot(from, axis), along = Dot(ray.direction, axis);
    const Vector3 out = from - axis * fromAlong, speed = ray.direction - axis * along;
    const float a = speed.SquaredLength(), b = Dot(out, speed), c = out.SquaredLength() - radius * radius;
    // With a near 0 the ray runs along the axis and can enter through the ends only, tried above.
    if (a > 1e-9f && b * b >= a * c) {
      const float distance = (-b - std::sqrt(b * b - a * c)) / a;
      if (std::abs(fromAlong + along * distance) <= half) enter(distance);
    }
  }
  if (!std::isfinite(nearest)) return {};
  const Vector3 point = ray.At(nearest);
  const float along = half > 0 ? std::clamp(Dot(point - center, edge) / (half * half), -1.0f, 1.0f) : 0;
  return SurfaceHit{nearest, (point - center - edge * along).Normalized()};
}

}  // namespace

engine::Bounds Shape::Bounds() const {
  Vector3 extents{radius, radius, radius};
  for (int i = 0; i < edgeCount; ++i) {
    extents += {std::abs(edges[i].x), std::abs(edges[i].y), std::abs(edges[i].z)};
  }
  return {center, extents};
}

Vector3 Shape::ClosestPoint(Vector3 point) const {
  // One factor after the other. Right angles need one round, skewed boxes some more.
  Vector3 core = center;
  float factors[3] = {};
  for (int round = 0; round < kMostRounds; ++round) {
    float change = 0;
    for (int i = 0; i < edgeCount; ++i) {
      const float squared = edges[i].SquaredLength();
      if (squared == 0) continue;
      // The best factor for this edge while the others stand still. The clamp keeps core within
      // the edges.
      const float next = std::clamp(factors[i] + Dot(point - core, edges[i]) / squared, -1.0f, 1.0f);
      change = std::max(change, std::abs(next - factors[i]));
      core += edges[i] * (next - factors[i]);
      factors[i] = next;
    }
    if (change < 1e-5f) break;
  }
  const Vector3 away = point - core;
  const float distance = away.Length();
  // The floor of 1e-5 spares a shape without radius a division by almost nothing. A point 5 away
  // from the center of a ball of radius 2 moves to 2 from it.
  return distance <= std::max(radius, 1e-5f) ? point : core + away * (radius / distance);
}

std::optional<SurfaceHit> Shape::Cast(const Ray& ray, float limit) const {
  // Near the shape, so that the numbers stay small.
  const float start = std::max(0.0f, Dot(center - ray.origin, ray.direction) - Bounds().extents.Length());
  if (!(start <= limit)) return {};
  const Ray near{ray.At(start), ray.direction};
  std::optional<SurfaceHit> hit = edgeCount == 3 ? EnterBox(near, *this) : EnterCapsule(near, *this);
  if (!hit || hit->distance > limit - start) return {};
  hit->distance += start;
  return hit;
}

// Shifts the corners so that the point becomes the origin, which Nearest works with, and shifts
// the result back.
Vector3 Triangle::ClosestPoint(Vector3 point) const {
  Simplex simplex;
  for (const Vector3 corner : corners) simplex.Add(corner - point);
  return point + simplex.Nearest();
}

float TimeOfTouch(const Shape& moving, Vector3 way, const Shape& other, float reach) {
  const Vector3 center = moving.center - other.center;
  const auto farthest = [&](Vector3 direction) {
    // The other shape is subtracted, yet its edges are added: they run both ways from its center,
    // so mirroring changes nothing.
    return center + FarthestEdges(moving, direction) + FarthestEdges(other, direction);
  };
  return TimeToOrigin(farthest, center, way, moving.radius + other.radius + reach);
}

float TimeOfTouch(const Shape& moving, Vector3 way, const Triangle& other, float reach) {
  const Vector3 center = moving.center - other.corners[0];
  const Vector3 corners[] = {{}, other.corners[1] - other.corners[0], other.corners[2] - other.corners[0]};
  const auto farthest = [&](Vector3 direction) {
    const float second = Dot(corners[1], direction), third = Dot(corners[2], direction);
    // Corners are subtracted, so the one least far along the direction reaches farthest. The first
    // corner is the zero point here and counts as 0.
    const int least = std::min(second, third) >= 0 ? 0 : second <= third ? 1 : 2;
    return center + FarthestEdges(moving, direction) - corners[least];
  };
  return TimeToOrigin(farthest, center, way, moving.radius + reach);
}

}  // namespace engine
