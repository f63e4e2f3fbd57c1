#pragma once

#include "engine/scene/SceneObject.h"
#include "framework/managers/Managers.h"

namespace engine {
class Collider;
class NavigationSurface;
}  // namespace engine

namespace vantor {

class DisableNavColliders;
class EntityService;
class TileView;

// Builds the ground to walk on anew around the train whenever a tile comes near. The colliders of tiles that are far
// away are off.
class NavMeshUpdateManager : public AManager {
 public:
  static void Describe(engine::TypeBuilder& type);

  // For a new level: forgets the tiles of the last one.
  void Init(float maxTileLength, std::vector<engine::Ref<engine::NavigationSurface>> surfaces);
  // With all that it contains now. Its colliders are off until the train comes near.
  void RegisterTile(const engine::Ref<TileView>& tile);
  void UnregisterTile(const engine::Ref<TileView>& tile);

  // The ground where levels begin.
  engine::Task<> TryRegenerateOnLevelStart();
  // Nothing happens when no tile has come near this position, or another build is under way.
  engine::Task<> TryRegenerate(engine::Vector3 position);

  void OnFrame() override;

 private:
  struct TileData {
    float GetDistanceToTile(float z) const;

    engine::Ref<TileView> tile;
    float startPositionZ, endPositionZ;
    std::vector<engine::Ref<engine::Collider>> colliders;
    std::vector<engine::Ref<DisableNavColliders>> disableNavColliders;
    bool isActive = false;
  };

  bool ReactivateTiles(float z);
  bool ReactivateTile(TileData& tile, float z) const;
  engine::Task<> Regenerate(engine::Vector3 position, int workers);
  void ChangeNavColliders(bool enable);
  void KeepDistancesInOrder();

  float _navMeshTileActivationDistance = 0, _navMeshTileDeactivationDistance = 1;
  float _navMeshGenerationDistance = 0, _navMeshSidesGenerationDistance = 0;  // the size of the box that is built
  int _maxJobWorkers = 1;
  engine::Ref<engine::SceneObject> _environment;  // what belongs to no tile

  std::vector<TileData> _tiles;
  std::vector<engine::Ref<DisableNavColliders>> _environmentDisableNavColliders;
  std::vector<engine::Ref<engine::NavigationSurface>> _surfaces;
  CachedService<EntityService> _entityService;
  bool _isRegenerating = false;
};

}  // namespace vantor
