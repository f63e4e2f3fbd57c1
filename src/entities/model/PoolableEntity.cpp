/*
 * Ties an entity's life to its pool: being handed out initializes the view, and Release merely
 * raises the reset event, leaving the actual return to ReturnToPool.
 */
#include "entities/model/PoolableEntity.h"

#include "engine/types/Describe.h"
#include "entities/model/EntityEvents.h"
#include "entities/model/EntityView.h"

namespace vantor {

void PoolableEntity::Describe(engine::TypeBuilder& type) {
  type.Class<PoolableEntity>().Base<APoolable>().Requires<EntityView>();
}

void PoolableEntity::Release() {
  if (!IsReleased()) Get<EntityView>()->EventDispatcher()->Raise<DoResetEntityEvent>();
}

void PoolableEntity::OnGet() {
  APoolable::OnGet();
  Get<EntityView>()->InitializeEntity();
}

}  // namespace vantor
