#pragma once

#include "configuration/types/EntityParameterBaseValue.h"
#include "engine/content/AssetReference.h"
#include "entities/model/EntityCatalog.h"
#include "entities/simulation/SimulationService.h"

namespace vantor {

// On the event bus. There is one player entity: the train.
struct PlayerEntitySpawnedEvent {
  EntityController& playerEntity;
};
struct PlayerEntityDestroyedEvent {};

// What the player's progress adds to entities of certain tags. The service of the train road registers itself.
class ITrainRoadRewards {
 public:
  void ApplyRewardsToEntity(EntityController& entity);
  // What it adds to parameters of the entity.
  virtual std::vector<EntityParameterBaseValue> RewardsFor(const EntityController& entity) = 0;

 protected:
  ~ITrainRoadRewards() = default;
};

class EntitySystemConfig : public engine::DataAsset {
 public:
  static void Describe(engine::TypeBuilder& type);
  // None, after a word to the log, when the content has none.
  static engine::Ptr<EntitySystemConfig> Instance();
  const engine::AssetReference& EntityUpdaterPrefab() const noexcept { return _entityUpdaterPrefab; }
  float UpdateInterval() const noexcept { return ControllersUpdateInterval; }

 private:
  engine::AssetReference _entityUpdaterPrefab;
  float ControllersUpdateInterval = 0.1f;
};

// Knows all living entities, and updates them in each frame while the simulation runs.
class EntityService : public engine::Shared, public IService, public IServiceWithDependencies {
 public:
  static void Describe(engine::TypeBuilder& type);

  std::vector<const engine::TypeInfo*> GetDependencyClasses() const override;
  engine::Task<ServiceInitializationResponse> AsyncInit() override;
  void ResetService() override;  // entities survive, and stand still until the next start

  const engine::Ptr<vantor::EntityCatalog>& EntityCatalog() const noexcept { return _catalog; }
  EntityControllers GetControllers(EntityControllerRequest request = {}) const {
    return _catalog->GetControllers(std::move(request));
  }
  // The first one; none when there is none. More than one is told to the log.
  EntityController* GetController(EntityControllerRequest request) const;

  // None while there is no player entity, or its object is gone.
  EntityController* TryGettingPlayerEntity() const;
  // None ends the life of the present one, and with it the run.
  void SetPlayerEntity(EntityController* entity);

  void SetTrainRoad(engine::Ref<ITrainRoadRewards> trainRoad);
  const engine::Ref<ITrainRoadRewards>& TrainRoad() const noexcept { return _trainRoad; }

  // Some times a second, with the seconds of the interval.
  engine::Event<void(float)> OnInterval;

 private:
  engine::Ptr<vantor::EntityCatalog> _catalog = engine::New<vantor::EntityCatalog>();
  engine::Ref<ITrainRoadRewards> _trainRoad;
  CachedService<EventDispatcherService> _eventDispatcher;
};

}  // namespace vantor
