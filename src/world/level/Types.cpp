/*
 * Registers the types of the level with the engine and adds two checks of the content. CheckTiles
 * compares the tile asset with the templates, and CheckStages looks at the tiles a stage can end
 * with. Both report through tell and change nothing.
 */
#include <map>

#include "configuration/game/GameConfigDTO.h"
#include "engine/base/Format.h"
#include "engine/content/Content.h"
#include "engine/content/ContentChecks.h"
#include "entities/model/EntityView.h"
#include "world/level/DisableNavColliders.h"
#include "world/level/InfiniteLevelView.h"
#include "world/level/NavMeshUpdateManager.h"
#include "world/level/StageGeneratorView.h"
#include "world/level/TileView.h"
#include "world/level/TilesDataSO.h"
#include "world/level/TilesView.h"

namespace vantor {

namespace {

void CheckTiles(const TilesDataSO& tiles, const engine::ContentChecks::Tell& tell) {
  std::map<std::string_view, const TileData*> listed;
  // Keys and pointers refer into the asset's own list. Of equal names the last one stays, as in
  // GetTileData.
  for (const TileData& tile : tiles.Tiles()) listed[tile.name] = &tile;
  const std::vector<TileData> real = ReadTilesOfContent();
  for (const TileData& tile : real) {
    const auto found = listed.find(tile.name);
    if (found == listed.end() || !ApproximatelyEqual(*found->second, tile)) {
      tell(engine::Format("It doesn't know {0} as its template is now: run tools/tiles.", tile.name));
    }
    // What remains in the end is listed without a template. With A and B listed and templates B
    // and C, C is reported in this loop and A after it.
    if (found != listed.end()) listed.erase(found);
  }
  for (const auto& [name, tile] : listed) tell(engine::Format("There is no tile {0}: run tools/tiles.", name));
}

// A run is won at the entity of the last tile.
void CheckStages(const GameConfigDTO& config, const engine::ContentChecks::Tell& tell) {
  for (const StageConfigDTO& stage : config.level_design.stages) {
    if (stage.stagePools.empty()) continue;
    const std::string& last = stage.stagePools.back();
    const TilePoolsConfigDTO* pool = config.level_design.GetTilePoolById(last);
    // The last entry names either a pool, of which each tile is checked, or, when no such pool is
    // found, a single tile.
    for (const std::string& name : pool != nullptr ? pool->tiles : std::vector{last}) {
      const auto tile = engine::Content::Current().Load<engine::Template>(name);
      // A template that doesn't load is passed over here.
      if (tile && !tile->Root().Get<EntityView>()) {
        tell(engine::Format("{0} can't be won: {1} has no EntityView.", stage.stageId, name));
      }
    }
  }
}

}  // namespace

void RegisterWorldLevelTypes() {
  engine::TypeRegistry::Current()
      .Add<DisableNavColliders, InfiniteLevelView, LevelTilesUpdater, NavMeshUpdateManager, StageGeneratorView,
           TileView, TilesDataSO, TilesView>();
  engine::ContentChecks::Current().Add(&CheckTiles);
  engine::ContentChecks::Current().Add(&CheckStages);
}

}  // namespace vantor
