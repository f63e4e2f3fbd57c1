/*
 * Adds the types of targeting to the current type registry: sources, filters, sorts and picks of
 * queries, then the trait definition and a component. Assets name such types by text, as
 * "vantor.GroupTargetBehaviourSO".
 */
#include "entities/targeting/EntityDistanceUpdateBehaviour.h"
#include "entities/targeting/TargetFilters.h"
#include "entities/targeting/TargetPicks.h"
#include "entities/targeting/TargetSorts.h"
#include "entities/targeting/TargetSources.h"
#include "entities/targeting/TraitDefinitionSO.h"

namespace vantor {

// A new kind of step needs a place in one of these lists before an asset can name it.
void RegisterEntitiesTargetingTypes() {
  engine::TypeRegistry& types = engine::TypeRegistry::Current();
  types.Add<GroupTargetBehaviourSO, SelfTargetBehaviourSO, PlayerTrainTargetBehaviourSO, EventTargetBehaviourSO>();
  types.Add<ExcludeSelfTargetBehaviourSO, FilterGroupTargetBehaviourSO, FilterRangeTargetBehaviourSO,
            FilterTagTargetBehaviourSO, FilterElementaryTypeTargetBehaviourSO, FilterParameterTargetBehaviourSO,
            FilterVisibleTargetBehaviourSO>();
  types.Add<SortedAngleTargetBehaviourSO, SortedDistanceTargetBehaviourSO, SortedParameterTargetBehaviourSO,
            SortedTagTargetBehaviourSO, SortedMultiCriteriaTargetBehaviourSO>();
  types.Add<TakeFirstTargetBehaviourSO, TakeWeightedRandomTargetBehaviourSO, InterruptTargetBehaviourSO>();
  types.Add<TraitDefinitionSO, EntityDistanceUpdateBehaviour>();
}

}  // namespace vantor
