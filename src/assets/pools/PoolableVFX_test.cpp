/*
 * Takes pooled effects through their life, with templates and pool configuration written in place.
 * Puff is a burst that ends by itself, while Smoke emits until it is let go. The test runs frames
 * and looks at activity and particle counts, to see when an effect goes back and who may still
 * stop it.
 */
#include "assets/pools/PoolableVFX.h"

#include <gtest/gtest.h>

#include "assets/address/Testing.h"
#include "assets/pools/ObjectPoolingManager.h"
#include "assets/pools/PoolableAssetInstance.h"
#include "core/log/Testing.h"
#include "core/services/Testing.h"
#include "engine/particles/ParticleSystem.h"

namespace vantor {
namespace {

using namespace engine;

TEST(PoolableVFXTest, GoesBackWhenItIsOver) {
  TestAssets test;
  test.Put("Puff.template.json", R"({"components": [{"type": "PoolingSystem.PoolableVFX"}], "children": [
    {"components": [{"type": "engine.ParticleSystem", "bursts": [{"count": 5}], "life": 0.1}]}]})");
  test.Put("Smoke.template.json", R"({"components": [{"type": "PoolingSystem.PoolableVFX"},
    {"type": "engine.ParticleSystem", "rate": 100, "life": 0.1}]})");
  test.Put("PoolServiceConfig.asset.json", R"({"type": "PoolingSystem.PoolServiceConfig", "PoolConfigs": [
    {"prefab": "Puff"}, {"prefab": "Smoke"}]})");
  test.Mount();
  LogEverything();
  test.log.clear();
  AssetLoader::Current().SetGate(New<LoadGate>());
  Serve<ManagersLocatorService>(test);
  SceneObject::Create("Pools")->Add<ObjectPoolingManager>().InitializePools().Forget();

  const PoolableAssetReference puffs{AssetReference("Puff")};
  const Ref<SceneObject> puff = test.Await(puffs.TryGet({}, {}));
  const auto particles = puff->GetInChildren<ParticleSystem>();
  // Each pass ends by taking the puff again, so the second one shows that a used effect plays
  // anew.
  for (int use = 0; use < 2; ++use) {
    test.Frames(3);
    EXPECT_EQ(particles->Count(), 5u);  // played once
    EXPECT_TRUE(puff->IsActive());
    // Nobody gives the puff back here: its own OnFrame does, when the burst is over.
    test.Frames(6);
    EXPECT_FALSE(puff->IsActive());
    EXPECT_EQ(test.Await(puffs.TryGet({}, {})), puff);
  }

  const auto instance = New<PoolableAssetInstance>(PoolableAssetReference(AssetReference("Smoke")));
  const Ref<SceneObject> smoke = test.Await(instance->TryGet());
  test.Frames(20);
  EXPECT_TRUE(smoke->IsActive());
  // This only calls LetGo, which stops the emission. The effect stays active until OnFrame finds
  // the last particle gone.
  instance->MarkForDestroy();
  test.Frames(2);
  EXPECT_TRUE(smoke->IsActive());  // the last particles are under way
  test.Frames(10);
  EXPECT_FALSE(smoke->IsActive());

  // One that went back by itself may be another's by now.
  const auto early = New<PoolableAssetInstance>(puffs), late = New<PoolableAssetInstance>(puffs);
  const Ref<SceneObject> first = test.Await(early->TryGet());
  test.Frames(10);
  EXPECT_EQ(test.Await(late->TryGet()), first);
  // The use number that early remembers is out of date, as late has taken the same object since.
  // The call must leave the new burst of five alone.
  early->MarkForDestroy();
  test.Frames(2);
  EXPECT_EQ(first->GetInChildren<ParticleSystem>()->Count(), 5u);
}

}  // namespace
}  // namespace vantor
