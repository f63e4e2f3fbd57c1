/*
 * Sets up a small application for tests: assets kept in code, the log, and the services that
 * entities need. A test constructs it, adds assets of its own with Put and mounts them, then
 * creates entities with Spawn from a Config. The services are public, so that a test can ask them
 * directly.
 */
#pragma once

#include "assets/address/Testing.h"
#include "core/log/Testing.h"
#include "core/services/Testing.h"
#include "entities/model/EntityService.h"
#include "entities/model/EntityView.h"

namespace vantor {

// An application in which entities live, made by code.
class TestEntities : public TestAssets {
 public:
  TestEntities() {
    Put("EntitiesConfig.asset.json",
        R"({"type": "vantor.EntitySystemConfig", "_entityUpdaterPrefab": "EntityUpdater"})");
    Put("EntityUpdater.template.json", R"({"components": [{"type": "vantor.EntityUpdater"}]})");
    Mount();
    LogEverything();
    engine::AssetLoader::Current().SetGate(engine::New<engine::LoadGate>());
    bus = Serve<EventDispatcherService>(*this);
    simulation = Serve<SimulationService>(*this);
    entities = Serve<EntityService>(*this);
    // Drops what the setup logged, so that a test can demand an empty log at its end.
    log.clear();
  }

  // An entity with these components, which lives already.
  template <class... Components>
  EntityController& Spawn(const engine::Ptr<EntityConfigSO>& config, engine::Transform* parent = nullptr) {
    // Created asleep, so that all components and the config are in place before the entity wakes.
    // The view comes after the given components.
    const engine::Ref<engine::SceneObject> object = engine::SceneObject::CreateAsleep(config->Id);
    (object->Add<Components>(), ...);
    auto& view = object->Add<EntityView>();
    view.SetEntityConfig(config);
    object->Transform().SetParent(parent);
    return view.Controller();
  }
  static engine::Ptr<EntityConfigSO> Config(std::string id, EEntityGroup group = EEntityGroup::DEFAULT,
                                            EntityTagList tags = {}) {
    auto config = engine::New<EntityConfigSO>();
    config->Id = std::move(id);
    config->Group = group;
    config->Tags = std::move(tags);
    return config;
  }

  engine::Ref<EventDispatcherService> bus;
  engine::Ref<SimulationService> simulation;
  engine::Ref<EntityService> entities;
};

}  // namespace vantor
