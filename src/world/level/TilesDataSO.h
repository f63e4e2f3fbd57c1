#pragma once

#include "engine/content/DataAsset.h"
#include "railway/RailwaysData.h"

namespace vantor {

// What the level has to know of a tile before it is there.
struct TileData {
  static void Describe(engine::TypeBuilder& type);

  std::string name;  // the address of its template as well
  float size = 0;    // along z
  RailwaysData railways;
  bool isEmpty = false;  // nothing is known of that name
};
// Equal but for the last digits, whatever their names are.
bool ApproximatelyEqual(const TileData& a, const TileData& b);

// All tiles of the content. tools/tiles writes the asset.
class TilesDataSO : public engine::DataAsset {
 public:
  static void Describe(engine::TypeBuilder& type);

  // Of an unknown name a tile of the usual size, without a track.
  TileData GetTileData(std::string_view name) const;
  const std::vector<TileData>& Tiles() const noexcept { return _tilesData; }

 private:
  float defaultTileSize = 50;
  std::vector<TileData> _tilesData;
};

// The tiles among the templates of the content, as their files are now.
std::vector<TileData> ReadTilesOfContent();

}  // namespace vantor
