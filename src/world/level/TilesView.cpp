/*
 * Lays the tiles of a stage end to end along z, and creates or destroys their objects as ranges of
 * z demand. FillTileDatas makes the list; LoadLevelPart and TryActualizeLevel choose from it
 * through StartLoading, and RunActualizationTasksAsync waits for the batch. _tilesLoading keeps a
 * second batch from starting meanwhile. ClearLevel raises _level, and code that resumes after a
 * wait compares it with the number it remembers, to drop what belongs to a former stage.
 */
#include "world/level/TilesView.h"

#include <set>

#include "core/async/TasksExtensions.h"
#include "core/log/ZelLog.h"
#include "core/objects/GameObjectExtensions.h"
#include "engine/base/App.h"
#include "engine/content/AssetLoader.h"
#include "engine/content/Content.h"
#include "engine/scene/Scene.h"
#include "engine/types/Describe.h"
#include "progress/chapters/StagesService.h"
#include "world/biomes/BiomeService.h"
#include "world/level/LevelEvents.h"
#include "world/level/NavMeshUpdateManager.h"
#include "world/level/TileView.h"

namespace vantor {

using engine::Ref;
using engine::Task;

namespace {

constexpr double kRetryDelay = 1;  // seconds

double Now() { return engine::App::Current().Time().unscaledTime; }

}  // namespace

void TilesView::Describe(engine::TypeBuilder& type) {
  type.Class<TilesView>().Base<Component>().Field("_tilesDataSO", &TilesView::_tilesDataSO).Option("Required");
}

void TilesView::ClearLevel() {
  // Loads still under way see the new number when they resume, and destroy what they bring.
  ++_level;
  _tiles.clear();
  _maxTileLength = 0;
  // A batch of the former level leaves this flag alone when it ends, so it has to be lowered here.
  _tilesLoading = false;
  for (const Ref<engine::SceneObject>& tile : GetChildren(Owner())) DestroyNow(tile);
}

void TilesView::FillTileDatas() {
  _tiles.clear();
  _maxTileLength = 0;
  float length = 0;
  for (const std::string& name : _stagesService->GenerateNewStage()) {
    TileData data = _tilesDataSO->GetTileData(name);
    // A tile that the asset doesn't list but that has a template stays, with the default size and
    // no track.
    if (data.isEmpty && !engine::Content::Current().Exists(name)) {  // the train would stand at its edge for ever
      ZelLog::Error("There is no tile " + name + ": the stage goes on with the next one.");
      continue;
    }
    Tile& tile = _tiles.emplace_back();
    tile.data = std::move(data);
    // Sizes 50, 30 and 50 give the centers 25, 65 and 105. A name passed over above adds no
    // length, and so leaves no gap.
    tile.offsetCenter = length + tile.data.size / 2;
    length += tile.data.size;
    _maxTileLength = std::max(_maxTileLength, tile.data.size);
  }
}

RailwaysData TilesView::CombineRailwaysData() const {
  RailwaysData combined;
  for (const Tile& tile : _tiles) {
    // The stored track is relative to the tile's origin, which lies at its center.
    const auto toWorld = engine::Matrix4::FromPose({0, 0, tile.offsetCenter}, {}, engine::kOne);
    for (const RailwaysData::SplineData& data : tile.data.railways.Splines()) {
      combined.Add({toWorld * data.localToWorldMatrix, data.spline});
    }
  }
  return combined;
}

Task<> TilesView::PreloadTiles() {
  // A set, so that a tile that occurs several times is asked for once.
  std::set<std::string> names;
  for (const Tile& tile : _tiles) names.insert(tile.data.name);
  const int level = _level;
  std::vector<engine::Ptr<engine::AssetLoad>> templates =
      co_await engine::AssetLoader::Current().LoadAll({names.begin(), names.end()});
  std::vector<engine::TaskBase> dressings;
  for (const auto& load : templates) {
    if (const auto root = load->Get<engine::SceneObject>()) {
      dressings.push_back(BiomeHelper::PreloadAsync(Ref(root.Get())));
    }
  }
  co_await engine::WhenAll(std::move(dressings));
  // After the swap the local list holds the former templates, which are released only now that the
  // new ones are there. If the level has changed meanwhile, the new ones are released instead.
  if (IsAlive() && level == _level) templates.swap(_templates);
  for (const auto& load : templates) engine::AssetLoader::Current().Release(load);
}

void TilesView::ReleaseTemplates() {
  for (const auto& load : std::exchange(_templates, {})) engine::AssetLoader::Current().Release(load);
}

Task<> TilesView::LoadLevelPart(FloatRange range) {
  if (_tilesLoading) co_return;
  const Task<> loading = RunActualizationTasksAsync(StartLoading(range));
  co_await Settled(loading);
  // A failure goes to the log and not to the caller, so the level goes on without that tile until
  // it is tried again.
  loading.Forget(LogTaskException);
}

void TilesView::TryActualizeLevel(FloatRange loadingRange, FloatRange unloadingRange) {
  if (_tilesLoading) return;
  const int level = _level;
  std::vector<engine::TaskBase> loads = StartLoading(loadingRange);
  bool isChanged = !loads.empty();
  // Should the level be cleared by something called in here, _tiles is no longer the list that
  // this loop began with.
  for (size_t i = 0; i < _tiles.size() && level == _level; ++i) {
    // A tile still on its way has no object yet and is left to finish.
    if (!_tiles[i].object || _tiles[i].OffsetRange().Intersects(unloadingRange)) continue;
    UnloadTile(_tiles[i]);
    isChanged = true;
  }
  // Also runs without loads when tiles have only gone, so that LevelTilesActualized is raised for
  // them too.
  if (isChanged && level == _level) RunActualizationTasksAsync(std::move(loads)).Forget();
}

std::vector<engine::TaskBase> TilesView::StartLoading(FloatRange range) {
  std::vector<engine::TaskBase> loads;
  for (size_t i = 0; i < _tiles.size(); ++i) {
    Tile& tile = _tiles[i];
    if (tile.isLoaded || tile.retryTime > Now() || !tile.OffsetRange().Intersects(range)) continue;
    // Set before the call, because LoadTile takes it back on failure and the other order could
    // overwrite that.
    tile.isLoaded = true;
    loads.push_back(LoadTile(i));
  }
  return loads;
}

Task<> TilesView::RunActualizationTasksAsync(std::vector<engine::TaskBase> loads) {
  const int level = _level;
  _tilesLoading = true;
  const engine::SceneEra era;
  std::exception_ptr error;
  try {
    co_await engine::WhenAll(std::move(loads));
  } catch (...) {
    error = std::current_exception();
  }
  // By now the flag may belong to a batch of the new level.
  if (level != _level || era.IsOver()) co_return;
  _tilesLoading = false;
  if (error) std::rethrow_exception(error);
  _eventDispatcherService->Raise(LevelTilesActualized());
}

Task<> TilesView::LoadTile(size_t index) {
  const int level = _level;
  const engine::SceneEra era;
  // Name and position are copied, since _tiles may be emptied or filled anew during the waits.
  const std::string name = _tiles[index].data.name;
  const engine::Vector3 position{0, 0, _tiles[index].offsetCenter};
  Ref<engine::SceneObject> object;
  std::exception_ptr error;
  try {
    object = co_await engine::AssetLoader::Current().Instantiate(name, position, {}, Ref(&Transform()));
    co_await engine::NextFrame();  // to copy a tile is enough for one frame, to dress it for another
    const Ref<TileView> view = object->Get<TileView>();
    co_await (view ? view->InitAsync(static_cast<int>(index)) : BiomeHelper::InitBiomeAsync(object));
  } catch (...) {
    error = std::current_exception();
  }
  if (!IsAlive() || level != _level || era.IsOver()) {  // the stage that wanted it is gone
    Destroy(object);
    co_return;
  }

  // Fetched only after the waits and the check of the level; a reference from before could point
  // into a list that is gone.
  Tile& tile = _tiles[index];
  if (error) {
    Destroy(object);
    tile.isLoaded = false;
    // A failure at second 10 keeps StartLoading from choosing the tile again before second 11.
    tile.retryTime = Now() + kRetryDelay;
    std::rethrow_exception(error);
  }
  tile.object = object;
  if (const Ref<TileView> view = object->Get<TileView>()) {
    _navMeshUpdaterManager->RegisterTile(view);
    _eventDispatcherService->Raise(LevelTileLoaded{view, static_cast<int>(index), static_cast<int>(_tiles.size())});
  }
}

void TilesView::UnloadTile(Tile& tile) {
  // The view is reached through the object, so this comes before the object is destroyed and let
  // go.
  if (const Ref<TileView> view = tile.object->Get<TileView>()) _navMeshUpdaterManager->UnregisterTile(view);
  Destroy(tile.object);
  tile.object = {};
  // The tile can be loaded again when a range touches it once more.
  tile.isLoaded = false;
}

}  // namespace vantor
