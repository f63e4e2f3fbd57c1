/*
 * Builds the walkable surfaces around a position and switches the colliders of tiles on and off by
 * their distance along z. Tiles enter _tiles inactive. Each frame the player's target position
 * goes to ReactivateTiles, and a build starts only if that reports a change. _isRegenerating keeps
 * a second build from starting while one is under way. Init has to come before the RegisterTile
 * calls of a level, since it empties the list.
 */
#include "world/level/NavMeshUpdateManager.h"

#include <algorithm>

#include "engine/collision/Collider.h"
#include "engine/navigation/NavigationSurface.h"
#include "engine/types/Describe.h"
#include "entities/model/EntityService.h"
#include "world/level/DisableNavColliders.h"
#include "world/level/TileView.h"

namespace vantor {

using engine::Ref;
using engine::Task;

namespace {

// At the start of a level nobody plays yet. Each of them gives one piece of the ground in a frame.
constexpr int kWorkersOnLevelStart = 16;

// What the dressing has replaced is still there until the frame ends.
template <class T>
std::vector<Ref<T>> LivingInChildren(const engine::SceneObject& object) {
  std::vector<Ref<T>> found = object.GetAllInChildren<T>();
  std::erase_if(found, [](const Ref<T>& component) { return component->IsDying(); });
  return found;
}

}  // namespace

void NavMeshUpdateManager::Describe(engine::TypeBuilder& type) {
  type.Class<NavMeshUpdateManager>()
      .Base<AManager>()
      .Field("_navMeshTileActivationDistance", &NavMeshUpdateManager::_navMeshTileActivationDistance)
      .Field("_navMeshTileDeactivationDistance", &NavMeshUpdateManager::_navMeshTileDeactivationDistance)
      .Field("_navMeshGenerationDistance", &NavMeshUpdateManager::_navMeshGenerationDistance)
      .Field("_navMeshSidesGenerationDistance", &NavMeshUpdateManager::_navMeshSidesGenerationDistance)
      .Field("_maxJobWorkers", &NavMeshUpdateManager::_maxJobWorkers)
      .Field("_environment", &NavMeshUpdateManager::_environment)
      .AfterRead(&NavMeshUpdateManager::KeepDistancesInOrder);
}

void NavMeshUpdateManager::KeepDistancesInOrder() {
  _navMeshTileActivationDistance = std::max(_navMeshTileActivationDistance, 0.0f);
  // The gap of at least 1 keeps a tile at the border from flipping. If 100 and 80 are read, the
  // second becomes 101, so a tile activated at 99 is still near at 100.5.
  _navMeshTileDeactivationDistance = std::max(_navMeshTileDeactivationDistance, _navMeshTileActivationDistance + 1);
}

void NavMeshUpdateManager::Init(float maxTileLength, std::vector<Ref<engine::NavigationSurface>> surfaces) {
  // This only grows. With an activation distance of 80, tiles of up to 50 and 100 read from the
  // data, it becomes 130, and a later level with shorter tiles keeps the 130.
  _navMeshGenerationDistance = std::max(_navMeshGenerationDistance, _navMeshTileActivationDistance + maxTileLength);
  _environmentDisableNavColliders.clear();
  if (_environment) _environmentDisableNavColliders = LivingInChildren<DisableNavColliders>(*_environment);
  _surfaces = std::move(surfaces);
  _tiles.clear();
}

void NavMeshUpdateManager::RegisterTile(const Ref<TileView>& tile) {
  // A second entry for the same tile would switch the same components twice, so null and known
  // tiles are passed over.
  if (!tile || std::ranges::count(_tiles, tile, &TileData::tile) > 0) return;
  const float z = tile->Position().z;
  const engine::SceneObject& object = tile->Owner();
  // The span is fixed in world z at this moment: a tile of length 50 at z 100 covers 75 to 125,
  // and moving it later changes nothing here.
  TileData& data = _tiles.emplace_back(TileData{tile, z + tile->TileMinPosition(), z + tile->TileMaxPosition(),
                                                LivingInChildren<engine::Collider>(object),
                                                LivingInChildren<DisableNavColliders>(object)});
  // This has to match isActive, which starts as false: ReactivateTile touches colliders only when
  // that state changes.
  for (const Ref<engine::Collider>& collider : data.colliders) collider->SetEnabled(false);
}

void NavMeshUpdateManager::UnregisterTile(const Ref<TileView>& tile) {
  std::erase_if(_tiles, [&](const TileData& data) { return data.tile == tile; });
}

Task<> NavMeshUpdateManager::TryRegenerateOnLevelStart() {
  // The ground of the last level may still be under way.
  co_await engine::Until([this] { return !_isRegenerating; });
  // Tiles are laid out from z 0 on, so both the distances and the box start from the origin.
  if (ReactivateTiles(0)) co_await Regenerate({}, kWorkersOnLevelStart);
}

void NavMeshUpdateManager::OnFrame() {
  const auto& entities = _entityService.TryCache();
  const EntityController* player = entities ? entities->TryGettingPlayerEntity() : nullptr;
  // A frame can't wait for the build. The following frames find _isRegenerating set and leave it
  // alone.
  if (player != nullptr) TryRegenerate(player->TargetPosition()).Forget();
}

Task<> NavMeshUpdateManager::TryRegenerate(engine::Vector3 position) {
  // The flag is asked first because ReactivateTiles already changes the tiles. Called during a
  // build, it would use up the change, and no build would follow for it.
  if (_isRegenerating || !ReactivateTiles(position.z)) return Task<>::From();
  return Regenerate(position, _maxJobWorkers);
}

bool NavMeshUpdateManager::ReactivateTiles(float z) {
  // Those left behind wait until there is something to build.
  const bool isNeeded = std::ranges::any_of(_tiles, [&](const TileData& tile) {
    return !tile.isActive && tile.GetDistanceToTile(z) < _navMeshTileActivationDistance;
  });
  bool isChanged = false;
  if (isNeeded) {
    // The call stands left of the ||, so it runs for the remaining tiles too after one has
    // changed.
    for (TileData& tile : _tiles) isChanged = ReactivateTile(tile, z) || isChanged;
  }
  return isChanged;
}

bool NavMeshUpdateManager::ReactivateTile(TileData& tile, float z) const {
  // An active tile is measured by the larger distance, an inactive one by the smaller. With 80 and
  // 100, a tile 90 away keeps the state it has.
  const bool isNear =
      tile.GetDistanceToTile(z) < (tile.isActive ? _navMeshTileDeactivationDistance : _navMeshTileActivationDistance);
  if (isNear == tile.isActive) return false;
  tile.isActive = isNear;
  // Entries that have become null go before the lists are used, and so don't count in the result
  // either.
  std::erase_if(tile.colliders, [](const Ref<engine::Collider>& collider) { return !collider; });
  std::erase_if(tile.disableNavColliders, [](const Ref<DisableNavColliders>& colliders) { return !colliders; });
  for (const Ref<engine::Collider>& collider : tile.colliders) collider->SetEnabled(isNear);
  // The state has changed in any case, but a tile with neither kind of component is no reason to
  // build.
  return !tile.colliders.empty() || !tile.disableNavColliders.empty();
}

float NavMeshUpdateManager::TileData::GetDistanceToTile(float z) const {
  // Zero within the span, else the gap to the nearer end: for 75 to 125, z 60 gives 15, z 100
  // gives 0 and z 140 gives 15.
  return std::max({startPositionZ - z, z - endPositionZ, 0.0f});
}

// An exception from a build is held back until the components are disabled again and the flag is
// down. Otherwise the flag would stay set and block later builds.
Task<> NavMeshUpdateManager::Regenerate(engine::Vector3 position, int workers) {
  _isRegenerating = true;
  const engine::Vector3 size{_navMeshSidesGenerationDistance, _navMeshGenerationDistance, _navMeshGenerationDistance};
  ChangeNavColliders(true);
  std::exception_ptr error;
  try {
    // A copy, because Init can replace _surfaces while the loop waits for a build.
    const std::vector<Ref<engine::NavigationSurface>> surfaces = _surfaces;
    for (const Ref<engine::NavigationSurface>& surface : surfaces) {
      if (surface && surface->IsActiveAndEnabled()) co_await surface->Build({position, size / 2}, workers);
    }
  } catch (...) {
    error = std::current_exception();
  }
  ChangeNavColliders(false);
  _isRegenerating = false;
  if (error) std::rethrow_exception(error);
}

void NavMeshUpdateManager::ChangeNavColliders(bool enable) {
  const auto change = [enable](const std::vector<Ref<DisableNavColliders>>& all) {
    for (const Ref<DisableNavColliders>& colliders : all) {
      if (colliders) colliders->SetEnabled(enable);
    }
  };
  for (const TileData& tile : _tiles) {
    if (tile.isActive) change(tile.disableNavColliders);
  }
  change(_environmentDisableNavColliders);
}

}  // namespace vantor
