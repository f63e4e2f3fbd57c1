/*
 * Gives a tile its index, its dressing for the biome and its track, which is read from the tile's
 * object and then cached. CombineRailwaysData joins the tracks of several tiles.
 */
#include "world/level/TileView.h"

#include "engine/scene/SceneObject.h"
#include "engine/types/Describe.h"
#include "railway/RailwaySegment.h"
#include "world/biomes/BiomeService.h"

namespace vantor {

void TileView::Describe(engine::TypeBuilder& type) {
  type.Class<TileView>()
      .Base<Component>()
      .Field("_tileLength", &TileView::_tileLength)
      .Field("_index", &TileView::_index)
      .Field("_railwaysContainer", &TileView::_railwaysContainer);
}

engine::Vector3 TileView::Position() const { return Transform().Position(); }

engine::Task<> TileView::InitAsync(int index) {
  _index = index;
  return InitBiomeAsync();
}

engine::Task<> TileView::InitBiomeAsync() { return BiomeHelper::InitBiomeAsync(engine::Ref(&Owner())); }

const RailwaysData& TileView::GetRailwaysData(bool forceUpdate) {
  // Neither moving the tile nor dressing it again drops the cache; that takes forceUpdate. Callers
  // get a reference to the cached value, so a later update changes what they hold.
  if (forceUpdate || !_railwaysDataCache) _railwaysDataCache = GetRailwaysDataInObject(engine::Ref(&Owner()));
  return *_railwaysDataCache;
}

RailwaysData CombineRailwaysData(const std::vector<engine::Ref<TileView>>& tiles, bool forceUpdate) {
  RailwaysData combined;
  for (const engine::Ref<TileView>& tile : tiles) combined.Add(tile->GetRailwaysData(forceUpdate));
  return combined;
}

}  // namespace vantor
