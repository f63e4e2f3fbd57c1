#pragma once

#include <memory>

#include "engine/navigation/NavigationTile.h"

class dtCrowd;
class dtNavMesh;
class dtNavMeshQuery;
class dtQueryFilter;
struct dtCrowdAgentParams;

namespace engine {

struct NavigationPlace {
  uint32_t polygon = 0;  // none when there is no ground
  Vector3 position;
  explicit operator bool() const noexcept { return polygon != 0; }
};

// The ground of one surface in tiles, and the crowd that walks on it. Only the room itself uses it.
class NavigationMesh {
 public:
  static constexpr int kMostTiles = 2048;

  explicit NavigationMesh(const NavigationSettings& settings);
  ~NavigationMesh();

  const NavigationSettings& Settings() const noexcept { return _settings; }
  // In the place of the one that is there. One without data only takes that away.
  void SetTile(int x, int z, NavigationTile tile);

  NavigationPlace Nearest(Vector3 point, Vector3 extents, int areaMask) const;
  bool IsStraightWalkable(Vector3 from, Vector3 to, int areaMask) const;

  const dtNavMesh& Tiles() const noexcept { return *_tiles; }
  dtNavMeshQuery& Query() const noexcept { return *_query; }
  dtCrowd& Crowd() const noexcept { return *_crowd; }
  void Move(float delta);
  void RemoveAgent(int number);
  // A new, empty crowd with room for more.
  void EnlargeCrowd();
  // The crowd's number for a set of areas.
  unsigned char FilterFor(int areaMask);

 private:
  void MakeCrowd();

  NavigationSettings _settings;
  std::unique_ptr<dtNavMesh> _tiles;
  std::unique_ptr<dtNavMeshQuery> _query;
  std::unique_ptr<dtCrowd> _crowd;
  std::vector<int> _filters;  // the sets of areas that the crowd knows
  std::vector<int> _leaving;  // agents that the crowd still moves over a link
  int _capacity = 128;
  Vector3 _min{INFINITY, INFINITY, INFINITY}, _max = -_min;  // around all tiles that there were
};

}  // namespace engine
