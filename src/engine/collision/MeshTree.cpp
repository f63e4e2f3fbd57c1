/*
 * Builds a binary tree of boxes over a mesh's triangles and finds the nearest front side that a
 * ray meets. The constructor copies the usable triangles, and Split then reorders that copy in
 * place, so that each leaf is a run of neighbours in one array. Cast walks the tree with a small
 * stack, nearer branch first, and lowers its limit with each hit to skip what lies behind. Nodes
 * refer to each other and to triangles by index, so the triangles must keep their order once the
 * tree is built.
 */
#include "engine/collision/MeshTree.h"

#include <algorithm>

#include "engine/picture/Mesh.h"

namespace engine {

namespace {

constexpr size_t kLeaf = 4;

Vector3 Least(Vector3 a, Vector3 b) { return {std::min(a.x, b.x), std::min(a.y, b.y), std::min(a.z, b.z)}; }
Vector3 Most(Vector3 a, Vector3 b) { return {std::max(a.x, b.x), std::max(a.y, b.y), std::max(a.z, b.z)}; }

// Where a ray comes into a box, in lengths of its direction; -1 when it doesn't before the limit.
float Enter(Vector3 min, Vector3 max, Vector3 origin, Vector3 inverse, float limit) {
  // Where the ray crosses the two planes of each axis. A box from 1 to 3 on x, seen from 0 with a
  // direction of 2, gives 0.5 and 1.5.
  const Vector3 a = (min - origin) * inverse, b = (max - origin) * inverse;
  const Vector3 first = Least(a, b), last = Most(a, b);
  const float enter = std::max({first.x, first.y, first.z, 0.0f});
  // Equality counts, as a flat mesh has a box without thickness, where both crossings are the
  // same.
  return enter <= std::min({last.x, last.y, last.z, limit}) ? enter : -1;
}

}  // namespace

MeshTree::MeshTree(const Mesh& mesh) {
  const std::vector<int>& corners = mesh.Triangles();
  for (size_t i = 0; i + 2 < corners.size(); i += 3) {
    const auto corner = [&](size_t at) { return mesh.Vertices()[static_cast<size_t>(corners[i + at])]; };
    const Triangle triangle{{corner(0), corner(1), corner(2)}};
    const Vector3 normal = Cross(corner(1) - corner(0), corner(2) - corner(0));
    // Triangles without area have no front, and Cast divides by a speed that would be zero for
    // them.
    if (normal.SquaredLength() > 0) _triangles.push_back(triangle);
  }
  if (_triangles.empty()) return;
  _nodes.emplace_back();
  Split(0, _triangles);
}

void MeshTree::Split(uint32_t node, std::span<Triangle> triangles) {
  Vector3 min = triangles[0].corners[0], max = min;
  for (const Triangle& triangle : triangles) {
    for (const Vector3 corner : triangle.corners) {
      min = Least(min, corner);
      max = Most(max, corner);
    }
  }
  _nodes[node].min = min;
  _nodes[node].max = max;
  if (triangles.size() <= kLeaf) {
    _nodes[node].first = static_cast<uint32_t>(triangles.data() - _triangles.data());
    _nodes[node].count = static_cast<uint32_t>(triangles.size());
    return;
  }
  const Vector3 size = max - min;
  // The longest side is cut; on a tie x goes before y, and y before z.
  float Vector3::* const axis = size.x >= size.y && size.x >= size.z ? &Vector3::x
                                : size.y >= size.z                   ? &Vector3::y
                                                                     : &Vector3::z;
  // The sum is three times the middle of the triangle, which sorts the same without a division.
  const auto place = [axis](const Triangle& t) { return t.corners[0].*axis + t.corners[1].*axis + t.corners[2].*axis; };
  const size_t half = triangles.size() / 2;
  std::nth_element(triangles.begin(), triangles.begin() + static_cast<std::ptrdiff_t>(half), triangles.end(),
                   [&](const Triangle& a, const Triangle& b) { return place(a) < place(b); });
  const auto first = static_cast<uint32_t>(_nodes.size());
  _nodes[node].first = first;
  // This may move the nodes in memory, which is why they are reached by index and no reference is
  // held across it. The new ones have a count of 0 until they become leaves.
  _nodes.resize(_nodes.size() + 2);
  // Halving by number bounds the depth whatever the shape: 9 triangles become 4 and 5, and the 5
  // become 2 and 3.
  Split(first, triangles.first(half));
  Split(first + 1, triangles.subspan(half));
}

std::optional<SurfaceHit> MeshTree::Cast(const Ray& ray, float limit) const {
  constexpr float kEdge = 1e-5f;  // no gaps between neighbours
  // A large number instead of infinity, since zero times infinity is not a number and would spoil
  // the comparisons in Enter.
  const auto invert = [](float value) { return value != 0 ? 1 / value : 1e30f; };
  const Vector3 inverse{invert(ray.direction.x), invert(ray.direction.y), invert(ray.direction.z)};
  struct Waiting {
    uint32_t node;
    float distance;
  } waiting[kDepth];
  int count = 0;
  const auto wait = [&](uint32_t node) {
    const float distance = Enter(_nodes[node].min, _nodes[node].max, ray.origin, inverse, limit);
    if (distance >= 0) waiting[count++] = {node, distance};
  };
  if (!_nodes.empty()) wait(0);

  std::optional<SurfaceHit> hit;
  while (count > 0) {
    const Waiting next = waiting[--count];
    // The limit may have come down since this node was put on the stack.
    if (next.distance > limit) continue;
    const Node& node = _nodes[next.node];
    if (node.count == 0) {
      const int before = count;
      wait(node.first);
      wait(node.first + 1);
      // The last one in comes out first, so the nearer branch must lie on top: with 2 below 5 they
      // change places.
      if (count - before == 2 && waiting[before].distance < waiting[before + 1].distance) {
        std::swap(waiting[before], waiting[before + 1]);
      }
    }
    for (uint32_t i = 0; i < node.count; ++i) {
      const auto& [a, b, c] = _triangles[node.first + i].corners;
      const Vector3 normal = Cross(b - a, c - a);
      // Positive only when the ray runs against the normal, so back sides and parallel rays drop
      // out here.
      const float speed = -Dot(ray.direction, normal);
      if (speed <= 0) continue;
      const Vector3 from = ray.origin - a;
      // The normal's length cancels out. Over a quad with a half of 100, from (3, 9, 3) straight
      // down, this is 360000 / 40000 = 9.
      const float distance = Dot(from, normal) / speed;
      if (!(distance >= 0 && distance <= limit)) continue;
      const Vector3 turn = Cross(from, ray.direction);
      // The shares of corners b and c in the point; a has the rest. That same ray gets 0 and 0.515
      // in the first triangle, so it runs along the shared diagonal, where kEdge keeps rounding
      // from losing it.
      const float atB = Dot(c - a, turn) / speed, atC = -Dot(b - a, turn) / speed;
      if (atB < -kEdge || atC < -kEdge || atB + atC > 1 + kEdge) continue;
      limit = distance;
      hit = {distance, normal};
    }
  }
  return hit;
}

}  // namespace engine
