#pragma once

#include "engine/scene/SceneObject.h"
#include "framework/events/EventDispatcherService.h"

namespace vantor {

class EntityRailsMovement;
class TileView;

// A level without an end: the tiles that the train has left behind come again in front of it. All of them have one
// length: the first stands in the origin, and the next ones a length apart. Before them lies a tile that comes only
// once, and may be of any length. Far away numbers get too coarse for pictures: then everything comes back.
class InfiniteLevelView : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder& type);
  const std::vector<engine::Ref<TileView>>& ActiveTiles() const noexcept { return _activeTiles; }  // from the rear on

  void OnStart() override;
  void OnFrame() override { UpdateRails(); }
  void OnLateFrame() override { UpdateEnvironment(); }

 private:
  void UpdateRails();
  void UpdateEnvironment();
  void MoveFirstTile();
  void ComeBack(float way);

  engine::Ref<TileView> _initialTile;
  std::vector<engine::Ref<TileView>> _switchingTiles;
  std::vector<engine::Ref<engine::Transform>> _constantEnvironment;  // keeps its distance to the train
  int _tilesCountToStartTileReplacement = 0;                         // that the train has to pass before
  engine::Ref<EntityRailsMovement> _entityRailsMovement;

  std::vector<engine::Ref<TileView>> _activeTiles;
  std::vector<float> _constantEnvironmentOffsets;
  CachedService<EventDispatcherService> _eventDispatcherService;
  float _distanceToStartTileReplacement = 0;
  float _levelEndPosition = 0;  // where the next tile goes
};

}  // namespace vantor
