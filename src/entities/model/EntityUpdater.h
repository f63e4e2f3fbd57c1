#pragma once

#include "entities/model/EntityService.h"
#include "entities/model/UpdateBehaviours.h"

namespace vantor {

// Lets all entities live from frame to frame, unless the simulation is paused: first the clock, then the traits of all,
// then the effects of all, then the components of one entity after the other.
class EntityUpdater : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder& type);
  void Initialize(EntityService& service, float updateInterval);
  void Stop() noexcept { _service = {}; }
  const engine::Ptr<vantor::EntityCatalog>& EntityCatalog() const noexcept { return _catalog; }  // none before

  void OnFrame() override;
  void OnFixedStep() override { UpdateEntities(UpdateType::FixedStep); }
  void OnLateFrame() override { UpdateEntities(UpdateType::LateFrame); }

 private:
  void UpdateControllers(float deltaTime);
  void UpdateEntities(UpdateType type);

  engine::Ptr<vantor::EntityCatalog> _catalog;
  engine::Ref<EntityService> _service;
  CachedService<SimulationService> _simulationService;
  float _updateInterval = 0, _timer = 0;
};

}  // namespace vantor
