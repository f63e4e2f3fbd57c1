/*
 * Registers the pool classes as types, and adds a content check that reports references to
 * poolable templates without a pool.
 */
#include "assets/pools/ObjectPoolingManager.h"
#include "assets/pools/PoolServiceConfig.h"
#include "assets/pools/PoolableAssetReference.h"
#include "assets/pools/PoolableVFX.h"
#include "engine/content/Content.h"
#include "engine/content/ContentChecks.h"

namespace vantor {

void RegisterAssetsPoolsTypes() {
  engine::TypeRegistry::Current().Add<APoolable, PoolableVFX, ObjectPoolingManager, PoolServiceConfig>();
  using Tell = engine::ContentChecks::Tell;
  engine::ContentChecks::Current().Add<PoolableAssetReference>([](const auto& reference, const Tell& tell) {
    const std::string& id = reference.Prefab().AssetGuid();
    if (reference.IsEmpty() || PoolableAssetReference::IsPoolable(id)) return;
    // Loaded only when no pool is listed. A template without an APoolable at its root is no
    // mistake, as its reference keeps a single object.
    const auto prefab = engine::Content::Current().Load<engine::Template>(id);
    if (prefab && prefab->Root().Get<APoolable>()) tell(id + " has no pool in PoolServiceConfig.");
  });
}

}  // namespace vantor
