#pragma once

#include "entities/model/Effect.h"
#include "entities/model/EntityComponent.h"

namespace vantor {

class EntityRailsMovement;

// Puts an effect on a train that climbs, and another one on a train that descends.
class EntityRailsSlopeEffectApplier : public EntityComponent {
 public:
  static void Describe(engine::TypeBuilder& type);
  void OnWake() override;
  void OnReset(bool isBeingDestroyed) override;
  void OnUpdate() override;

 private:
  float _minUphillAngle = 1, _minDownhillAngle = 1;  // degrees
  engine::Ptr<EffectDefinitionSO> _uphillEffect, _downhillEffect;

  engine::Ref<EntityRailsMovement> _railsMovement;
  engine::Ptr<EffectDefinitionSO> _previousEffectDefinition;
  engine::Ptr<Effect> _previousEffect;
};

}  // namespace vantor
