/*
 * When its entity is reset, takes the first target its behaviours find and adds HEALING to that
 * one's CURRENT_HEALTH.
 */
#include "entities/damage/EntityHealing.h"

#include <cmath>

#include "engine/types/Describe.h"

namespace vantor {

void EntityHealing::Describe(engine::TypeBuilder& type) {
  type.Class<EntityHealing>().Base<EntityComponent>().Field("_target", &EntityHealing::_target);
}

void EntityHealing::OnReset(bool) {
  const auto targets = _target.TryGettingTarget(*this);
  if (targets.empty()) return;
  // Cut, not rounded: a HEALING of 7.9 gives 7.
  targets.front()->AddParameter(EntityParameters::CURRENT_HEALTH,
                                std::trunc(Controller().GetParameterValue(EntityParameters::HEALING)));
}

}  // namespace vantor
