#pragma once

#include "engine/base/Shared.h"

// Events of the level on the event bus. Its track comes with RailwaysUpdated (railway/RailwaysData.h).
namespace vantor {

class TileView;

// A tile of the stage has come and wears its biome.
struct LevelTileLoaded {
  engine::Ref<TileView> tileView;
  int tileIndex = 0;   // among the tiles of the stage
  int tilesCount = 0;  // of the whole stage, so that the last tile is known
};

// All tiles that belong around the train are there, and those left behind are gone.
struct LevelTilesActualized {};

// Somebody wants the stage drawn anew.
struct LevelReloadingRequested {};

}  // namespace vantor
