/*
 * Follows one object from request to give-up through _state: a give-up during the loading is only
 * noted there, and TryGet carries it out once the object has arrived.
 */
#include "assets/pools/PoolableAssetInstance.h"

#include "assets/pools/APoolable.h"
#include "core/objects/TransformHelper.h"

namespace vantor {

using engine::Ref;
using engine::SceneObject;

engine::Task<Ref<SceneObject>> PoolableAssetInstance::TryGet(Ref<engine::Transform> parent, bool resetLocalTransform) {
  if (_state != State::Idle) throw engine::InvalidOperationError("Object already spawned");
  _state = State::Coming;
  const engine::Task<Ref<SceneObject>> get = _assetReference.TryGet(std::move(parent), {}, {});
  co_await engine::Settled(get);
  // Back to Idle before the result is read, so that an exception from Result leaves the instance
  // ready for another request.
  const bool isWanted = std::exchange(_state, State::Idle) == State::Coming;
  _sceneObject = get.Result();
  if (!_sceneObject) co_return {};
  _state = State::Spawned;
  if (const Ref<APoolable> poolable = _sceneObject->Get<APoolable>()) _use = poolable->Uses();
  // Giving up needs the Spawned state and the use number, so it can't happen earlier. It empties
  // _sceneObject, and the caller gets none.
  if (!isWanted) {
    MarkForDestroy();
  } else if (resetLocalTransform) {
    ResetLocalTransform(_sceneObject->Transform());
  }
  co_return _sceneObject;
}

void PoolableAssetInstance::MarkForDestroy() {
  if (_state == State::Coming) _state = State::MarkedForDestroy;
  if (_state != State::Spawned) return;
  _state = State::Idle;
  const Ref<SceneObject> object = std::exchange(_sceneObject, {});
  if (!object) return;
  if (const Ref<APoolable> poolable = object->Get<APoolable>()) {
    // An effect may have gone back by itself, and be somebody else's.
    if (!poolable->IsReleased() && poolable->Uses() == _use) poolable->LetGo();
  } else {
    Destroy(object);
  }
}

}  // namespace vantor
