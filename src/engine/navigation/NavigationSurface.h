#pragma once

#include <map>
#include <memory>
#include <utility>

#include "engine/base/Task.h"
#include "engine/content/LayerMask.h"
#include "engine/navigation/NavigationTile.h"
#include "engine/scene/Component.h"
#include "engine/types/Enum.h"

namespace engine {

class NavigationMesh;

// What surfaces are made from.
ENGINE_ENUM(NavigationGeometry, DrawnMeshes, Colliders);

// Ground for agents of one type, made from the drawn meshes or the colliders of some layers. It is built in tiles on
// workers, while agents walk on what is there; a tile whose surroundings are as they were is kept. Links that come and
// go change their tiles by themselves.
class NavigationSurface : public Component {
 public:
  static void Describe(TypeBuilder& type);
  NavigationSurface();
  ~NavigationSurface() override;

  int AgentType() const noexcept { return _agentType; }
  void SetAgentType(int type) { _agentType = type; }
  // Layers of what it is made from.
  LayerMask Layers() const noexcept { return _layers; }
  void SetLayers(LayerMask layers) { _layers = layers; }
  NavigationGeometry Geometry() const noexcept { return _geometry; }
  void SetGeometry(NavigationGeometry geometry) { _geometry = geometry; }
  // The area of what no modifier speaks of.
  int Area() const noexcept { return _area; }
  // They count from the next build on.
  const NavigationSettings& Settings() const noexcept { return _settings; }
  void SetSettings(const NavigationSettings& settings) { _settings = settings; }

  // Builds the tiles that touch the box, nearest to its middle first, and drops all others. The task ends when nothing
  // is left to build; it is cancelled when the surface is destroyed. Workers are how many tiles are built at a time.
  Task<> Build(Bounds box, int workers = 1);
  // Everything there is.
  Task<> Build(int workers = 1);
  bool IsBuilding() const noexcept { return _building > 0; }

  NavigationMesh& Ground();  // for this room

  void OnEnable() override;
  void OnDisable() override;
  void OnDestroy() override;

 private:
  friend class NavigationAgent;
  friend class NavigationWorld;
  struct Tile {
    uint64_t wanted = 0, built = 0;  // what it is made from; 0 is nothing
    int job = 0;                     // the one that makes it now
  };
  using Place = std::pair<int, int>;

  // Looks at links when their number of changes is another one.
  void Refresh(uint32_t plans);
  void Plan();
  void StartJobs();
  Task<> BuildTile(Place place, int job);
  void SetTile(Place place, NavigationTile tile);
  void SendAgentsAway();
  // They all stay.
  void EnlargeCrowd();

  int _agentType = 0;
  LayerMask _layers = kAllLayers;
  NavigationGeometry _geometry = NavigationGeometry::DrawnMeshes;
  int _area = kWalkableArea;
  NavigationSettings _settings;

  std::unique_ptr<NavigationMesh> _ground;
  std::vector<NavigationSource> _sources;
  std::vector<NavigationJump> _jumps;
  Place _first, _last{-1, -1};  // tiles of the last build
  std::map<Place, Tile> _tiles;
  uint32_t _plans = 0;
  int _workers = 1, _building = 0, _lastJob = 0;
  TaskCompletionSource<> _done;
};

}  // namespace engine
