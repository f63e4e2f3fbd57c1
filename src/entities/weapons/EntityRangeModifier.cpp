/*
 * Describe binds the authored fields; each update then searches for targets and, if there are
 * some, writes the override again, so a base value set meanwhile doesn't last.
 */
#include "entities/weapons/EntityRangeModifier.h"

#include "engine/types/Describe.h"

namespace vantor {

void EntityRangeModifier::Describe(engine::TypeBuilder& type) {
  type.Class<EntityRangeModifier>()
      .Base<EntityComponent>()
      .Field("_targetBehaviour", &EntityRangeModifier::_targetBehaviour)
      .Field("_parameter", &EntityRangeModifier::_parameter)
      .Field("_overrideValue", &EntityRangeModifier::_overrideValue);
}

void EntityRangeModifier::OnUpdate() {
  if (!_targetBehaviour.TryGettingTarget(Controller()).empty()) Controller().SetParameter(_parameter, _overrideValue);
}

}  // namespace vantor
