/*
 * Keeps at most one slope effect on an entity that moves on rails: one for climbing, one for going
 * down, none between the two limits. An update picks the wanted effect from the angle and acts
 * only when the choice differs from the last one, so an effect isn't added anew each frame.
 */
#include "entities/movement/EntityRailsSlopeEffectApplier.h"

#include <utility>

#include "engine/scene/SceneObject.h"
#include "engine/types/Describe.h"
#include "entities/movement/EntityRailsMovement.h"

namespace vantor {

void EntityRailsSlopeEffectApplier::Describe(engine::TypeBuilder& type) {
  type.Class<EntityRailsSlopeEffectApplier>()
      .Base<EntityComponent>()
      .Field("_minUphillAngle", &EntityRailsSlopeEffectApplier::_minUphillAngle)
      .Field("_uphillEffect", &EntityRailsSlopeEffectApplier::_uphillEffect)
      .Field("_minDownhillAngle", &EntityRailsSlopeEffectApplier::_minDownhillAngle)
      .Field("_downhillEffect", &EntityRailsSlopeEffectApplier::_downhillEffect);
}

void EntityRailsSlopeEffectApplier::OnWake() { _railsMovement = Owner().Get<EntityRailsMovement>(); }

void EntityRailsSlopeEffectApplier::OnReset(bool) {
  // Forgetting both lets the next update apply an effect afresh, even on the same slope.
  _previousEffect = {};
  _previousEffectDefinition = {};
}

void EntityRailsSlopeEffectApplier::OnUpdate() {
  const float angle = _railsMovement ? _railsMovement->SignedSlopeAngle() : 0;
  engine::Ptr<EffectDefinitionSO> wanted;
  if (angle > _minUphillAngle) wanted = _uphillEffect;
  if (angle < -_minDownhillAngle) wanted = _downhillEffect;
  if (wanted == _previousEffectDefinition) return;
  _previousEffectDefinition = wanted;
  // The old effect is marked before the new one is added.
  if (const auto previous = std::exchange(_previousEffect, {})) previous->MarkAsDestroyed();
  if (wanted) {
    _previousEffect =
        Model().Effects().AddEffect(engine::New<Effect>(wanted->Definition(), VersionedEntityController(Controller())));
  }
}

}  // namespace vantor
