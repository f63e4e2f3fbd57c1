#pragma once

#include "entities/model/EntityComponent.h"

namespace vantor {

struct ImpactEvent;

// An entity that pushes slow.
class EntityImpactDecelerator : public EntityComponent {
 public:
  static void Describe(engine::TypeBuilder& type);
  void OnInitialize() override;
  void OnReset(bool isBeingDestroyed) override;

 private:
  void OnImpact(const ImpactEvent& impact);

  float _minSpeedFractionToDecelerate = 0.1f;
  float _allowedImpactAngle = 180;  // between the way ahead and where the push comes from
};

}  // namespace vantor
