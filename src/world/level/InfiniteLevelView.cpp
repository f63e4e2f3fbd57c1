/*
 * Keeps an endless track under the train by moving the rearmost tile to the front once the train
 * is far enough along. The train's CURRENT_POSITION counts from the start of the first active
 * tile, so each move takes that tile's length off it. After the moves the track is combined anew
 * and announced, and only then is the position written. The constant environment follows the train
 * later in the frame.
 */
#include "world/level/InfiniteLevelView.h"

#include "core/objects/TransformHelper.h"
#include "engine/particles/ParticleSystem.h"
#include "engine/scene/Scene.h"
#include "engine/types/Describe.h"
#include "entities/movement/EntityRailsMovement.h"
#include "world/level/TileView.h"

namespace vantor {

namespace {

// Bounds the loop, which tiles of length 0 would never let end. Whatever remains is done in the
// next frame, as the position reached is stored.
constexpr int kMostMoves = 100;  // in a frame
constexpr float kFarthest = 5000;

}  // namespace

void InfiniteLevelView::Describe(engine::TypeBuilder& type) {
  type.Class<InfiniteLevelView>()
      .Base<Component>()
      .Field("_initialTile", &InfiniteLevelView::_initialTile)
      .Option("Required")
      .Field("_switchingTiles", &InfiniteLevelView::_switchingTiles)
      .Field("_constantEnvironment", &InfiniteLevelView::_constantEnvironment)
      .Field("_tilesCountToStartTileReplacement", &InfiniteLevelView::_tilesCountToStartTileReplacement)
      .Field("_entityRailsMovement", &InfiniteLevelView::_entityRailsMovement)
      .Option("Required");
}

void InfiniteLevelView::OnStart() {
  _activeTiles = {_initialTile};
  _activeTiles.insert(_activeTiles.end(), _switchingTiles.begin(), _switchingTiles.end());
  for (size_t i = 0; i < _activeTiles.size(); ++i) {
    // With a first tile of 30, three of 50 and a count of 2, the end is at 180 and replacement
    // starts beyond 80.
    const float length = _activeTiles[i]->TileLength();
    _levelEndPosition += length;
    if (static_cast<int>(i) < _tilesCountToStartTileReplacement) _distanceToStartTileReplacement += length;
  }
  const float z = _entityRailsMovement->Transform().Position().z;
  for (const auto& transform : _constantEnvironment) {
    _constantEnvironmentOffsets.push_back(transform->Position().z - z);
  }
}

// Nothing moves before the track is there: the tiles are still being dressed.
void InfiniteLevelView::UpdateRails() {
  const engine::Ref<RailwaysController>& railways = RailwaysController::Current();
  if (!railways || !railways->Cache()->IsValid()) return;
  EntityController& train = _entityRailsMovement->Controller();
  float position = train.GetParameterValue(EntityParameters::CURRENT_POSITION, EEntityParameterMode::Base);
  if (_activeTiles.size() < 2 || position <= _distanceToStartTileReplacement) return;
  // With those lengths, a position of 200 takes three moves: 170, 120, 70.
  for (int moves = 0; moves < kMostMoves && _activeTiles.size() > 1; ++moves) {
    position -= _activeTiles.front()->TileLength();
    MoveFirstTile();
    if (position <= _distanceToStartTileReplacement) break;
  }
  // Comes before the track is combined, so that the track is taken from the final places.
  if (const float way = _activeTiles.front()->Position().z; way > kFarthest) ComeBack(way);
  const RailwaysData data = CombineRailwaysData(_activeTiles, true);
  _eventDispatcherService->Raise(RailwaysUpdated{data});
  train.SetParameter(EntityParameters::CURRENT_POSITION, position);
}

void InfiniteLevelView::MoveFirstTile() {
  const engine::Ref<TileView> tile = _activeTiles.front();
  _activeTiles.erase(_activeTiles.begin());
  // The end included this tile's length although it lies before the origin. Taking it off turns
  // 180 into 150, right behind tiles at 0, 50 and 100.
  if (tile == _initialTile) {
    _levelEndPosition -= tile->TileLength();
    _initialTile = {};
    tile->Owner().SetActive(false);
    return Destroy(&tile->Owner());
  }
  // Indices go on growing, so a tile that comes again gets a new one.
  tile->ChangeIndex(_activeTiles.back()->Index() + 1);
  tile->Transform().SetPosition({0, 0, _levelEndPosition});
  tile->Transform().MoveLast();
  _levelEndPosition += tile->TileLength();
  _activeTiles.push_back(tile);
}

// Shifts tiles, train and particles by the same way, so nothing moves against the rest. With tiles
// of 50 the first one is caught at 5050 and returns to 0. The train's position on the track needs
// no change, being counted from that tile.
void InfiniteLevelView::ComeBack(float way) {
  const engine::Vector3 back{0, 0, -way};
  const auto move = [&](engine::Transform& transform) { transform.SetPosition(transform.Position() + back); };
  for (const auto& tile : _activeTiles) move(tile->Transform());
  _levelEndPosition -= way;
  move(_entityRailsMovement->Transform());
  for (const auto& particles : engine::SceneWorld::Current().FindAll<engine::ParticleSystem>()) particles->Shift(back);
}

void InfiniteLevelView::UpdateEnvironment() {
  const float z = _entityRailsMovement->Transform().Position().z;
  for (size_t i = 0; i < _constantEnvironment.size(); ++i) {
    SetPosition(*_constantEnvironment[i], kKept, kKept, z + _constantEnvironmentOffsets[i]);
  }
}

}  // namespace vantor
