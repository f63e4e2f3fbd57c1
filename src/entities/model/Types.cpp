#include "entities/model/Types.h"

#include "entities/model/CustomTraitsApplier.h"
#include "entities/model/EntityUpdater.h"
#include "entities/model/EntityView.h"
#include "entities/model/PoolableEntity.h"

namespace vantor {

void RegisterEntitiesModelTypes() {
  engine::TypeRegistry& types = engine::TypeRegistry::Current();
  types.Add<EntityService, EntitySystemConfig, EntityUpdater, EntityConfigSO>();
  types.Add<EntityView, PoolableEntity, CustomTraitsApplier>();
  types.Add<ElementaryDamageType, EffectDefinitionSO>();
  types.Add<UpdateBehaviourSO, DelayUpdateBehaviour, FixedUpdateBehaviourSO, FramesUpdateBehaviourSO,
            LimitedUpdateBehaviourSO, NeverUpdateBehaviourSO>();
}

}  // namespace vantor
