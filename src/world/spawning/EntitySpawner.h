#pragma once

#include <optional>

#include "entities/model/EntityComponent.h"
#include "entities/targeting/TargetBehaviourContainer.h"
#include "world/spawning/SpawnAreas.h"
#include "world/spawning/SpawnableEntity.h"
#include "world/spawning/SpawningData.h"

namespace vantor {

ENGINE_ENUM(EntitySpawnerAreaType, Anchors, Circle, Rect);

// Makes its entity a spawner: it spawns one of its entries at each of its updates, and what the SpawningController asks
// it for.
class EntitySpawner : public EntityComponent {
 public:
  static void Describe(engine::TypeBuilder& type);

  void SpawnEntities();
  // As many as it tells; one without a template gets an entry for each.
  void SpawnEntities(SpawningData data);
  // For developers: no enemy comes any more.
  static bool DebugSpawnersDisabled();
  static void SetDebugSpawnersDisabled(bool disabled);

  void OnInitialize() override;
  void OnReset(bool isBeingDestroyed) override;
  void OnUpdate() override { SpawnEntities(); }

  const IEntitySpawnerArea& Area() const;

 private:
  void OnSpawnEntities(const SpawnEntityEvent& event) { SpawnEntities(event.data); }
  void SpawnEntity(SpawningData data);
  EntityController& GetEntitiesParent() const;
  int CalculateSpawnPointsCount() const;
  engine::Vector3 GetSpawnPosition();

  float _spawnRadius = 0;  // around each point of the area
  bool _spawnOnNavMesh = false;
  TargetBehaviourContainer _lookAtTarget;
  std::vector<SpawnableEntity> _spawnableEntities;
  bool _useCustomParent = false;
  TargetBehaviourContainer _customParentTargetBehaviour;
  bool _takeCountFromSpawnableEntities = true;
  int _customSpawnPointsCount = 1;
  EntitySpawnerAreaType _areaType = EntitySpawnerAreaType::Anchors;
  EntitySpawnerCircleArea _circleArea;
  EntitySpawnerRectArea _rectArea;
  EntitySpawnerAnchorsArea _anchorsArea;

  std::optional<std::vector<engine::Vector3>> _localSpawnPositions;  // from the first need on
  size_t _nextLocalSpawnPositionIndex = 0;
};

}  // namespace vantor
