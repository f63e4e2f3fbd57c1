/*
 * Resets the other entities of the same group and config id when a new one is initialized.
 */
#include "world/spawning/EntityDisallowMultiple.h"

#include "engine/types/Describe.h"
#include "entities/model/EntityEvents.h"

namespace vantor {

void EntityDisallowMultiple::Describe(engine::TypeBuilder& type) {
  type.Class<EntityDisallowMultiple>().Base<EntityComponent>();
}

void EntityDisallowMultiple::OnInitialize() {
  const auto ofItsKind = EntityControllerRequest(Model().Group()).ConfigId(Controller().Id());
  for (EntityController& other : _entityService->GetControllers(ofItsKind)) {
    // The request may find this entity too, and it must not reset itself.
    if (&other != &Controller()) other.EventDispatcher()->Raise(DoResetEntityEvent{});
  }
}

}  // namespace vantor
