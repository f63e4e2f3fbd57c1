/*
 * Follows one manager from its registration to the unloading of its scene, looking it up both
 * through the locator and through a cached field.
 */
#include "framework/managers/Managers.h"

#include <gtest/gtest.h>

#include "core/services/Testing.h"
#include "engine/base/Testing.h"
#include "engine/types/Describe.h"

namespace vantor {
namespace {

using namespace engine;

class PoolManager : public AManager {
 public:
  static void Describe(TypeBuilder& type) { type.Class<PoolManager>().Base<AManager>(); }
};

TEST(ManagersTest, AreFoundInTheActiveSceneWhileEnabled) {
  TestApp test;
  const auto locator = Serve<ManagersLocatorService>(test);
  CachedManager<PoolManager> cached;
  // An empty result isn't kept, so the same field can find the manager once it exists.
  EXPECT_FALSE(cached);
  SceneWorld& world = SceneWorld::Current();
  PoolManager& manager = SceneObject::Create("manager")->Add<PoolManager>();
  EXPECT_EQ(locator->Get<PoolManager>(), &manager);
  EXPECT_TRUE(cached);
  SceneObject::Create("second")->Add<PoolManager>();
  EXPECT_TRUE(test.Logged("Manager of type PoolManager already registered in scene ", LogKind::Error));
  const auto first = world.Active(), other = world.Make("other");
  world.SetActive(other);
  // The manager is still registered, but under the scene that is no longer active.
  EXPECT_FALSE(locator->TryGet<PoolManager>());
  EXPECT_THROW(locator->Get<PoolManager>(), KeyNotFoundError);
  test.Await(world.Unload(first));
  // The kept reference ended with its scene, so the field searches again, and the active scene has
  // no such manager.
  EXPECT_FALSE(cached);
}

}  // namespace
}  // namespace vantor
