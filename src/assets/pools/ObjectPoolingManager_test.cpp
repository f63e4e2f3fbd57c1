/*
 * Runs ObjectPoolingManager, PoolableAssetReference and PoolableAssetInstance in a small scene
 * whose templates are JSON texts. A first load stands still until the test lets it through
 * test.gate, so a test can change things while it is under way. Bolt writes its hooks to its own
 * log, which shows the order of activation, OnGet and OnRelease. FirstBolt is the usual start: it
 * makes the pools and leaves the Bolt template loaded, so that later gets end at once.
 */
#include "assets/pools/ObjectPoolingManager.h"

#include <gtest/gtest.h>

#include "assets/address/Testing.h"
#include "assets/pools/PoolServiceConfig.h"
#include "assets/pools/PoolableAssetInstance.h"
#include "core/log/Testing.h"
#include "engine/base/Allocations.h"
#include "engine/scene/Scene.h"
#include "engine/types/Describe.h"

namespace vantor {

// Notes what happens to it.
class Bolt : public APoolable {
 public:
  static void Describe(engine::TypeBuilder& type) { type.Class<Bolt>("Test.Bolt").Base<APoolable>(); }
  // kPlace has x = 5, so "enable " proves that the object had its place before its hook ran.
  void OnEnable() override { log += Transform().Position().x == 5 ? "enable " : "enable elsewhere "; }
  void OnDisable() override { log += "disable "; }
  void OnGet() override {
    APoolable::OnGet();
    log += "get ";
  }
  void OnRelease() override {
    APoolable::OnRelease();
    log += "release ";
  }
  std::string log;
};

// Has a hook for each frame.
class Spin : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder& type) { type.Class<Spin>("Test.Spin").Base<Component>().Order(-5); }
  void OnFrame() override {}
};

// Gives the bolt that hangs on it back when it goes.
class Archer : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder& type) { type.Class<Archer>("Test.Archer").Base<Component>(); }
  // With isEarly the bolt leaves while its parent is being switched off. Otherwise it tries in
  // OnDestroy, when it is already going down with the parent.
  void OnDisable() override {
    if (isEarly) bolt->Release();
  }
  void OnDestroy() override { bolt->Release(); }
  engine::Ref<APoolable> bolt;
  bool isEarly = false;
};

namespace {

using namespace engine;

constexpr Vector3 kPlace{5, 0, 0};

class PoolsTest : public testing::Test {
 protected:
  PoolsTest() {
    TypeRegistry::Current().Add<Bolt, Spin, Archer>();
    test.Put("Bolt.template.json", R"({"name": "Bolt", "components": [{"type": "Test.Bolt"}], "children": [
      {"name": "Head", "components": [{"type": "Test.Spin"}]}]})");
    // Names Crate as its reference on purpose: OnCreate has to overwrite it, or the arrow would go
    // back to the wrong pool.
    test.Put("Arrow.template.json", R"({"name": "Arrow", "components": [
      {"type": "PoolingSystem.APoolable", "_assetReference": "Crate"}]})");
    test.Put("Crate.template.json", R"({"name": "Crate"})");
    Configure(R"({"prefab": "Bolt", "maxSize": 100}, {"prefab": "Crate"})");

    LogEverything();
    test.TakeLog();
    // ObjectPoolingManager::Find asks this service for the manager, so without it Release would
    // not reach a pool.
    auto wrapper = New<ServiceWrapper>(TypeInfoOf<ManagersLocatorService>(), New<ManagersLocatorService>());
    ServicesManager::Instance().RegisterService(wrapper->Type(), wrapper);
    test.Await(wrapper->InitializeService(1));
    manager = &SceneObject::Create("Pools")->Add<ObjectPoolingManager>();
  }
  // Replaces the whole list. A test that wants other pools calls it before InitializePools, which
  // reads the config.
  void Configure(const std::string& pools) {
    test.Put("PoolServiceConfig.asset.json",
             R"({"type": "PoolingSystem.PoolServiceConfig", "PoolConfigs": [)" + pools + "]}");
    test.Mount();
  }
  // The unused objects, and what they lie below.
  static size_t Unused() { return PoolParent().ChildCount(); }
  static Transform& PoolParent() {
    // InitializePools must have run, because the result of the search is used without a check for
    // the end.
    const auto& roots = SceneWorld::Current().Active()->Roots();
    return (*std::find_if(roots.begin(), roots.end(), [](auto* root) { return root->Name() == "PoolParent"; }))
        ->Transform();
  }
  // Makes the pools, and a first object with its template.
  Ref<Bolt> FirstBolt() {
    // The pools exist as soon as this call returns, since they are made before the first wait.
    manager->InitializePools().Forget();
    const auto get = bolts.TryGet(kPlace, {});
    test.gate->Release("Bolt");
    return get.Result()->Get<Bolt>();
  }

  TestAssets test;
  Ref<ObjectPoolingManager> manager;
  const PoolableAssetReference bolts{AssetReference("Bolt")}, arrows{AssetReference("Arrow")};
};

TEST_F(PoolsTest, ListedTemplatesAreLoadedAndMadeBeforehand) {
  Configure(R"({"prefab": "Bolt", "size": 5, "preLoadAddressable": true, "preWarm": true}, {"prefab": "Arrow"},
               {"prefab": "Crate", "size": 0, "preWarm": true})");
  const auto ready = manager->InitializePools();
  // Arrow asks for nothing beforehand, and Crate has preWarm but size 0, so neither is loaded.
  EXPECT_EQ(test.gate->Waiting(), (std::vector<std::string>{"Bolt"}));
  EXPECT_FALSE(ready.IsCompleted());
  test.gate->Release("Bolt");
  EXPECT_TRUE(ready.IsCompletedSuccessfully());
  // Five gets were open together before the first object went back, which gives five objects and
  // not one used five times.
  EXPECT_EQ(Unused(), 5u);
  EXPECT_FALSE(PoolParent().Child(0).Owner().IsActive());
  bolts.Spawn(kPlace, {});
  EXPECT_EQ(Unused(), 4u);
  EXPECT_TRUE(test.log.empty());
  // The five objects share one load, which the manager gives back in OnDestroy.
  EXPECT_EQ(test.UseCount("Bolt"), 1);
  DestroyNow(Ref<SceneObject>(&manager->Owner()));
  EXPECT_EQ(test.UseCount("Bolt"), 0);
}

TEST_F(PoolsTest, ObjectsComeActiveToTheirPlaceAndGoBack) {
  const Ref<Bolt> bolt = FirstBolt();
  EXPECT_EQ(std::exchange(bolt->log, {}), "enable get ");
  bolt->Release();
  // The second call finds the state Released and leaves no trace in the log.
  bolt->Release();
  EXPECT_EQ(std::exchange(bolt->log, {}), "disable release ");
  EXPECT_EQ(bolt->Transform().Parent(), &PoolParent());

  const Ref<SceneObject> train = SceneObject::Create("train");
  train->Transform().SetPosition({100, 0, 0});
  const Quaternion turned = Quaternion::FromEuler({0, 90, 0});
  // The place is meant in world coordinates: below a train at x = 100 the bolt still stands at x =
  // 5, which is -95 from its parent.
  EXPECT_EQ(bolts.TryGet(&train->Transform(), kPlace, turned).Result()->Get<Bolt>(), bolt);
  EXPECT_EQ(std::exchange(bolt->log, {}), "enable get ");
  EXPECT_EQ(bolt->Transform().Parent(), &train->Transform());
  EXPECT_NEAR(Distance(bolt->Transform().Position(), kPlace), 0, 1e-4);
  EXPECT_NEAR(Angle(bolt->Transform().Rotation(), turned), 0, 0.1);
}

TEST_F(PoolsTest, WhoAsksDuringALoadGetsAnObjectOfHisOwn) {
  manager->InitializePools().Forget();
  const auto a = bolts.TryGet(kPlace, {}), b = bolts.TryGet(kPlace, {});
  // Two gets, but one load: LoadTemplate hands the running one to both.
  EXPECT_EQ(test.gate->Waiting().size(), 1u);
  test.gate->Fail("Bolt");
  EXPECT_FALSE(a.Result());
  EXPECT_FALSE(b.Result());
  // The failed load is still in the map, and asking again puts a new one in its place.
  const auto c = bolts.TryGet(kPlace, {}), d = bolts.TryGet(kPlace, {});
  // Lets time pass during the load, which brings the warning about 20ms below.
  test.Frames();
  test.gate->Release("Bolt");
  EXPECT_TRUE(c.Result());
  EXPECT_TRUE(d.Result());
  EXPECT_NE(c.Result(), d.Result());
  EXPECT_TRUE(test.Logged("Object 'unknown' loading in realtime: 20ms. Preload it.", LogKind::Warning));
}

TEST_F(PoolsTest, NoObjectComesToAnotherScene) {
  manager->InitializePools().Forget();
  const auto get = bolts.TryGet(kPlace, {});
  // The switch falls between request and load, so OnCreate finds its SceneStay over and makes
  // nothing.
  SceneWorld::Current().SetActive(SceneWorld::Current().Make("next"));
  test.gate->Release("Bolt");
  EXPECT_FALSE(get.Result());
  EXPECT_TRUE(test.Logged("Object Bolt loaded in another scene", LogKind::Warning));
  EXPECT_FALSE(bolts.TryGet(kPlace, {}).Result());  // that scene has no pools
}

TEST_F(PoolsTest, NoObjectComesWhenTheGameBeginsAnew) {
  Configure(R"({"prefab": "Bolt", "size": 5, "preLoadAddressable": true, "preWarm": true})");
  manager->InitializePools().Forget();
  const auto get = bolts.TryGet(kPlace, {});
  // Ends the scene while both the preload and a get are waiting. Neither the get nor the
  // prewarming of five may leave a Bolt behind.
  SceneWorld::Current().BeginAnew();
  test.gate->Release("Bolt");
  EXPECT_FALSE(get.Result());
  EXPECT_FALSE(SceneWorld::Current().FindFirst<Bolt>(true));
}

TEST_F(PoolsTest, UnlistedTemplatesGetAPoolAndSurplusObjectsGo) {
  Configure(R"({"prefab": "Bolt", "maxSize": 1})");
  const Ref<Bolt> bolt = FirstBolt(), other = bolts.TryGet(kPlace, {}).Result()->Get<Bolt>();
  bolt->Release();
  // With maxSize 1 the first bolt fills the pool. This one still gets its disable and release
  // hooks, and is then destroyed.
  other->Release();
  EXPECT_EQ(std::exchange(other->log, {}), "enable get disable release ");
  // Destroy takes effect with the frames, which is why the log of the surplus bolt could still be
  // read above.
  test.Frames();
  EXPECT_TRUE(bolt);
  EXPECT_FALSE(other);

  const auto get = manager->TryGet(AssetReference("Arrow"), kPlace, {});
  test.gate->Release("Arrow");
  get.Result()->Release();  // though its template names another one
  // One bolt and one arrow: they belong to different pools but lie below the same PoolParent.
  EXPECT_EQ(Unused(), 2u);
  EXPECT_EQ(manager->TryGet(AssetReference("Arrow"), kPlace, {}).Result(), get.Result());
  EXPECT_TRUE(test.TakeLog().empty());

  // An empty reference is reported twice, by TryGetOrCreatePool and by TryGet, whose message has
  // two spaces where the name is missing.
  EXPECT_FALSE(manager->TryGet(AssetReference(), kPlace, {}).Result());
  manager->ReleaseObject("Bolt", nullptr);
  EXPECT_EQ(test.TakeLog(), (std::vector<std::string>{
                                "Invalid runtime key",
                                "Pool with name  not found for `unknown (available in the editor only)`",
                                "Trying to release null object",
                            }));
}

TEST_F(PoolsTest, NoDestroyedObjectComesAgain) {
  FirstBolt()->Release();
  const auto get = [this] { return bolts.TryGet(kPlace, {}).Result()->Get<APoolable>(); };
  // In the first round the bolt dies with its archer, ReleaseObject turns it away as dying, and
  // the next get makes a new one. In the second it is back in the pool before its parent is gone.
  for (const bool isEarly : {false, true}) {
    auto& archer = SceneObject::Create("archer")->Add<Archer>();
    archer.isEarly = isEarly;
    const Ref<APoolable> bolt = archer.bolt = get();
    bolt->Transform().SetParent(&archer.Transform());
    DestroyNow(Ref<SceneObject>(&archer.Owner()));
    EXPECT_EQ(static_cast<bool>(bolt), isEarly);  // it has left in time
    EXPECT_EQ(Unused(), isEarly ? 1u : 0u);
    const Ref<APoolable> next = get();
    ASSERT_TRUE(next);
    // Leaves one unused object for the next round and for the part after the loop.
    next->Release();
  }

  const Ref<APoolable> doomed = get();
  doomed->Release();
  // The object now lies in the pool but is marked as dying, so TryGet has to pass over it and make
  // another.
  Destroy(Ref<SceneObject>(&doomed->Owner()));
  EXPECT_NE(get(), doomed);
  DestroyNow(Ref<SceneObject>(&doomed->Owner()));
  EXPECT_TRUE(get());
  EXPECT_TRUE(test.log.empty());
}

TEST_F(PoolsTest, WrongSettingsFail) {
  Configure(R"({"prefab": "Bolt"}, {"prefab": "Bolt"})");
  // Both entries have the key "Bolt", and the second try_emplace fails.
  EXPECT_THROW(test.Await(manager->InitializePools()), DuplicateKeyError);
  EXPECT_EQ(PoolServiceConfig::Instance()->GetPoolConfig("Arrow"), nullptr);
  EXPECT_TRUE(test.Logged("'Arrow' not found in pools config", LogKind::Error));
}

TEST_F(PoolsTest, AWarmPoolAllocatesNothing) {
  FirstBolt()->Release();
  // As many as the maxSize of 100 that the fixture sets for Bolt, so that no wave has a surplus to
  // destroy and make again.
  std::vector<Ref<APoolable>> flying(100);
  const auto round = [&] {
    for (int wave = 0; wave < 10; ++wave) {
      for (auto& bolt : flying) bolt = bolts.TryGet(kPlace, {}).Result()->Get<APoolable>();
      for (auto& bolt : flying) bolt->Release();
      // Clearing keeps the memory of the string, so the notes of the next wave need no allocation.
      for (auto& bolt : flying) static_cast<Bolt*>(bolt.Get())->log.clear();
    }
  };
  // The first round makes the objects and lets the containers grow. The second, with 1000 gets and
  // releases, is the one that is counted.
  round();
  test.Frames();
  EXPECT_EQ(CountAllocations(round), 0u);
  EXPECT_EQ(Unused(), 100u);
}

// --- templates without a pool ---

TEST_F(PoolsTest, AReferenceHasOneObjectOfAnUnlistedTemplate) {
  // Both requests wait for the same object, and it stays at the place of the first.
  const auto a = arrows.TryGet(kPlace, {}), b = arrows.TryGet({}, {});
  test.gate->Release("Arrow");
  const Ref<SceneObject> arrow = a.Result();
  EXPECT_EQ(b.Result(), arrow);
  EXPECT_EQ(arrow->Transform().Position(), kPlace);
  const PoolableAssetReference copy = arrows, clone = arrows.Clone();
  // Without a parent, a further request leaves the object where it is. With one, as for the clone
  // below, it is moved there.
  copy.Spawn({}, {});
  EXPECT_EQ(arrow->Transform().Position(), kPlace);
  const Ref<SceneObject> train = SceneObject::Create("train");
  clone.Spawn(&train->Transform(), {1, 2, 3}, {});
  EXPECT_EQ(arrow->Transform().Parent(), &train->Transform());
  EXPECT_EQ(arrow->Transform().Position(), (Vector3{1, 2, 3}));

  // The arrow hangs on the train and goes with it, which also gives its load back, so the next
  // request has to load again.
  DestroyNow(train);
  EXPECT_FALSE(arrow);
  EXPECT_EQ(test.UseCount("Arrow"), 0);
  const auto again = copy.TryGet(kPlace, {});
  test.gate->Release("Arrow");
  EXPECT_TRUE(again.Result());
  EXPECT_FALSE(PoolableAssetReference().TryGet(kPlace, {}).Result());
}

TEST_F(PoolsTest, AnInstanceCanBeGivenUpOnItsWay) {
  FirstBolt()->Release();
  const auto bolt = New<PoolableAssetInstance>(bolts);
  const Ref<SceneObject> train = SceneObject::Create("train");
  train->Transform().SetPosition(kPlace);
  for (int life = 0; life < 2; ++life) {
    bolt->MarkForDestroy();  // there is none
    const Ref<SceneObject> object = bolt->TryGet(&train->Transform(), true).Result();
    EXPECT_EQ(object->Transform().Position(), kPlace);
    // An instance holds one object at a time, and asking again before MarkForDestroy is an error.
    EXPECT_THROW(bolt->TryGet().Result(), InvalidOperationError);
    bolt->MarkForDestroy();
    // Given back and not destroyed: the second life finds the same single object in the pool.
    EXPECT_EQ(Unused(), 1u);
  }

  const auto arrow = New<PoolableAssetInstance>(arrows);
  const auto unwanted = arrow->TryGet();
  // Given up while the template still loads, so the waiting request ends with nothing.
  arrow->MarkForDestroy();
  test.gate->Release("Arrow");
  EXPECT_FALSE(unwanted.Result());
  const Ref<SceneObject> wanted = arrow->TryGet().Result();  // another one than that which still goes
  test.Frames();
  EXPECT_TRUE(wanted);
  EXPECT_EQ(test.UseCount("Arrow"), 1);
}

}  // namespace
}  // namespace vantor
