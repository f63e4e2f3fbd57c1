#pragma once

#include <cstdint>
#include <memory>
#include <vector>

#include "engine/base/Math.h"

// How one tile of a surface is made from plain data, on any thread.
namespace engine {

class TypeBuilder;

// Whom a surface is for, and how finely it is built.
struct NavigationSettings {
  static void Describe(TypeBuilder& type);

  float agentRadius = 0.5f;
  float agentHeight = 2;
  float maxSlope = 45;  // degrees
  float stepHeight = 0.4f;
  float voxelSize = 0.2f;
  float tileSize = 16;

  friend bool operator==(const NavigationSettings&, const NavigationSettings&) = default;
};

// Recast and Detour trust the numbers that they get: what is none, or farther away than this, makes them write over
// memory or run into nothing.
inline constexpr float kFarthestGround = 1e5f;
inline bool IsPlace(Vector3 point) { return point.Length() <= kFarthestGround; }

// Areas are numbers from 0 to 15. The second one is for what nobody walks on.
inline constexpr int kWalkableArea = 0, kBlockedArea = 1;

// Triangles that are walked on or stand in the way. Nobody changes them, so that workers can read them.
struct NavigationShape {
  uint64_t id;
  std::vector<Vector3> vertices;
  std::vector<int> triangles;
};

struct NavigationSource {
  std::shared_ptr<const NavigationShape> shape;
  Matrix4 pose;
  Bounds bounds;  // in the world
  int area = kWalkableArea;
  bool isBox = false;  // a full one, of one unit in the pose
};

struct NavigationJump {
  Vector3 start, end;
  float reach;  // how far from its ends there may be ground
  bool bothWays;
  int area;
  uint32_t id;
};

struct NavigationTileRequest {
  NavigationSettings settings;
  int x, z;  // its middle, in tiles: the world's axes shouldn't run along a seam, since much stands on them
  std::vector<NavigationSource> sources;
  std::vector<NavigationJump> jumps;
};

struct NavigationTile {
  struct Free {
    void operator()(unsigned char* data) const noexcept;
  };
  std::unique_ptr<unsigned char, Free> data;  // none when there is nothing to walk on
  int size = 0;
};

struct NavigationTileSize {
  float length;
  float margin;  // around a tile, in which things matter to it
};
NavigationTileSize SizeOfTiles(const NavigationSettings& settings);
// Throws when there is too much in one tile.
NavigationTile BuildNavigationTile(const NavigationTileRequest& request);

}  // namespace engine
