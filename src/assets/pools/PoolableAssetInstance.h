#pragma once

#include "assets/pools/PoolableAssetReference.h"

namespace vantor {

// The one object that somebody has of a reference. It can be given up while it is still on its way.
class PoolableAssetInstance : public engine::Shared {
 public:
  explicit PoolableAssetInstance(PoolableAssetReference assetReference) : _assetReference(std::move(assetReference)) {}

  // The object below the parent, at the world's origin or, when told, at the parent's. None when it can't be had, or
  // was given up meanwhile. Throws InvalidOperationError until the last one was given up and has arrived.
  engine::Task<engine::Ref<engine::SceneObject>> TryGet(engine::Ref<engine::Transform> parent = {},
                                                        bool resetLocalTransform = false);
  // Sends the object back to its pool, or destroys it when it has none; one on its way goes when it arrives.
  void MarkForDestroy();

 private:
  enum class State { Idle, Coming, MarkedForDestroy, Spawned };

  PoolableAssetReference _assetReference;
  State _state = State::Idle;
  engine::Ref<engine::SceneObject> _sceneObject;
  uint32_t _use = 0;  // of the object
};

}  // namespace vantor
