/*
 * Marks an entity with a target tag when it is clicked and shows an effect at its place.
 */
#include "world/pickups/EntityTapableTarget.h"

#include "engine/scene/SceneObject.h"
#include "engine/types/Describe.h"

namespace vantor {

void EntityTapableTarget::Describe(engine::TypeBuilder& type) {
  type.Class<EntityTapableTarget>().Base<EntityComponent>().Field("_selectedEffect",
                                                                  &EntityTapableTarget::_selectedEffect);
}

// The tag belongs to one life; left on, it would mark the entity in its next life too.
void EntityTapableTarget::OnReset(bool) { Controller().Tags().Remove(EntityTags::target_override); }

void EntityTapableTarget::OnPointerClick(engine::PointerEvent&) {
  // A click on a disabled entity changes nothing.
  if (!Controller().Enabled()) return;
  Controller().Tags().Add(EntityTags::target_override);
  if (!_selectedEffect.IsEmpty()) _selectedEffect.Spawn(&Transform(), Transform().Position(), {});
}

}  // namespace vantor
