/*
 * Tests instantiating by address through AddressableAssetsUtility, with template files written
 * into a test folder. A gate holds loads until the test releases their address, so a test can act
 * between a request and its end. The use count of a template shows whether the objects made from
 * it were given back, and the log shows which failures were told.
 */
#include "assets/address/InstantiateAssetHandler.h"

#include <gtest/gtest.h>

#include "assets/address/AddressableAssetsUtility.h"
#include "assets/address/InstanceReleaser.h"
#include "assets/address/Testing.h"
#include "engine/scene/Scene.h"

namespace vantor {
namespace {

using namespace engine;
using Utility = AddressableAssetsUtility;
using Texts = std::vector<std::string>;

class InstantiateAssetTest : public testing::Test {
 protected:
  InstantiateAssetTest() {
    test.Put("Box.template.json", R"({"name": "Box", "transform": {"position": [1, 2, 3]}})");
    test.Put("Own.template.json", R"({"name": "Own", "components": [
      {"type": "Zelkor.AssetAddressEssentials.InstanceReleaser"}]})");
    test.Mount();
    // Away from the origin, so that local and world positions differ in the checks.
    parent->Transform().SetPosition({10, 0, 0});
  }
  // Lets the first load go, and answers what came of it.
  template <class T>
  Ref<T> Finish(const Task<Ref<T>>& task, const std::string& address = "Box") {
    if (!task.IsCompleted()) test.gate->Release(address);
    return task.Result();
  }

  TestAssets test;
  Ref<SceneObject> parent = SceneObject::Create("parent");
};

TEST_F(InstantiateAssetTest, ObjectsStandWhereTheyWereAskedFor) {
  Transform* const under = &parent->Transform();
  const Quaternion turned = Quaternion::FromEuler({0, 90, 0});
  const auto local = Finish(Utility::InstantiateAssetAsync<Transform>("Box", under, false));
  // The local position (1, 2, 3) under a parent at (10, 0, 0) gives (11, 2, 3) in the world; with
  // worldPositionStays the next object stays at (1, 2, 3).
  EXPECT_EQ(local->Position(), (Vector3{11, 2, 3}));
  EXPECT_EQ(local->Parent(), under);
  EXPECT_EQ(Finish(Utility::InstantiatePrefabAsync<Transform>(AssetReference("Box"), under, true))->Position(),
            (Vector3{1, 2, 3}));
  const auto posed = Finish(Utility::InstantiateAssetAsync<Transform>("Box", {4, 5, 6}, turned, under));
  EXPECT_EQ(posed->Position(), (Vector3{4, 5, 6}));
  EXPECT_NEAR(Angle(posed->Rotation(), turned), 0, 0.1);
  EXPECT_EQ(Finish(Utility::InstantiatePrefabAsync<Transform>("Box", {4, 5, 6}, turned, {}))->Parent(), nullptr);
  // Four objects, each with its own use; three stand under the parent and go with it, and the
  // last, made without a parent, keeps one.
  EXPECT_EQ(test.UseCount("Box"), 4);
  DestroyNow(parent);
  EXPECT_EQ(test.UseCount("Box"), 1);
}

TEST_F(InstantiateAssetTest, AnInstanceThatHasItsReleaserGetsNoOther) {
  const auto own = Finish(Utility::InstantiateAssetAsync<InstanceReleaser>("Own", {}, false), "Own");
  EXPECT_EQ(own->Owner().GetAll<InstanceReleaser>().size(), 1u);
  DestroyNow(Ref<SceneObject>(&own->Owner()));
  EXPECT_EQ(test.UseCount("Own"), 0);
  test.Frames();
  EXPECT_TRUE(test.log.empty());
}

TEST_F(InstantiateAssetTest, FailuresAnswerNoneAndLeaveNothingBehind) {
  const AssetReference reference("Box");
  const std::string name = TypeInfoOf<InstanceReleaser>().FullName();
  struct Case {
    Task<Ref<InstanceReleaser>> task;
    std::string address, text;
  };
  // The list starts all five tasks before the first turn, so three loads of Box wait together and
  // each release lets one go. A reference shows as [Box] and a plain address as Box; the empty
  // address leaves nothing before the space.
  for (const Case& c : {
           Case{Utility::InstantiateAssetAsync<InstanceReleaser>("Box", {}, false), "Box",
                "Box failed: Valid Result? True, Found component of type " + name + "? False"},
           Case{Utility::InstantiateAssetAsync<InstanceReleaser>(reference, {}, false), "Box",
                "[Box] failed: Valid Result? True, Found component of type " + name + "? False"},
           Case{Utility::InstantiatePrefabAsync<InstanceReleaser>(reference, {}, false), "Box",
                "[Box] failed: Component [" + name + "] is null"},
           Case{Utility::InstantiateAssetAsync<InstanceReleaser>("", {}, false), "",
                " failed: Valid Result? False, Found component of type " + name + "? False"},
           Case{Utility::InstantiatePrefabAsync<InstanceReleaser>("nowhere", {}, false), "nowhere",
                "nowhere failed: Component [" + name + "] is null"},
       }) {
    test.gate->Release(c.address);
    EXPECT_FALSE(c.task.Result());
    // The last entry is compared, since the loader may write its own reason before.
    EXPECT_EQ(test.TakeLog().back(), c.text);
  }
  test.Frames();
  EXPECT_EQ(test.UseCount("Box"), 0);
  EXPECT_FALSE(SceneWorld::Current().FindByName("Box"));
}

TEST_F(InstantiateAssetTest, AParentThatWentMeanwhileGetsNoObject) {
  const auto task = Utility::InstantiateAssetAsync<Transform>("Box", &parent->Transform(), false);
  // Destroyed while the gate still holds the load, so the parent is gone by the time the object
  // would be made.
  DestroyNow(parent);
  test.gate->Release("Box");
  EXPECT_FALSE(task.Result());
  EXPECT_TRUE(test.Logged("The parent was destroyed meanwhile."));
  EXPECT_EQ(test.UseCount("Box"), 0);
}

TEST_F(InstantiateAssetTest, CallbacksGetTheComponentAndMayBeAbsentHereAndThere) {
  // With Box kept loaded, the calls below finish before they return, so the result can be checked
  // on the next line.
  const Ptr<AssetLoad> keptLoaded = AssetLoader::Current().Load("Box");
  test.gate->Release("Box");
  const AssetReference reference("Box");
  Ref<Transform> made;
  Utility::InstantiateAsset<Transform>("Box", {}, false, [&](const Ref<Transform>& box) { made = box; });
  EXPECT_TRUE(made);
  Utility::InstantiateAsset<Transform>(reference, {}, false, nullptr);
  Utility::InstantiatePrefab<Transform>("Box", {}, false, nullptr);
  Utility::InstantiatePrefab<Transform>(reference, {}, {}, {}, nullptr);
  EXPECT_TRUE(test.log.empty());
  // A plain address, or a reference with a pose, requires a callback; each of these two throws in
  // its forgotten task, which puts one entry in the log.
  Utility::InstantiateAsset<Transform>("Box", {}, false, nullptr);
  Utility::InstantiateAsset<Transform>(reference, {}, {}, {}, nullptr);
  EXPECT_EQ(test.log.size(), 2u);
  // One use for keptLoaded and one for each of the six objects, including the two whose required
  // callback was absent.
  EXPECT_EQ(test.UseCount("Box"), 7);
}

}  // namespace
}  // namespace vantor
