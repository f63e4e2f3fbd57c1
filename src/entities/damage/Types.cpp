/*
 * Adds the health, throw and ram components and the concrete impact behaviours to the current type
 * registry, which lets authored data name them; the abstract AImpactBehaviourSO is not among them.
 */
#include "entities/damage/EntityHealing.h"
#include "entities/damage/EntityHealth.h"
#include "entities/damage/EntityHealthConditions.h"
#include "entities/damage/EntityImpactDecelerator.h"
#include "entities/damage/EntityRamHandler.h"
#include "entities/damage/EntityThrowable.h"
#include "entities/damage/ImpactBehaviours.h"

namespace vantor {

void RegisterEntitiesDamageTypes() {
  engine::TypeRegistry& types = engine::TypeRegistry::Current();
  types.Add<EntityHealth, EntityHealthConditions, EntityHealing>();
  types.Add<EntityThrowable, EntityRamHandler, EntityImpactDecelerator>();
  types.Add<ImpactAOEBehaviour, ImpactDamageBehaviourSO, ImpactThrowBehaviourSO>();
}

}  // namespace vantor
