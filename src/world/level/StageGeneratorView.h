#pragma once

#include "engine/scene/SceneObject.h"
#include "framework/events/EventDispatcherService.h"
#include "framework/managers/Managers.h"

namespace engine {
class NavigationSurface;
}

namespace vantor {

class EntityService;
class NavMeshUpdateManager;
class SimulationService;
class TilesView;

// Makes the level of the present stage, and keeps what is near the train there.
class StageGeneratorView : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder& type);

  // Ends when one can set out: the first tiles and the ground to walk on are there, and the track of the whole stage is
  // known.
  engine::Task<> LoadLevel();
  // The same for a backdrop, whose tiles stand in the scene.
  engine::Task<> TryInitFakePreloadedLevelAsync();
  bool IsFakePreloadedLevel() const noexcept { return _isFakePreloadedLevel; }
  // Around the z of this position.
  void ActualizeLevel(engine::Vector3 importantPosition);

 private:
  engine::Task<> LoadLevelSteps();
  void KeepDistancesInOrder();

  engine::Ref<TilesView> _tilesView;
  engine::Ref<engine::NavigationSurface> _navMeshSurface, _navMeshSurfaceVehicle, _navMeshSurfaceFlying;
  engine::Ref<engine::SceneObject> _mapDesign;  // what belongs to no tile
  bool _isFakePreloadedLevel = false;
  float _tilesLoadingDistanceFromTrain = 0;
  float _tilesUnloadingDistanceInFrontOfTrain = 0, _tilesUnloadingDistanceBehindTrain = 0;
  CachedService<EventDispatcherService> _eventDispatcherService;
  CachedManager<NavMeshUpdateManager> _navMeshUpdaterManager;
  bool _tilesLoading = false;
};

// Lets the level follow the train while the simulation runs.
class LevelTilesUpdater : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder& type);
  void OnFrame() override;

 private:
  engine::Ref<StageGeneratorView> _stageGeneratorView;
  CachedService<SimulationService> _simulationService;
  CachedService<EntityService> _entityService;
};

}  // namespace vantor
