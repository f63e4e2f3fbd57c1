/*
 * Builds fighting entities for tests out of JSON text. Make writes a template file, mounts it,
 * loads and instantiates it, and returns the controller of the new entity. The constructor puts
 * down a pool configuration without pools; UsePools overwrites it and waits until the pools are
 * ready.
 */
#pragma once

#include "assets/pools/ObjectPoolingManager.h"
#include "entities/targeting/Testing.h"

namespace vantor {

// Entities of authored components, which can fight:
//
//   test.Make("Rat", "ENEMY", {0, 0, 5}, R"({"type": "vantor.EntityHealth", "_health": 100})")
class TestFight : public TestTargets {
 public:
  TestFight() { PutPools({}); }

  // For templates whose objects are needed more than once. Comes before anything is spawned.
  void UsePools(std::initializer_list<std::string> templates) {
    // The new configuration has to be in place before the pools are initialized from it.
    PutPools(templates);
    Serve<ManagersLocatorService>(*this);
    Await(engine::SceneObject::Create("Pools")->Add<ObjectPoolingManager>().InitializePools());
  }

  EntityController& Make(const std::string& id, const std::string& group, engine::Vector3 place,
                         const std::string& components, const std::string& more = "") {
    // The number of templates so far keeps the files apart: two calls with "Rat" can give Rat0 and
    // Rat1, while the id inside the configuration stays "Rat".
    const std::string name = id + std::to_string(_templates.size());
    Put(name + ".template.json", Authored(id, group, components, more));
    Mount();
    const auto& made = _templates.emplace_back(engine::Content::Current().Load<engine::Template>(name));
    EntityController& entity = made->Instantiate()->Get<EntityView>()->Controller();
    // The entity is moved only after it was instantiated, so whatever its components do while
    // being created happens at the template's own place.
    entity.Transforms().root->SetPosition(place);
    return entity;
  }
  // A template; more are fields of its root.
  static std::string Authored(const std::string& id, const std::string& group, const std::string& components,
                              const std::string& more = "", const std::string& config = "") {
    // The pieces are pasted in as text. config and more follow a finished field and must bring
    // their own leading comma, while components must not, since the comma before it is added here
    // when there are any.
    return R"({"name": ")" + id + R"(", "components": [{"type": "vantor.EntityView", "_entityConfig":
             {"type": "vantor.EntityConfigSO", "Id": ")" +
           id + R"(", "Group": ")" + group + "\"" + config + "}}" + (components.empty() ? "" : ", ") + components +
           "]" + more + "}";
  }

  static float HealthOf(EntityController& entity) {
    return entity.GetParameterValue(EntityParameters::CURRENT_HEALTH, EEntityParameterMode::Base);
  }

 private:
  void PutPools(std::initializer_list<std::string> templates) {
    std::string pools;
    for (const std::string& name : templates) {
      pools += (pools.empty() ? "" : ",") + (R"({"prefab": ")" + name) + R"(", "preLoadAddressable": true})";
    }
    Put("PoolServiceConfig.asset.json",
        R"({"type": "PoolingSystem.PoolServiceConfig", "PoolConfigs": [)" + pools + "]}");
    Mount();
  }

  std::vector<engine::Ptr<engine::Template>> _templates;
};

}  // namespace vantor
