#pragma once

#include "entities/model/EntityComponent.h"
#include "entities/simulation/SimulationService.h"
#include "railway/RailwaysController.h"
#include "world/gameplay/GameplayService.h"

namespace vantor {

// Lays the parts that belong to the way beside each new track, in even distances.
class EntityWayRewardsSpawner : public EntityComponent {
 public:
  static void Describe(engine::TypeBuilder& type);
  void OnWake() override;
  void OnDestroy() override;

 private:
  void OnRailwaysGenerated(const RailwaysGenerated&);

  PoolableAssetReference _rewardPrefab;
  float _distanceBetweenRewards = 0;
  float _startOffset = 0, _endOffset = 0;  // free of rewards
  CachedService<EventDispatcherService> _eventDispatcherService;
  CachedService<GameplayService> _gameplayService;
};

// An enemy that may drop parts at the end of its life.
class EntityDeathRewardSpawner : public EntityComponent {
 public:
  static void Describe(engine::TypeBuilder& type);
  void OnInitialize() override { _firstFrame = _simulationService->SimulationFrame(); }
  void OnReset(bool isBeingDestroyed) override;

 private:
  PoolableAssetReference _rewardPrefab;
  int _entitiesCountPer100Percent = 0;  // pickups, if it dropped all parts that enemies have
  int _maxEntitiesCount = 0;
  CachedService<SimulationService> _simulationService;
  CachedService<GameplayService> _gameplayService;
  int _firstFrame = 0;
};

}  // namespace vantor
