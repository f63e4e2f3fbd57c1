/*
 * Hands out objects of a template and takes them back, with one AsyncObjectPool per template text.
 * TryGet takes an object from the pool, which calls OnCreate when it has none, then places it,
 * activates it and calls its OnGet. APoolable::Release leads through ReleaseObject into the same
 * pool, after the object was moved below the inactive PoolParent. InitializePools has to run
 * first, since it makes that parent and the listed pools. Loads and hooks can outlast an object or
 * its scene, so the code looks again afterwards.
 */
#include "assets/pools/ObjectPoolingManager.h"

#include "assets/pools/PoolServiceConfig.h"
#include "core/services/GetService.h"
#include "engine/base/App.h"
#include "engine/base/Clock.h"
#include "engine/base/Format.h"
#include "engine/base/LogConsole.h"
#include "engine/base/Waits.h"
#include "engine/scene/SceneStay.h"
#include "engine/types/Describe.h"

namespace vantor {

using engine::AssetLoad;
using engine::AssetReference;
using engine::Ptr;
using engine::Ref;
using engine::SceneObject;
using engine::Task;

void ObjectPoolingManager::Describe(engine::TypeBuilder& type) {
  type.Class<ObjectPoolingManager>("PoolingSystem.ObjectPoolingManager").Base<AManager>();
}

Ref<ObjectPoolingManager> ObjectPoolingManager::Find() {
  const auto locator = TryGetService<ManagersLocatorService>();
  return locator ? locator->TryGet<ObjectPoolingManager>() : Ref<ObjectPoolingManager>();
}

void ObjectPoolingManager::OnDestroy() {
  for (const auto& [guid, load] : std::exchange(_loadedHandles, {})) engine::AssetLoader::Current().Release(load);
}

// --- the pools ---

Task<> ObjectPoolingManager::InitializePools() {
  const Ref<SceneObject> poolParent = SceneObject::Create("PoolParent");
  _poolParent = &poolParent->Transform();
  // Whatever is made or put below an inactive parent stays inactive itself, so a new object runs
  // no enable hook before TryGet has placed it.
  poolParent->SetActive(false);

  _initialization = true;
  // Clears the flag however the coroutine ends, by an exception too. While it is set, OnCreate
  // doesn't warn about slow loads.
  const engine::Subscription end([this] { _initialization = false; });
  _pools.clear();
  const Ptr<PoolServiceConfig> config = PoolServiceConfig::Instance().Lock();
  for (const PoolConfig& pool : config->PoolConfigs) {
    const std::string& guid = pool.prefab.AssetGuid();
    if (!_pools.try_emplace(guid, CreatePool(pool)).second) throw engine::DuplicateKeyError(guid);
  }
  std::vector<engine::TaskBase> loads;
  for (const PoolConfig& pool : config->PoolConfigs) {
    if (pool.preLoadAddressable) loads.push_back(LoadTemplate(pool.prefab)->Done());
  }
  co_await engine::WhenAll(std::move(loads));
  // The manager may have been destroyed during the loads, and then nothing may be made for it.
  if (!IsAlive() || IsDying()) co_return;
  for (const PoolConfig& pool : config->PoolConfigs) {
    if (pool.preWarm && pool.size >= 1) Prewarm(pool.prefab, pool.size).Forget();
  }
}

Ptr<ObjectPoolingManager::Pool> ObjectPoolingManager::CreatePool(const PoolConfig& config) {
  // The get action stays empty because TryGet calls OnGet itself, after the object has its place
  // and is active.
  return engine::New<Pool>([this, prefab = config.prefab] { return OnCreate(prefab); }, nullptr,
                           [](const Ref<APoolable>& object) { object->OnRelease(); },
                           [](const Ref<APoolable>& object) { Destroy(Ref<SceneObject>(&object->Owner())); }, true,
                           config.size, config.maxSize);
}

ObjectPoolingManager::Pool* ObjectPoolingManager::TryGetOrCreatePool(const AssetReference& prefab) {
  if (prefab.IsEmpty()) {
    engine::LogInfo("Invalid runtime key");
    return nullptr;
  }
  Ptr<Pool>& pool = _pools[prefab.AssetGuid()];
  // An unlisted template gets the defaults of PoolConfig: room for 10 at the start and at most 100
  // unused objects kept.
  if (!pool) pool = CreatePool({.prefab = prefab});
  return pool.Get();
}

// All are asked for before the first is given back, so that each get makes one.
Task<> ObjectPoolingManager::Prewarm(AssetReference prefab, int size) {
  std::vector<Task<Ref<APoolable>>> gets;
  for (int i = 0; i < size; ++i) gets.push_back(TryGet(prefab, {}, {}));
  const Task<> all = engine::WhenAll(std::vector<engine::TaskBase>(gets.begin(), gets.end()));
  // Waits for the end of all gets without throwing, so that objects that did come are given back
  // even if another get failed. The last line then passes the error on.
  co_await engine::Settled(all);
  for (const auto& get : gets) {
    if (get.IsCompletedSuccessfully() && get.Result()) get.Result()->Release();
  }
  co_await all;
}

// --- templates and objects ---

// A load that failed is tried again.
const Ptr<AssetLoad>& ObjectPoolingManager::LoadTemplate(const AssetReference& prefab) {
  Ptr<AssetLoad>& load = _loadedHandles[prefab.AssetGuid()];
  if (!load || load->Status() == engine::AssetStatus::Failed) load = engine::AssetLoader::Current().Load(prefab);
  return load;
}

Task<Ref<APoolable>> ObjectPoolingManager::OnCreate(AssetReference prefab) {
  // Holds its own pointer, since the entry in the map can be replaced or removed during the wait.
  const Ptr<AssetLoad> load = LoadTemplate(prefab);
  const engine::SceneStay stay;
  if (!load->IsDone()) {
    const engine::Clock& clock = engine::App::Current().Clock();
    const double begin = clock.RealTime();
    co_await load->Done();
    const double seconds = clock.RealTime() - begin;
    // A load that took 0.02 s is above the limit of about 0.00167 s and is logged as 20ms.
    if (!_initialization && seconds >= _maxLoadTimeInSeconds) {
      engine::LogWarning(
          engine::Format("Object 'unknown' loading in realtime: {0}ms. Preload it.", static_cast<int>(seconds * 1000)));
    }
  }
  if (stay.IsOver()) {
    engine::LogWarning("Object " + prefab.AssetGuid() + " loaded in another scene");
    co_return {};
  }
  const Ptr<APoolable> original = load->Get<APoolable>();
  if (!original) co_return {};
  const Ref<APoolable> object = SceneObject::Instantiate(*original, _poolParent.Get());
  if (object) object->SetAssetReference(prefab);  // to find back, whatever its template says
  co_return object;
}

Task<Ref<APoolable>> ObjectPoolingManager::TryGet(AssetReference prefab, Ref<engine::Transform> parent,
                                                  engine::Vector3 position, engine::Quaternion rotation) {
  const Ptr<Pool> pool = TryGetOrCreatePool(prefab);
  if (!pool) {
    engine::LogError("Pool with name " + prefab.AssetGuid() +
                     " not found for `unknown (available in the editor only)`");
    co_return {};
  }
  Ref<APoolable> object;
  bool isNew;
  do {
    // Noted before Get takes one out. A dead object from the pool leads to another round, so two
    // dead ones cost two rounds and the third makes a new one. A new one that came out empty ends
    // the loop, which could otherwise go on for ever.
    isNew = pool->CountInactive() == 0;
    object = co_await pool->Get();
  } while (!isNew && (!object || object->IsDying()));  // destroyed while it lay there
  if (!object) co_return {};
  const Ptr<SceneObject> owner(&object->Owner());  // hooks may destroy it
  // Off during the move, so that enable hooks run once, at the final place and under the final
  // parent.
  owner->SetActive(false);
  owner->Transform().SetParent(parent.Get());
  owner->Transform().SetPose(position, rotation);
  // Read before activation, whose hooks may call Release. A fresh object that is Released
  // afterwards went back to the pool. A reused one is still marked Released here, so its Release
  // does nothing until OnGet.
  const bool isFresh = !object->IsReleased();
  owner->SetActive(true);
  // One that goes back at once is in the pool again, and nobody's.
  if (object && (!isFresh || !object->IsReleased())) object->OnGet();
  if (!object || object->IsReleased()) co_return {};
  co_return object;
}

void ObjectPoolingManager::ReleaseObject(const std::string& address, const Ref<APoolable>& object) {
  if (!object) return engine::LogError("Trying to release null object");
  // Moving it below the inactive parent runs its disable hooks before the pool calls OnRelease.
  object->Transform().SetParent(_poolParent.Get());
  if (!object || object->IsDying()) return;  // a hook can end it here
  const auto known = _pools.find(address);
  Pool* pool = known != _pools.end() ? known->second.Get() : TryGetOrCreatePool(object->AssetReference());
  if (pool == nullptr) return engine::LogError("Pool with name " + address + " not found: " + object->Name());
  pool->Release(object);
}

}  // namespace vantor
