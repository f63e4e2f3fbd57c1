#pragma once

#include <optional>

#include "entities/model/Effect.h"
#include "entities/model/EntityComponent.h"
#include "entities/model/EntityService.h"
#include "railway/RailwaysController.h"

namespace vantor {

// Lies beside the track. The train picks it when it comes to its place or passes it; others of the entity hear of that
// by a PickUpEvent, and do what it is good for.
class EntityRailwayPickable : public EntityComponent {
 public:
  static void Describe(engine::TypeBuilder& type);

  // Its distance along the track; none while there is no track.
  const std::optional<float>& RailwaysLinearPosition() const noexcept { return _railwaysLinearPosition; }

  void OnInitialize() override;
  void OnReset(bool isBeingDestroyed) override;
  void OnUpdate() override;
  void OnDestroy() override;

 private:
  void Unsubscribe();
  void OnRailwaysGenerated(const RailwaysGenerated&) { TryRecalculateUpgradePosition(); }
  void OnCurrentPositionChanged(const EntityParameterDTO& change);
  void TryRecalculateUpgradePosition();
  void TryPick(EntityController& picker);
  void AffectSpareTrain(EntityController& train);

  float _pickOffset = 0;
  bool _autoDestroy = false;  // not with components that end its life themselves
  PoolableAssetReference _pickVfx;
  engine::Ptr<EffectDefinitionSO> _appliedEffect;

  bool _picked = false;
  VersionedEntityController _affected;
  double _effectEnd = 0;  // of the simulation
  std::optional<float> _railwaysLinearPosition;
  int _cachedRailwaysVersion = -1;
  CachedService<SimulationService> _simulationService;
  CachedService<EntityService> _entityService;
  CachedService<EventDispatcherService> _eventDispatcherService;
};

}  // namespace vantor
