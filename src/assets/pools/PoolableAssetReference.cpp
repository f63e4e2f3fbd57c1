/*
 * Answers requests for a template's object, either from the pools of the scene or from the one
 * object that a reference keeps. TryGet and Spawn both end in Get, which goes on to the pooling
 * manager or to GetSingle, and there Make loads and instantiates. Copies of a reference share its
 * Single, so that one of them finds the object, or the loading, that another began.
 */
#include "assets/pools/PoolableAssetReference.h"

#include "assets/address/AddressableAssetsUtility.h"
#include "assets/pools/ObjectPoolingManager.h"
#include "assets/pools/PoolServiceConfig.h"
#include "engine/content/AssetLoader.h"
#include "engine/scene/SceneStay.h"
#include "engine/types/Describe.h"

namespace vantor {

using engine::AssetReference;
using engine::Ptr;
using engine::Quaternion;
using engine::Ref;
using engine::SceneObject;
using engine::Task;
using engine::Transform;
using engine::Vector3;

void PoolableAssetReference::Describe(engine::TypeBuilder& type) {
  type.Class<PoolableAssetReference>("PoolingSystem.PoolableAssetReference")
      .Field("_prefab", &PoolableAssetReference::_prefab);
}

bool PoolableAssetReference::IsPoolable(std::string_view assetGuid) {
  return PoolServiceConfig::Instance()->DoesPoolExist(assetGuid);
}

PoolableAssetReference PoolableAssetReference::Clone() const {
  // The constructor gives the clone a Single of its own and only the content is copied, so what
  // one of the two makes later is unknown to the other.
  PoolableAssetReference clone(_prefab);
  *clone._instantiatedObject = *_instantiatedObject;
  return clone;
}

Task<Ref<SceneObject>> PoolableAssetReference::TryGet(Ref<Transform> parent, Vector3 position,
                                                      Quaternion rotation) const {
  return Get(_prefab, _instantiatedObject, {std::move(parent), position, rotation});
}
Task<Ref<SceneObject>> PoolableAssetReference::TryGet(Vector3 position, Quaternion rotation) const {
  return TryGet({}, position, rotation);
}
void PoolableAssetReference::Spawn(Ref<Transform> parent, Vector3 position, Quaternion rotation) const {
  Get(_prefab, _instantiatedObject, {std::move(parent), position, rotation, true}).Forget();
}
void PoolableAssetReference::Spawn(Vector3 position, Quaternion rotation) const { Spawn({}, position, rotation); }

// Static and with its arguments by value, so that a request that still waits doesn't depend on the
// life of the reference that began it.
Task<Ref<SceneObject>> PoolableAssetReference::Get(AssetReference prefab, Ptr<Single> single, Place place) {
  if (prefab.IsEmpty()) co_return {};
  if (!IsPoolable(prefab.AssetGuid())) co_return co_await GetSingle(std::move(prefab), std::move(single), place);
  const Ref<ObjectPoolingManager> manager = ObjectPoolingManager::Find();
  if (!manager) co_return {};
  const Ref<APoolable> object = co_await manager->TryGet(prefab, place.parent, place.position, place.rotation);
  co_return object ? Ref<SceneObject>(&object->Owner()) : Ref<SceneObject>();
}

// Who is still loading when the scene is left comes to none, as from pools.
Task<Ref<Transform>> PoolableAssetReference::Make(AssetReference prefab, Place place) {
  // Begun before the wait, to tell afterwards whether the scene was left during it.
  const engine::SceneStay stay;
  const Ptr<engine::AssetLoad> load = engine::AssetLoader::Current().Load(prefab);
  co_await load->Done();
  Ref<Transform> made;
  if (load->Asset() && !stay.IsOver()) {
    made = co_await AddressableAssetsUtility::InstantiateAssetAsync<Transform>(
        prefab, place.position, place.rotation, place.isSpawn ? place.parent : Ref<Transform>());
  }
  engine::AssetLoader::Current().Release(load);
  co_return made;
}

Task<Ref<SceneObject>> PoolableAssetReference::GetSingle(AssetReference prefab, Ptr<Single> single, Place place) {
  if (!single->object || single->object->IsDying()) {
    // One caller makes the object, and those who come meanwhile wait for the same task. A
    // completed task without a living object means that the making failed or the object has died
    // since, so it is made again.
    const bool isFirst = !single->making || single->making.IsCompleted();
    if (isFirst) single->making = Make(std::move(prefab), place);
    const Ref<Transform> made = co_await single->making;
    if (isFirst && made) {
      single->object = &made->Owner();
      if (!place.isSpawn) made->SetParent(place.parent.Get());
    }
    if (isFirst) co_return single->object;
  }
  // Who made the object has returned above, as Make already used his place. For the others only a
  // spawn with a parent moves it.
  if (single->object && place.isSpawn && place.parent) {
    Transform& transform = single->object->Transform();
    transform.SetParent(place.parent.Get());
    transform.SetPose(place.position, place.rotation);
  }
  co_return single->object;
}

}  // namespace vantor
