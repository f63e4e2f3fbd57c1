/*
 * Measures one whole life of a pooled shot: taking it out, telling it its target, giving it a
 * parent and ending it. Loading, pool setup and the crowd of other entities come before the timed
 * loop.
 */
#include <benchmark/benchmark.h>

#include "assets/pools/ObjectPoolingManager.h"
#include "assets/pools/PoolableAssetReference.h"
#include "engine/types/Describe.h"
#include "entities/model/EntityEvents.h"
#include "entities/model/PoolableEntity.h"
#include "entities/model/Testing.h"

namespace vantor {
namespace {

using namespace engine;

struct Shot : EntityComponent {
  static void Describe(TypeBuilder& type) { type.Class<Shot>("Bench.EntityProjectile").Base<EntityComponent>(); }
  // Registers in each life what OnReset takes away again, so the listeners don't pile up over the
  // rounds.
  void OnInitialize() override { Controller().AddListener(this, &Shot::OnTarget); }
  void OnReset(bool) override { Controller().RemoveListener(this, &Shot::OnTarget); }
  void OnTarget(const DoSetTargetEntityEvent&) {}
};

// A shot leaves its pool and goes back, while 1000 other entities live.
void ShotsComeAndGo(benchmark::State& state) {
  TestEntities test;
  TypeRegistry::Current().Add<Shot>();
  test.Put("Shot.template.json",
           R"({"components": [{"type": "Bench.EntityProjectile"}, {"type": "vantor.PoolableEntity"},
    {"type": "vantor.EntityView", "_entityConfig": {"type": "vantor.EntityConfigSO", "Id": "Shot",
      "InheritedParameters": [{"_name": "DAMAGE"}]}}], "children": [{}, {"children": [{}, {}]}]})");
  test.Put("PoolServiceConfig.asset.json",
           R"({"type": "PoolingSystem.PoolServiceConfig", "PoolConfigs": [{"prefab": "Shot"}]})");
  test.Mount();
  Serve<ManagersLocatorService>(test);
  test.Await(SceneObject::Create("Pools")->Add<ObjectPoolingManager>().InitializePools());
  const auto monster = TestEntities::Config("Monster", EEntityGroup::ENEMY);
  for (int i = 0; i < 1000; ++i) test.Spawn<>(monster);
  const PoolableAssetReference shots{AssetReference("Shot")};
  // The first shot is awaited and released before timing starts. The loop can then read Result()
  // without waiting, and it measures reuse rather than loading.
  test.Await(shots.TryGet({}, {}))->Get<PoolableEntity>()->Release();
  EntityController& weapon = test.Spawn<>(monster);
  for (auto _ : state) {
    const Ref<SceneObject> shot = shots.TryGet({}, {}).Result();
    EntityView& view = *shot->Get<EntityView>();
    view.Controller().Raise(DoSetTargetEntityEvent{weapon, {}});
    view.SetParent(&weapon);
    // Ends the life within the round, so the next round finds a shot in the pool again. This is
    // the event that PoolableEntity::Release raises too.
    view.EventDispatcher()->Raise<DoResetEntityEvent>();
  }
}
BENCHMARK(ShotsComeAndGo)->Unit(benchmark::kMicrosecond);

}  // namespace
}  // namespace vantor
