#include "engine/navigation/NavigationMesh.h"

#include <DetourCrowd.h>

#include <algorithm>
#include <cfloat>

#include "engine/base/Error.h"

namespace engine {
namespace {

constexpr int kMostPolygons = 2048;  // in a tile

dtQueryFilter FilterOf(int areaMask) {
  dtQueryFilter filter;
  filter.setIncludeFlags(static_cast<unsigned short>(areaMask));
  return filter;
}

class NearestPolygon : public dtPolyQuery {
 public:
  NearestPolygon(const dtNavMeshQuery& query, Vector3 point, Vector3 extents)
      : _query(query), _point(point), _extents(extents) {}

  void process(const dtMeshTile*, dtPoly**, dtPolyRef* polygons, int count) override {
    for (int i = 0; i < count; ++i) {
      Vector3 at;
      bool above;
      if (dtStatusFailed(_query.closestPointOnPoly(polygons[i], &_point.x, &at.x, &above))) continue;
      const Vector3 offset = at - _point;
      // The ground lies on a grid, so that a box without any width still has to find what is below it.
      constexpr float kPlay = 0.01f;
      if (std::abs(offset.x) > _extents.x + kPlay || std::abs(offset.y) > _extents.y + kPlay ||
          std::abs(offset.z) > _extents.z + kPlay || offset.SquaredLength() >= _distance) {
        continue;
      }
      _distance = offset.SquaredLength();
      best = {polygons[i], at};
    }
  }

  NavigationPlace best;

 private:
  const dtNavMeshQuery& _query;
  Vector3 _point, _extents;
  float _distance = INFINITY;
};

}  // namespace

NavigationMesh::NavigationMesh(const NavigationSettings& settings)
    : _settings(settings), _tiles(new dtNavMesh), _query(new dtNavMeshQuery) {
  dtNavMeshParams params{};
  params.tileWidth = params.tileHeight = SizeOfTiles(settings).length;
  params.orig[0] = params.orig[2] = -params.tileWidth / 2;
  params.maxTiles = kMostTiles;
  params.maxPolys = kMostPolygons;
  if (dtStatusFailed(_tiles->init(&params)) || dtStatusFailed(_query->init(_tiles.get(), 64))) throw std::bad_alloc();
  MakeCrowd();
}

NavigationMesh::~NavigationMesh() = default;

void NavigationMesh::SetTile(int x, int z, NavigationTile tile) {
  _tiles->removeTile(_tiles->getTileRefAt(x, z, 0), nullptr, nullptr);
  if (!tile.data) return;
  const auto& header = *reinterpret_cast<const dtMeshHeader*>(tile.data.get());
  if (header.polyCount > kMostPolygons) {
    throw InvalidOperationError("A tile of a navigation surface is too intricate.");
  }
  if (dtStatusFailed(_tiles->addTile(tile.data.get(), tile.size, DT_TILE_FREE_DATA, 0, nullptr))) {
    throw InvalidOperationError("A navigation surface has no room for another tile.");
  }
  tile.data.release();
  constexpr float kAround = 1;  // the ground may lie a little beside its voxels
  for (int i = 0; i < 3; ++i) {
    (&_min.x)[i] = std::min((&_min.x)[i], header.bmin[i] - kAround);
    (&_max.x)[i] = std::max((&_max.x)[i], header.bmax[i] + kAround);
  }
}

NavigationPlace NavigationMesh::Nearest(Vector3 point, Vector3 extents, int areaMask) const {
  const dtQueryFilter filter = FilterOf(areaMask);
  NearestPolygon nearest(*_query, point, extents);
  // Detour looks at every place for a tile in the box, also where none ever was.
  const Vector3 low = point - extents, high = point + extents;
  const Vector3 min{std::max(low.x, _min.x), std::max(low.y, _min.y), std::max(low.z, _min.z)};
  const Vector3 max{std::min(high.x, _max.x), std::min(high.y, _max.y), std::min(high.z, _max.z)};
  if (!IsPlace(point) || min.x > max.x || min.y > max.y || min.z > max.z) return {};
  const Vector3 middle = (min + max) / 2, half = (max - min) / 2;
  _query->queryPolygons(&middle.x, &half.x, &filter, &nearest);
  return nearest.best;
}

bool NavigationMesh::IsStraightWalkable(Vector3 from, Vector3 to, int areaMask) const {
  const float reach = _settings.agentRadius * 2;
  const NavigationPlace start = Nearest(from, {reach, _settings.agentHeight * 2, reach}, areaMask);
  if (!start || !IsPlace(to)) return false;
  const dtQueryFilter filter = FilterOf(areaMask);
  dtRaycastHit hit{};
  return dtStatusSucceed(_query->raycast(start.polygon, &start.position.x, &to.x, &filter, 0, &hit)) &&
         hit.t == FLT_MAX;
}

void NavigationMesh::Move(float delta) {
  _crowd->update(delta, nullptr);
  std::erase_if(_leaving, [this](int number) {
    if (_crowd->getAgent(number)->state == DT_CROWDAGENT_STATE_OFFMESH) return false;
    _crowd->removeAgent(number);
    return true;
  });
}

// The crowd would go on moving whoever has the number next, so one on a link keeps it until it is over.
void NavigationMesh::RemoveAgent(int number) {
  dtCrowdAgent& agent = *_crowd->getEditableAgent(number);
  if (agent.state != DT_CROWDAGENT_STATE_OFFMESH) return _crowd->removeAgent(number);
  agent.params.radius = 0;  // nobody has to avoid it
  _leaving.push_back(number);
}

void NavigationMesh::MakeCrowd() {
  _crowd = std::make_unique<dtCrowd>();
  // It looks for neighbours in squares of three times this radius: a larger one than the agents' saves many of them.
  if (!_crowd->init(_capacity, std::max(_settings.agentRadius, 0.1f) * 4, _tiles.get())) throw std::bad_alloc();
  // How carefully velocities are chosen, from the lowest quality to the highest.
  constexpr struct {
    unsigned char divisions, rings, depth;
  } kQualities[] = {{5, 1, 1}, {5, 2, 2}, {7, 2, 3}, {7, 2, 5}};
  for (int i = 0; i < 4; ++i) {
    dtObstacleAvoidanceParams params = *_crowd->getObstacleAvoidanceParams(0);
    params.adaptiveDivs = kQualities[i].divisions;
    params.adaptiveRings = kQualities[i].rings;
    params.adaptiveDepth = kQualities[i].depth;
    _crowd->setObstacleAvoidanceParams(i, &params);
  }
  _filters.clear();
  _leaving.clear();
}

void NavigationMesh::EnlargeCrowd() {
  _capacity *= 2;
  MakeCrowd();
}

unsigned char NavigationMesh::FilterFor(int areaMask) {
  const auto found = std::find(_filters.begin(), _filters.end(), areaMask);
  const auto number = static_cast<int>(found - _filters.begin());
  if (found == _filters.end()) {
    if (number == DT_CROWD_MAX_QUERY_FILTER_TYPE) {
      throw InvalidOperationError("Agents on one navigation surface use too many different sets of areas.");
    }
    _filters.push_back(areaMask);
    *_crowd->getEditableFilter(number) = FilterOf(areaMask);
  }
  return static_cast<unsigned char>(number);
}

}  // namespace engine
