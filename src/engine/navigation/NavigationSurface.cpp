/*
 * Keeps a surface's tiles in step with the scene. Build collects sources and fixes the range of
 * tiles, and Plan sums the keys of what lies in each tile into the number it wants. StartJobs then
 * hands tiles whose wanted and built numbers differ to workers, and BuildTile puts the result into
 * the mesh and calls StartJobs again until nothing is left. A change of links goes through Plan
 * too, with the sources of the last build. One completion source serves all of this, so
 * overlapping builds share a task.
 */
#include "engine/navigation/NavigationSurface.h"

#include <algorithm>
#include <bit>
#include <cstring>

#include "engine/base/Workers.h"
#include "engine/navigation/NavigationAgent.h"
#include "engine/navigation/NavigationMesh.h"
#include "engine/navigation/NavigationSources.h"
#include "engine/navigation/NavigationWorld.h"
#include "engine/types/Describe.h"

namespace engine {
namespace {

// A number for plain data that is another one for other data.
class Key {
 public:
  template <class T>
  Key& Add(const T& value) {
    // Whole words only, so that no bytes are left over; a bool has to be added as an int.
    static_assert(std::is_trivially_copyable_v<T> && sizeof(T) % sizeof(uint32_t) == 0);
    uint32_t words[sizeof(T) / sizeof(uint32_t)];
    std::memcpy(words, &value, sizeof value);
    for (const uint32_t word : words) {
      // Each word is mixed into what came before, so the same words in another order give another
      // number.
      _value = std::rotl((_value ^ word) * 0x9e3779b97f4a7c15u, 29);
    }
    return *this;
  }
  uint64_t Value() const noexcept { return _value; }

 private:
  uint64_t _value = 0x2545f4914f6cdd1d;
};

uint64_t KeyOf(const NavigationSource& source) {
  // The shape's id stands for its vertices. Boxes need no word of their own, since the cube's id
  // belongs to them alone.
  return Key().Add(source.shape->id).Add(source.pose).Add(source.area).Value();
}
uint64_t KeyOf(const NavigationJump& jump) {
  return Key()
      .Add(jump.start)
      .Add(jump.end)
      .Add(jump.reach)
      .Add<int>(jump.bothWays)
      .Add(jump.area)
      .Add(jump.id)
      .Value();
}

struct Span {
  float minX, minZ, maxX, maxZ;
};
Span SpanOf(const NavigationSource& source) {
  const Vector3 min = source.bounds.Min(), max = source.bounds.Max();
  return {min.x, min.z, max.x, max.z};
}
// A way belongs to the tile in which it begins.
Span SpanOf(const NavigationJump& jump) { return {jump.start.x, jump.start.z, jump.start.x, jump.start.z}; }

int TileAt(float place, float length) {
  constexpr float kFarthest = 1 << 24;
  // Tiles are centered on multiples of their length: with a length of 10, 4.9 is in tile 0, 5 in
  // tile 1 and -5.1 in tile -1. The limits keep the cast within an int for very large boxes.
  return static_cast<int>(std::floor(std::min(kFarthest, std::max(-kFarthest, place / length + 0.5f))));
}

}  // namespace

void NavigationSurface::Describe(TypeBuilder& type) {
  type.Class<NavigationSurface>()
      .Base<Component>()
      .Field("agentType", &NavigationSurface::_agentType)
      .Field("layers", &NavigationSurface::_layers)
      .Field("geometry", &NavigationSurface::_geometry)
      .Field("area", &NavigationSurface::_area)
      .Field("settings", &NavigationSurface::_settings);
}

// Nothing is being built yet, so the first Build finds a completed source and makes a new one.
NavigationSurface::NavigationSurface() { _done.TrySetResult(); }
NavigationSurface::~NavigationSurface() = default;

NavigationMesh& NavigationSurface::Ground() {
  if (!_ground) _ground = std::make_unique<NavigationMesh>(_settings);
  return *_ground;
}

void NavigationSurface::OnEnable() {
  NavigationWorld::Current().surfaces.push_back(this);
  NavigationWorld::Current().GroundChanged();
}

void NavigationSurface::OnDisable() {
  // The ground and its tiles stay, so enabling the surface again needs no new build.
  std::erase(NavigationWorld::Current().surfaces, this);
  SendAgentsAway();
}

void NavigationSurface::OnDestroy() {
  // Jobs may still be running. They find the surface no longer alive when they return and stop
  // before they touch what is cleared here.
  _done.TrySetCancelled();
  _tiles.clear();
  _sources.clear();
  _ground = nullptr;
}

void NavigationSurface::SendAgentsAway() {
  for (NavigationAgent* agent : NavigationWorld::Current().agents) {
    if (agent->_surface == this) agent->LeaveGround();
  }
}

void NavigationSurface::EnlargeCrowd() {
  // Walkers are noted with their velocities before they leave, then enter the new crowd and get
  // them back. The ground must exist already; it isn't made here.
  std::vector<std::pair<NavigationAgent*, Vector3>> walkers;
  for (NavigationAgent* agent : NavigationWorld::Current().agents) {
    if (agent->_surface == this) walkers.emplace_back(agent, agent->Velocity());
  }
  SendAgentsAway();
  _ground->EnlargeCrowd();
  for (const auto& [agent, velocity] : walkers) {
    agent->EnterGround();
    agent->SetVelocity(velocity);
  }
}

Task<> NavigationSurface::Build(int workers) {
  return Build(Bounds{{}, {kFarthestGround, kFarthestGround, kFarthestGround}}, workers);
}

Task<> NavigationSurface::Build(Bounds box, int workers) {
  const auto [length, margin] = SizeOfTiles(_settings);
  const Vector3 min = box.Min(), max = box.Max();
  Place first{TileAt(min.x, length), TileAt(min.z, length)}, last{TileAt(max.x, length), TileAt(max.z, length)};
  // Whole tiles, so that those at the rim are the same wherever the box ends in them.
  const float around = length / 2 + margin;
  // With a length of 10 and a margin of 1, a box from -3 to 12 covers tiles 0 and 1, and sources
  // are collected from -6 to 16.
  const Vector3 low{static_cast<float>(first.first) * length - around, min.y,
                    static_cast<float>(first.second) * length - around};
  const Vector3 high{static_cast<float>(last.first) * length + around, max.y,
                     static_cast<float>(last.second) * length + around};
  std::vector<NavigationSource> sources = CollectNavigationSources(*this, {(low + high) / 2, (high - low) / 2});
  Span all{INFINITY, INFINITY, -INFINITY, -INFINITY};
  for (const NavigationSource& source : sources) {
    const Span span = SpanOf(source);
    all = {std::min(all.minX, span.minX), std::min(all.minZ, span.minZ), std::max(all.maxX, span.maxX),
           std::max(all.maxZ, span.maxZ)};
  }
  if (sources.empty()) {
    // An empty range: its count is 0, and Plan then removes the tiles that are there.
    last = {first.first - 1, first.second - 1};
  } else {
    // Cuts the range down to where there are sources; otherwise a build of everything would count
    // tiles out to the farthest ground.
    first = {std::max(first.first, TileAt(all.minX, length)), std::max(first.second, TileAt(all.minZ, length))};
    last = {std::min(last.first, TileAt(all.maxX, length)), std::min(last.second, TileAt(all.maxZ, length))};
  }
  // In 64 bits, as the product of two wide ranges wouldn't fit an int. The error is thrown before
  // anything of the surface changes, so its ground and a running build go on.
  const int64_t count = (int64_t{last.first} - first.first + 1) * (int64_t{last.second} - first.second + 1);
  if (count > NavigationMesh::kMostTiles) {
    throw ArgumentError("A navigation surface of " + std::to_string(count) + " tiles is too large: " + Name());
  }

  // Keys don't contain the settings, so old tiles would pass as finished; they go together with
  // the mesh. Agents must leave first, while their crowd still exists. Jobs under way no longer
  // find their number and are dropped.
  if (_ground && _ground->Settings() != _settings) {
    SendAgentsAway();
    _ground = nullptr;
    _tiles.clear();
  }
  _sources = std::move(sources);
  _first = first;
  _last = last;
  _workers = std::max(workers, 1);
  // While a build is still running its task is kept, and both callers wait for the same end.
  if (_done.IsCompleted()) _done = {};
  const Task<> done = _done.GetTask();
  Plan();
  return done;
}

void NavigationSurface::Refresh(uint32_t plans) {
  // The new number is kept even when there are no sources; the next Build collects the links
  // anyway.
  if (plans != std::exchange(_plans, plans) && !_sources.empty()) Plan();
}

void NavigationSurface::Plan() {
  const auto [length, margin] = SizeOfTiles(Ground().Settings());
  _jumps = CollectNavigationJumps(*this);
  // Tiles that nothing adds to below stay at 0 and are removed at the end.
  for (auto& [place, tile] : _tiles) tile.wanted = 0;
  // Sums, since the order of things doesn't matter.
  const auto count = [&](const auto& things, float around, bool newTiles) {
    for (const auto& thing : things) {
      const uint64_t key = KeyOf(thing);
      const Span span = SpanOf(thing);
      const int maxX = std::min(_last.first, TileAt(span.maxX + around, length));
      const int maxZ = std::min(_last.second, TileAt(span.maxZ + around, length));
      for (int x = std::max(_first.first, TileAt(span.minX - around, length)); x <= maxX; ++x) {
        for (int z = std::max(_first.second, TileAt(span.minZ - around, length)); z <= maxZ; ++z) {
          // Sources make tiles, while links are added only to tiles that have sources.
          const auto found = newTiles ? _tiles.try_emplace({x, z}).first : _tiles.find({x, z});
          if (found != _tiles.end() && (newTiles || found->second.wanted != 0)) found->second.wanted += key;
        }
      }
    }
  };
  // Sources must come first, since links look for tiles with a number. With a length of 10 and a
  // margin of 1, a source from 2 to 4.5 counts in tiles 0 and 1, because it reaches into the
  // margin of the second.
  count(_sources, margin, true);
  count(_jumps, 0, false);

  for (auto at = _tiles.begin(); at != _tiles.end();) {
    if (at->second.wanted != 0) {
      ++at;
      continue;
    }
    // A tile that was never built has nothing in the mesh to take away. If a job still makes it,
    // the result is dropped on return.
    if (at->second.built != 0) SetTile(at->first, {});
    at = _tiles.erase(at);
  }
  StartJobs();
}

void NavigationSurface::StartJobs() {
  while (_building < _workers) {
    Tile* next = nullptr;
    Place place;
    int64_t nearest = INT64_MAX;
    for (auto& [at, tile] : _tiles) {
      // A tile with a job waits even if it has changed since; once the job ends, its old key
      // differs from the wanted one and it is built again.
      if (tile.wanted == tile.built || tile.job != 0) continue;
      // Distances to the middle are doubled to stay whole: in a range from 0 to 3 the middle is
      // 1.5, and tile 1 gets 2 - 0 - 3 = -1.
      const int64_t x = 2 * int64_t{at.first} - _first.first - _last.first;
      const int64_t z = 2 * int64_t{at.second} - _first.second - _last.second;
      if (x * x + z * z >= nearest) continue;
      nearest = x * x + z * z;
      next = &tile;
      place = at;
    }
    if (next == nullptr) break;
    next->job = ++_lastJob;
    ++_building;
    BuildTile(place, next->job).Forget();
  }
  // Changes nothing when an error has already ended the task.
  if (_building == 0) _done.TrySetResult();
}

Task<> NavigationSurface::BuildTile(Place place, int job) {
  NavigationTileRequest request{_ground->Settings(), place.first, place.second, {}, {}};
  const auto [length, margin] = SizeOfTiles(request.settings);
  const auto pick = [&, length = length](const auto& from, auto& to, float around) {
    for (const auto& thing : from) {
      const Span span = SpanOf(thing);
      // The same test as in Plan, so the request holds the things whose keys make up the wanted
      // number.
      if (TileAt(span.minX - around, length) <= place.first && TileAt(span.maxX + around, length) >= place.first &&
          TileAt(span.minZ - around, length) <= place.second && TileAt(span.maxZ + around, length) >= place.second) {
        to.push_back(thing);
      }
    }
  };
  pick(_sources, request.sources, margin);
  pick(_jumps, request.jumps, 0);
  // Noted before the wait, since Plan may want something else by the time the tile is done.
  const uint64_t key = _tiles[place].wanted;

  NavigationTile tile;
  std::exception_ptr error;
  try {
    tile = co_await RunOnWorker([request = std::move(request)] { return BuildNavigationTile(request); });
  } catch (...) {
    error = std::current_exception();
  }
  if (!IsAlive()) {
    _done.TrySetCancelled();
    co_return;
  }
  --_building;
  // Meanwhile the tile may have gone, or be another job's.
  const auto found = _tiles.find(place);
  if (found != _tiles.end() && found->second.job == job) {
    found->second.job = 0;
    found->second.built = key;  // also where it failed: it would fail again
    try {
      // After a failure the tile has no data, so this takes the old one away.
      SetTile(place, std::move(tile));
    } catch (...) {
      error = std::current_exception();
    }
  }
  // The error must be set before StartJobs could report success. The other tiles are still built.
  if (error) _done.TrySetError(error);
  StartJobs();
}

void NavigationSurface::SetTile(Place place, NavigationTile tile) {
  Ground().SetTile(place.first, place.second, std::move(tile));
  NavigationWorld::Current().GroundChanged();
}

}  // namespace engine
