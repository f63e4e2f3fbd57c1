/*
 * Makes the types of the entity model known to the current type registry and adds two content
 * checks, one for entity configs and one for parameter modifiers, which report what they find
 * through the callback they are given.
 */
#include "engine/content/ContentChecks.h"
#include "entities/model/CustomTraitsApplier.h"
#include "entities/model/EntityCounterView.h"
#include "entities/model/EntityUpdater.h"
#include "entities/model/EntityView.h"
#include "entities/model/PoolableEntity.h"

namespace vantor {

void RegisterEntitiesModelTypes() {
  engine::TypeRegistry& types = engine::TypeRegistry::Current();
  types.Add<EntityService, EntitySystemConfig, EntityUpdater, EntityConfigSO>();
  types.Add<EntityView, PoolableEntity, CustomTraitsApplier, EntityCounterView>();
  types.Add<ElementaryDamageType, EffectDefinitionSO>();
  types.Add<UpdateBehaviourSO, DelayUpdateBehaviour, FixedUpdateBehaviourSO, FramesUpdateBehaviourSO,
            LimitedUpdateBehaviourSO, NeverUpdateBehaviourSO>();
  using Tell = engine::ContentChecks::Tell;
  engine::ContentChecks::Current().Add<EntityConfigSO>([](const EntityConfigSO&, const Tell& tell) {
    const int tags = EntityTagMapper::Count();
    // A count of 64 still fits and passes; 65 is the first that is told.
    if (tags > 64)
      tell("There is room for 64 different tags of entities, and now there are " + std::to_string(tags) + ".");
  });
  engine::ContentChecks::Current().Add<ParameterModifierDefinition>(
      [](const ParameterModifierDefinition& modifier, const Tell& tell) {
        for (const EntityParameter& parameter : {modifier.target, modifier.source}) {
          // A modifier may leave its target or source unset, so a parameter is looked up by name
          // only when it is valid.
          if (parameter.IsValid() && EntityParameters::Find(parameter.Name()) == nullptr) {
            tell("The game has no parameter " + parameter.Name() + ".");
          }
        }
      });
}

}  // namespace vantor
