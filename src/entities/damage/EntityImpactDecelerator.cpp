/*
 * Lets pushes take speed from an entity. Between OnInitialize and OnReset it listens to its
 * controller, and OnImpact passes the strength of a push from an allowed direction to ImpactHelper
 * for CURRENT_SPEED.
 */
#include "entities/damage/EntityImpactDecelerator.h"

#include "core/values/MathHelper.h"
#include "engine/types/Describe.h"
#include "entities/damage/ImpactHelper.h"

namespace vantor {

void EntityImpactDecelerator::Describe(engine::TypeBuilder& type) {
  type.Class<EntityImpactDecelerator>()
      .Base<EntityComponent>()
      .Field("_minSpeedFractionToDecelerate", &EntityImpactDecelerator::_minSpeedFractionToDecelerate)
      .Field("_allowedImpactAngle", &EntityImpactDecelerator::_allowedImpactAngle);
}

void EntityImpactDecelerator::OnInitialize() { Controller().AddListener(this, &EntityImpactDecelerator::OnImpact); }
void EntityImpactDecelerator::OnReset(bool) { Controller().RemoveListener(this, &EntityImpactDecelerator::OnImpact); }

void EntityImpactDecelerator::OnImpact(const ImpactEvent& impact) {
  // The direction is turned round to point to where the push comes from: straight ahead is 0
  // degrees. With 180 allowed, no direction is left out.
  if (AngleBetween(Transform().Forward(), -impact.direction) > _allowedImpactAngle) return;
  const float strength = ImpactHelper::GetHittingStrengthFraction(impact.pushingForce, Controller(), impact.type);
  ImpactHelper::ModifySpeed(Controller(), EntityParameters::CURRENT_SPEED, EntityParameters::MAX_SPEED, strength,
                            impact.direction, _minSpeedFractionToDecelerate, {});
}

}  // namespace vantor
