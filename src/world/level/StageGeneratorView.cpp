/*
 * Loads a stage step by step and afterwards keeps the tiles around a position loaded. LoadLevel
 * lets one run of LoadLevelSteps go at a time; the steps fill the TilesView, load its first tiles,
 * have the ground built and at last raise RailwaysUpdated. From then on LevelTilesUpdater passes
 * the player's position to ActualizeLevel each frame. TryInitFakePreloadedLevelAsync takes another
 * path, for tiles that are already children of this object.
 */
#include "world/level/StageGeneratorView.h"

#include <cmath>

#include "core/log/ZelLog.h"
#include "engine/navigation/NavigationSurface.h"
#include "engine/types/Describe.h"
#include "entities/model/EntityService.h"
#include "railway/RailwaySegment.h"
#include "world/biomes/BiomeService.h"
#include "world/level/NavMeshUpdateManager.h"
#include "world/level/TileView.h"
#include "world/level/TilesView.h"

namespace vantor {

using engine::Ref;
using engine::Task;

void StageGeneratorView::Describe(engine::TypeBuilder& type) {
  type.Class<StageGeneratorView>()
      .Base<Component>()
      .Field("_tilesView", &StageGeneratorView::_tilesView)
      .Option("Required")
      .Field("_navMeshSurface", &StageGeneratorView::_navMeshSurface)
      .Option("Required")
      .Field("_navMeshSurfaceVehicle", &StageGeneratorView::_navMeshSurfaceVehicle)
      .Option("Required")
      .Field("_navMeshSurfaceFlying", &StageGeneratorView::_navMeshSurfaceFlying)
      .Option("Required")
      .Field("_mapDesign", &StageGeneratorView::_mapDesign)
      .Option("Required")
      .Field("_isFakePreloadedLevel", &StageGeneratorView::_isFakePreloadedLevel)
      .Field("_tilesLoadingDistanceFromTrain", &StageGeneratorView::_tilesLoadingDistanceFromTrain)
      .Field("_tilesUnloadingDistanceInFrontOfTrain", &StageGeneratorView::_tilesUnloadingDistanceInFrontOfTrain)
      .Field("_tilesUnloadingDistanceBehindTrain", &StageGeneratorView::_tilesUnloadingDistanceBehindTrain)
      .AfterRead(&StageGeneratorView::KeepDistancesInOrder);
}

// A tile that is near enough to come is never far enough to go.
void StageGeneratorView::KeepDistancesInOrder() {
  _tilesLoadingDistanceFromTrain = std::max(_tilesLoadingDistanceFromTrain, 0.0f);
  // The smallest float above the loading distance. With 200 for loading and 150 for unloading, the
  // latter becomes just over 200.
  const float least = std::nextafter(_tilesLoadingDistanceFromTrain, INFINITY);
  _tilesUnloadingDistanceInFrontOfTrain = std::max(_tilesUnloadingDistanceInFrontOfTrain, least);
  _tilesUnloadingDistanceBehindTrain = std::max(_tilesUnloadingDistanceBehindTrain, least);
}

Task<> StageGeneratorView::LoadLevel() {
  // A second call returns at once and doesn't wait for the first to finish.
  if (_tilesLoading) {
    ZEL_LOG(WARNING, "Tiles are already loading");
    co_return;
  }
  _tilesLoading = true;
  const Task<> steps = LoadLevelSteps();
  // The end is awaited first and the outcome after it, so that a failure reaches the caller only
  // when the flag is down and LoadLevel can be called again.
  co_await Settled(steps);
  _tilesLoading = false;
  co_await steps;
}

Task<> StageGeneratorView::LoadLevelSteps() {
  _tilesView->ClearLevel();
  _tilesView->FillTileDatas();
  // This needs the length that FillTileDatas has worked out. It also has to precede the loading,
  // since tiles register themselves as they arrive and Init would forget them.
  _navMeshUpdaterManager->Init(_tilesView->MaxTileLength(),
                               {_navMeshSurface, _navMeshSurfaceVehicle, _navMeshSurfaceFlying});
  const float reach = _tilesLoadingDistanceFromTrain;
  // The range lies around z 0, where the first tile begins. The three tasks run side by side.
  co_await engine::WhenAll({_tilesView->LoadLevelPart({-reach, reach}), _tilesView->PreloadTiles(),
                            BiomeHelper::InitBiomeAsync(_mapDesign)});
  // This object may have begun to die during a wait, so that is asked again after each one.
  if (!IsDying() && !_isFakePreloadedLevel) co_await _navMeshUpdaterManager->TryRegenerateOnLevelStart();
  if (IsDying()) co_return;
  RailwaysData data = GetRailwaysDataInObject(_mapDesign);
  // Tiles that aren't loaded are included, since their track comes from the tile data and not from
  // objects.
  data.Add(_tilesView->CombineRailwaysData());
  _eventDispatcherService->Raise(RailwaysUpdated{data});
}

Task<> StageGeneratorView::TryInitFakePreloadedLevelAsync() {
  const std::vector<Ref<TileView>> tiles = Owner().GetAllInChildren<TileView>();
  std::vector<engine::TaskBase> tasks;
  for (size_t i = 0; i < tiles.size(); ++i) tasks.push_back(tiles[i]->InitAsync(static_cast<int>(i)));
  tasks.push_back(BiomeHelper::InitBiomeAsync(_mapDesign));
  co_await engine::WhenAll(std::move(tasks));
  if (IsDying()) co_return;
  // Read anew after the dressing, so that a track cached before it doesn't count.
  const RailwaysData data = CombineRailwaysData(tiles, true);
  _eventDispatcherService->Raise(RailwaysUpdated{data});
}

void StageGeneratorView::ActualizeLevel(engine::Vector3 importantPosition) {
  const float z = importantPosition.z;
  // Behind means smaller z. At z 500, with 200 for loading, 250 behind and 300 in front, tiles
  // touching 300 to 700 are loaded and those outside 250 to 800 go.
  _tilesView->TryActualizeLevel({z - _tilesLoadingDistanceFromTrain, z + _tilesLoadingDistanceFromTrain},
                                {z - _tilesUnloadingDistanceBehindTrain, z + _tilesUnloadingDistanceInFrontOfTrain});
}

void LevelTilesUpdater::Describe(engine::TypeBuilder& type) {
  type.Class<LevelTilesUpdater>()
      .Base<Component>()
      .Field("_stageGeneratorView", &LevelTilesUpdater::_stageGeneratorView)
      .Option("Required");
}

void LevelTilesUpdater::OnFrame() {
  // While paused, tiles are neither loaded nor destroyed from here.
  if (_simulationService->IsPaused()) return;
  if (EntityController* player = _entityService->TryGettingPlayerEntity()) {
    _stageGeneratorView->ActualizeLevel(player->Transforms().root->Position());
  }
}

}  // namespace vantor
