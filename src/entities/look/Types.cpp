/*
 * Adds the components and assets for the look of entities to the type registry that is current at
 * the time of the call.
 */
#include "entities/look/DamageLabelContainer.h"
#include "entities/look/DamageListener.h"
#include "entities/look/EntityMaterialReplacer.h"
#include "entities/look/ProceduralFillView.h"
#include "entities/look/SmallComponents.h"
#include "entities/look/StrikeBeams.h"
#include "entities/look/WorldSpaceUI.h"

namespace vantor {

void RegisterEntitiesLookTypes() {
  engine::TypeRegistry& types = engine::TypeRegistry::Current();
  // Settings structs such as MaterialLayerSettings have a Describe of their own but aren't added
  // here.
  types.Add<EntityMaterialReplacer, MaterialSubReplacer, EntityMaterialReplacerSettingsSO>();
  types.Add<DamageListener, ADamageListenerPlugin, DamageOverlayFeedback, DamageLabelContainer, DamageLabel>();
  types.Add<WorldSpaceUI, ProceduralFillView, StrikeBeams>();
  types.Add<FixedYPosition, RaycastedYPosition, ShadowBlurByDistance, TrailReset, DisableOnStart, FillAmountCloner,
            PatternBGScroller, ParticleSystemAutoPlay>();
}

}  // namespace vantor
