#include "world/level/Types.h"

#include <map>

#include "engine/base/Format.h"
#include "engine/content/ContentChecks.h"
#include "world/level/DisableNavColliders.h"
#include "world/level/NavMeshUpdateManager.h"
#include "world/level/StageGeneratorView.h"
#include "world/level/TileView.h"
#include "world/level/TilesDataSO.h"
#include "world/level/TilesView.h"

namespace vantor {

namespace {

void CheckTiles(const TilesDataSO& tiles, const engine::ContentChecks::Tell& tell) {
  std::map<std::string_view, const TileData*> listed;
  for (const TileData& tile : tiles.Tiles()) listed[tile.name] = &tile;
  const std::vector<TileData> real = ReadTilesOfContent();
  for (const TileData& tile : real) {
    const auto found = listed.find(tile.name);
    if (found == listed.end() || !ApproximatelyEqual(*found->second, tile)) {
      tell(engine::Format("It doesn't know {0} as its template is now: run tools/tiles.", tile.name));
    }
    if (found != listed.end()) listed.erase(found);
  }
  for (const auto& [name, tile] : listed) tell(engine::Format("There is no tile {0}: run tools/tiles.", name));
}

}  // namespace

void RegisterWorldLevelTypes() {
  engine::TypeRegistry::Current()
      .Add<DisableNavColliders, LevelTilesUpdater, NavMeshUpdateManager, StageGeneratorView, TileView, TilesDataSO,
           TilesView>();
  engine::ContentChecks::Current().Add(&CheckTiles);
}

}  // namespace vantor
