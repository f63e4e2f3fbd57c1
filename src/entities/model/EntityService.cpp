/*
 * Starts and stops the updating of entities, and finds them and the player through a catalogue.
 * AsyncInit looks for an updater in the scene or makes one from the config's prefab, takes over
 * the catalogue it may already have, and hands itself to it. The updater outlives the service, so
 * ResetService only stops it, and the next start carries on with the same entities.
 * SetPlayerEntity tells the bus who comes and goes.
 */
#include "entities/model/EntityService.h"

#include "assets/address/AddressableAssetsUtility.h"
#include "core/services/ConfigGetter.h"
#include "engine/base/LogConsole.h"
#include "engine/scene/Scene.h"
#include "engine/types/Describe.h"
#include "entities/model/EntityEvents.h"
#include "entities/model/EntityUpdater.h"

namespace vantor {

using engine::SceneWorld;

void ITrainRoadRewards::ApplyRewardsToEntity(EntityController& entity) {
  for (const EntityParameterBaseValue& reward : RewardsFor(entity)) {
    // Added and not set, so a reward goes on top of what the parameter already holds.
    entity.AddParameter(reward.Resolved(), reward.Value, ParameterChangeInfo::Service());
  }
}

void EntitySystemConfig::Describe(engine::TypeBuilder& type) {
  type.Class<EntitySystemConfig>()
      .Base<DataAsset>()
      .Field("_entityUpdaterPrefab", &EntitySystemConfig::_entityUpdaterPrefab)
      .Option("Required")
      .Field("ControllersUpdateInterval", &EntitySystemConfig::ControllersUpdateInterval);
}

engine::Ptr<EntitySystemConfig> EntitySystemConfig::Instance() {
  return ConfigGetter::GetConfigOrCreateInEditor<EntitySystemConfig>("", "EntitiesConfig");
}

void EntityService::Describe(engine::TypeBuilder& type) { type.Class<EntityService>().Base<IService>(); }

std::vector<const engine::TypeInfo*> EntityService::GetDependencyClasses() const {
  return ServiceTypes<SimulationService, EventDispatcherService>();
}

namespace {

// Each thing that the start needs is told to the log, there or not.
bool Has(bool isThere, const std::string& found, const std::string& missing) {
  engine::LogInfo(isThere ? "EntityService: " + found : "EntityService ERROR: " + missing);
  return isThere;
}

}  // namespace

engine::Task<ServiceInitializationResponse> EntityService::AsyncInit() {
  Has(static_cast<bool>(_eventDispatcher.TryCache()), "EventDispatcherService bound", "EventDispatcherService is null");
  const engine::Ptr<EntitySystemConfig> config = EntitySystemConfig::Instance();
  // The order matters: the second check reads config, and is reached only when the first has found
  // one.
  if (!Has(config != nullptr, "EntitySystemConfig loaded", "EntitySystemConfig.Instance is null") ||
      !Has(!config->EntityUpdaterPrefab().IsEmpty(), "EntityUpdaterPrefab found", "EntityUpdaterPrefab is null")) {
    co_return ServiceInitializationResponse::Failure;
  }
  // That of an earlier start goes on, and knows the living.
  engine::Ref<EntityUpdater> updater = SceneWorld::Current().FindFirst<EntityUpdater>();
  if (!updater) {
    updater = co_await AddressableAssetsUtility::InstantiateAssetAsync<EntityUpdater>(config->EntityUpdaterPrefab(), {},
                                                                                      false);
  }
  if (!Has(static_cast<bool>(updater), "EntityUpdater component found", "EntityUpdater component is missing")) {
    co_return ServiceInitializationResponse::Failure;
  }
  SceneWorld::Current().KeepForever(updater->Owner());
  // Without this a new service would keep the empty catalogue it was made with, and know none of
  // the entities from an earlier start.
  if (updater->EntityCatalog()) {
    _catalog = updater->EntityCatalog();
  } else {
    engine::LogInfo("EntityService: EntityCatalog created");
  }
  // Comes after the choice of the catalogue, because the updater gets this service here.
  updater->Initialize(*this, config->UpdateInterval());
  engine::LogInfo("EntityService: EntityUpdater initialized");
  co_return ServiceInitializationResponse::Success;
}

void EntityService::ResetService() {
  if (const auto updater = SceneWorld::Current().FindFirst<EntityUpdater>()) updater->Stop();
}

void EntityService::SetTrainRoad(engine::Ref<ITrainRoadRewards> trainRoad) {
  _trainRoad = std::move(trainRoad);
  if (_trainRoad) engine::LogInfo("EntityService: TrainRoadService bound");
}

EntityController* EntityService::GetController(EntityControllerRequest request) const {
  const EntityControllers controllers = _catalog->GetControllers(request);
  auto walk = controllers.begin();
  if (walk == controllers.end()) return nullptr;
  EntityController& first = *walk;
  // One step further tells whether there is a second, without counting them all. The first is
  // returned all the same.
  if (++walk != controllers.end()) {
    engine::LogWarning("Multiple controllers found for request " + request.ToString());
  }
  return &first;
}

EntityController* EntityService::TryGettingPlayerEntity() const {
  const auto& player = _catalog->playerEntity;
  // The catalogue's pointer can outlast the object in the scene, so the entity's target is asked
  // too.
  return player && player->Transforms().target ? player.Get() : nullptr;
}

void EntityService::SetPlayerEntity(EntityController* entity) {
  if (_catalog->playerEntity == entity) return;
  // Stored before anybody is told. A listener of the reset may call this again with none, which
  // then ends at the test above, so the destroyed event is raised once. The local pointer still
  // holds the old entity for its reset.
  const auto old = std::exchange(_catalog->playerEntity, engine::Ptr(entity));
  const auto& bus = _eventDispatcher.Cache();
  if (entity != nullptr) return bus->Raise(PlayerEntitySpawnedEvent{*entity});
  // The old one can't be none here: entity is none, and none after none has returned at the top.
  old->EventDispatcher()->Raise<DoResetEntityEvent>();
  bus->Raise<PlayerEntityDestroyedEvent>();
}

}  // namespace vantor
