/*
 * Takes an object from a pool in a task that nobody waits for, then makes the entity its parent.
 */
#include "entities/model/SpawnOfEntity.h"

#include "entities/model/EntityView.h"

namespace vantor {
namespace {

// Takes everything by value, as the task may go on after the caller's references are gone.
engine::Task<> Spawn(engine::Ptr<EntityController> entity, PoolableAssetReference reference, engine::Vector3 position,
                     engine::Quaternion rotation) {
  const engine::Ref<engine::SceneObject> object = co_await reference.TryGet(position, rotation);
  const auto view = object ? object->Get<EntityView>() : engine::Ref<EntityView>();
  // One that ended at its birth gets no parent.
  if (view && view->Controller().Enabled()) view->SetParent(entity.Get());
}

}  // namespace

void SpawnOfEntity(EntityController& entity, const PoolableAssetReference& reference, engine::Vector3 position,
                   engine::Quaternion rotation) {
  if (!reference.IsEmpty()) Spawn(engine::Ptr(&entity), reference, position, rotation).Forget();
}

}  // namespace vantor
