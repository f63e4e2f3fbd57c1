#include "entities/look/Types.h"

#include "entities/look/EntityMaterialReplacer.h"
#include "entities/look/SmallComponents.h"

namespace vantor {

void RegisterEntitiesLookTypes() {
  engine::TypeRegistry& types = engine::TypeRegistry::Current();
  types.Add<EntityMaterialReplacer, MaterialSubReplacer, EntityMaterialReplacerSettingsSO>();
  types.Add<FixedYPosition, RaycastedYPosition, ShadowBlurByDistance, TrailReset, DisableOnStart, FillAmountCloner,
            PatternBGScroller, ParticleSystemAutoPlay>();
}

}  // namespace vantor
