#pragma once

#include <cstdint>
#include <span>
#include <vector>

#include "engine/base/Shared.h"
#include "engine/collision/Shape.h"

namespace engine {

class Mesh;

// The triangles of a mesh in a tree of boxes, in the mesh's own coordinates. It keeps a copy of them.
class MeshTree : public Shared {
 public:
  explicit MeshTree(const Mesh& mesh);

  // Only front sides stop a ray. Its direction has any length, and distances count in it; so has the normal.
  std::optional<SurfaceHit> Cast(const Ray& ray, float limit) const;

  // Calls `visit` with each triangle whose branches `wanted` answers true for.
  template <class Wanted, class Visit>
  void ForEach(Wanted&& wanted, Visit&& visit) const {
    uint32_t waiting[kDepth];
    int count = 0;
    if (!_nodes.empty()) waiting[count++] = 0;
    while (count > 0) {
      const Node& node = _nodes[waiting[--count]];
      if (!wanted(Bounds{(node.min + node.max) / 2, (node.max - node.min) / 2})) continue;
      if (node.count == 0) {
        waiting[count++] = node.first;
        waiting[count++] = node.first + 1;
      }
      for (uint32_t i = 0; i < node.count; ++i) visit(_triangles[node.first + i]);
    }
  }

 private:
  static constexpr int kDepth = 64;
  struct Node {
    Vector3 min, max;
    uint32_t first = 0;  // triangle, or the first of two branches that follow each other
    uint32_t count = 0;  // of triangles; none for a fork
  };
  void Split(uint32_t node, std::span<Triangle> triangles);

  std::vector<Node> _nodes;
  std::vector<Triangle> _triangles;
};

}  // namespace engine
