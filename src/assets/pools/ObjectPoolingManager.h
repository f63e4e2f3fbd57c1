#pragma once

#include <map>

#include "assets/pools/APoolable.h"
#include "assets/pools/AsyncObjectPool.h"
#include "engine/content/AssetLoader.h"
#include "framework/managers/Managers.h"

namespace vantor {

struct PoolConfig;

// The pools of a scene, one for each template. Unused objects lie below an inactive object "PoolParent". Code asks
// through PoolableAssetReference.
class ObjectPoolingManager : public AManager {
 public:
  static void Describe(engine::TypeBuilder& type);
  // That of the active scene, if it has one.
  static engine::Ref<ObjectPoolingManager> Find();

  // Makes the pools that PoolServiceConfig lists, and ends when the templates that it wants beforehand are loaded. The
  // objects that it wants beforehand come meanwhile or later.
  engine::Task<> InitializePools();

  // An object at this place of the world, active, under the parent or at the top of the scene. None when the template
  // can't be had, or the scene was switched meanwhile. A template that isn't listed gets a pool too.
  engine::Task<engine::Ref<APoolable>> TryGet(engine::AssetReference prefab, engine::Vector3 position,
                                              engine::Quaternion rotation) {
    return TryGet(std::move(prefab), {}, position, rotation);
  }
  engine::Task<engine::Ref<APoolable>> TryGet(engine::AssetReference prefab, engine::Ref<engine::Transform> parent,
                                              engine::Vector3 position, engine::Quaternion rotation);
  // For APoolable::Release: takes an object back into the pool of this template.
  void ReleaseObject(const std::string& address, const engine::Ref<APoolable>& object);

  void OnDestroy() override;

 private:
  using Pool = AsyncObjectPool<engine::Ref<APoolable>>;
  static constexpr double _maxLoadTimeInSeconds = 0.0016666668;

  engine::Ptr<Pool> CreatePool(const PoolConfig& config);
  Pool* TryGetOrCreatePool(const engine::AssetReference& prefab);
  engine::Task<> Prewarm(engine::AssetReference prefab, int size);
  const engine::Ptr<engine::AssetLoad>& LoadTemplate(const engine::AssetReference& prefab);
  engine::Task<engine::Ref<APoolable>> OnCreate(engine::AssetReference prefab);

  std::map<std::string, engine::Ptr<Pool>, std::less<>> _pools;
  bool _initialization = false;
  engine::Ref<engine::Transform> _poolParent;
  std::map<std::string, engine::Ptr<engine::AssetLoad>, std::less<>> _loadedHandles;
};

}  // namespace vantor
