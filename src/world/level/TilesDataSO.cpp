/*
 * Answers what is known of a tile by its name, and can gather the same data afresh from the
 * templates. GetTileData reads the stored list, ReadTilesOfContent the content itself, and
 * ApproximatelyEqual lets the two be compared.
 */
#include "world/level/TilesDataSO.h"

#include "core/values/MathHelper.h"
#include "engine/content/Content.h"
#include "engine/types/Describe.h"
#include "railway/RailwaySegment.h"
#include "world/level/TileView.h"

namespace vantor {

void TileData::Describe(engine::TypeBuilder& type) {
  // isEmpty isn't among the fields, so stored tiles keep its default of false.
  type.Class<TileData>()
      .Field("_name", &TileData::name)
      .OldName("Name")
      .Field("_size", &TileData::size)
      .Field("_railways", &TileData::railways);
}

void TilesDataSO::Describe(engine::TypeBuilder& type) {
  type.Class<TilesDataSO>()
      .Base<DataAsset>()
      .Field("defaultTileSize", &TilesDataSO::defaultTileSize)
      .Field("_tilesData", &TilesDataSO::_tilesData)
      .OldName("TilesData");
}

bool ApproximatelyEqual(const TileData& a, const TileData& b) {
  return FastApproximately(a.size, b.size) && ApproximatelyEqual(a.railways, b.railways);
}

TileData TilesDataSO::GetTileData(std::string_view name) const {
  // The last one of a name counts.
  const auto found =
      std::find_if(_tilesData.rbegin(), _tilesData.rend(), [name](const TileData& tile) { return tile.name == name; });
  if (found != _tilesData.rend()) return *found;
  // The true marks the size as a mere default, so that a caller can tell this from a tile that is
  // really listed.
  return {std::string(name), defaultTileSize, {}, true};
}

std::vector<TileData> ReadTilesOfContent() {
  engine::Content& content = engine::Content::Current();
  std::vector<TileData> tiles;
  for (const std::string& id : content.Ids("tiles")) {
    const auto tree = content.Load<engine::Template>(id);
    const auto view = tree ? tree->Root().Get<TileView>() : engine::Ref<TileView>();
    // The id serves as the name, by which the result can be matched with the stored list.
    // Templates without a TileView on their root are left out.
    if (view) tiles.push_back({id, view->TileLength(), GetRailwaysDataInObject(engine::Ref(&tree->Root()))});
  }
  return tiles;
}

}  // namespace vantor
