/*
 * Asks its query at each update and moves its object to the first target; with none it stays where
 * it was.
 */
#include "entities/weapons/EntityBallisticShield.h"

#include "engine/types/Describe.h"

namespace vantor {

void EntityBallisticShield::Describe(engine::TypeBuilder& type) {
  type.Class<EntityBallisticShield>().Base<EntityComponent>().Field("_target", &EntityBallisticShield::_target);
}

void EntityBallisticShield::OnUpdate() {
  const auto targets = _target.TryGettingTarget(Controller());
  if (targets.empty()) return;
  engine::Transform& target = *targets.front()->Transforms().target;
  // Only a change of target needs a new parent, after which the object follows between updates
  // too.
  if (Transform().Parent() != &target) Transform().SetParent(&target);
  Transform().SetPosition(target.Position());
}

}  // namespace vantor
