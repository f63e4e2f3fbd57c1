#pragma once

#include "core/values/FloatRange.h"
#include "engine/scene/SceneObject.h"
#include "framework/events/EventDispatcherService.h"
#include "framework/managers/Managers.h"
#include "world/level/TilesDataSO.h"

namespace engine {
class AssetLoad;
}  // namespace engine

namespace vantor {

class NavMeshUpdateManager;
class StagesService;
class TileView;

// The tiles of a stage, end to end along z from the origin on. Those near the train are there, as children of this
// object.
class TilesView : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder& type);

  // Destroys all tiles at once, and forgets the stage that they belonged to.
  void ClearLevel();
  // Draws the tiles of the present stage.
  void FillTileDatas();
  float MaxTileLength() const noexcept { return _maxTileLength; }
  // The track of the whole stage.
  RailwaysData CombineRailwaysData() const;

  // Keeps the templates of all tiles ready, so that a tile that comes later costs its frame little.
  engine::Task<> PreloadTiles();
  // Ends when the tiles that touch the range are there. One that fails comes later, and keeps nobody waiting.
  engine::Task<> LoadLevelPart(FloatRange range);
  // Loads the tiles that touch the first range, and destroys those outside of the second. A tile that can't be loaded
  // is tried again a little later.
  void TryActualizeLevel(FloatRange loadingRange, FloatRange unloadingRange);

  void OnDestroy() override { ReleaseTemplates(); }

 private:
  struct Tile {
    FloatRange OffsetRange() const { return FloatRange::FromCenterAndLength(offsetCenter, data.size); }

    TileData data;
    float offsetCenter = 0;
    bool isLoaded = false;  // or on its way
    double retryTime = 0;   // after a failure
    engine::Ref<engine::SceneObject> object;
  };

  std::vector<engine::TaskBase> StartLoading(FloatRange range);
  engine::Task<> LoadTile(size_t index);
  void UnloadTile(Tile& tile);
  engine::Task<> RunActualizationTasksAsync(std::vector<engine::TaskBase> loads);
  void ReleaseTemplates();

  engine::Ptr<TilesDataSO> _tilesDataSO;
  CachedService<StagesService> _stagesService;
  CachedService<EventDispatcherService> _eventDispatcherService;
  CachedManager<NavMeshUpdateManager> _navMeshUpdaterManager;

  int _level = 0;  // another number for each stage, by which what comes too late is known
  std::vector<Tile> _tiles;
  float _maxTileLength = 0;
  bool _tilesLoading = false;
  std::vector<engine::Ptr<engine::AssetLoad>> _templates;
};

}  // namespace vantor
