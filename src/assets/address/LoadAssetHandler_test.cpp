/*
 * Tests loading for a requester: what callbacks and tasks receive, what is logged, and how many
 * uses of an asset remain once its requesters are gone. Loads of assets that aren't there yet wait
 * at a gate until the test releases them by address, which leaves room to destroy a requester in
 * between.
 */
#include "assets/address/LoadAssetHandler.h"

#include <gtest/gtest.h>

#include "assets/address/AddressableAssetsUtility.h"
#include "assets/address/AssetReferences.h"
#include "assets/address/RequesterReleaser.h"
#include "assets/address/Testing.h"
#include "core/log/Testing.h"
#include "engine/types/Describe.h"

namespace vantor {

class Wheel : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder& type) {
    type.Class<Wheel>("Test.Wheel").Base<Component>().Field("spokes", &Wheel::spokes);
  }
  int spokes = 0;
};

namespace {

using namespace engine;
using Utility = AddressableAssetsUtility;
using Texts = std::vector<std::string>;

class LoadAssetTest : public testing::Test {
 protected:
  LoadAssetTest() {
    // Registered before anything is loaded, so that the template can name Test.Wheel.
    TypeRegistry::Current().Add<Wheel>();
    test.Put("Note.txt", "hello");
    test.Put("Wheel.template.json", R"({"name": "Wheel", "components": [{"type": "Test.Wheel", "spokes": 8}]})");
    test.Mount();
  }
  // A callback that notes what it got.
  auto Note() {
    return [this](const Ptr<TextAsset>& asset) { heard.push_back(asset ? asset->text : "none"); };
  }

  TestAssets test;
  Ref<SceneObject> view = SceneObject::Create("view"), other = SceneObject::Create("other");
  Texts heard;
};

TEST_F(LoadAssetTest, LoadsBelongToTheirRequester) {
  Utility::LoadAsset<TextAsset>("Note", view, Note());
  EXPECT_TRUE(heard.empty());
  test.gate->Release("Note");
  // Note is loaded by now, so these two need no release.
  Utility::LoadAsset<TextAsset>(AssetReference("Note"), view, Note());
  Utility::LoadAsset<TextAsset>("Note", other, Note());
  EXPECT_EQ(heard, (Texts{"hello", "hello", "hello"}));  // a loaded one comes before the call returns
  EXPECT_EQ(test.UseCount("Note"), 3);
  view->SetActive(false);
  DestroyNow(view);
  // Of three uses, the two of view are gone; being inactive when destroyed makes no difference.
  EXPECT_EQ(test.UseCount("Note"), 1);
  DestroyNow(other);
  test.Frames();
  EXPECT_FALSE(Content::Current().IsLoaded("Note"));
  EXPECT_TRUE(test.log.empty());
}

TEST_F(LoadAssetTest, ARequesterThatNeverWasActiveGivesBackToo) {
  view->SetActive(false);
  // Made under an inactive parent, so it never becomes active and the release can't depend on
  // OnDestroy.
  const auto hidden = SceneObject::Create("hidden", &view->Transform());
  Utility::LoadAsset<TextAsset>("Note", hidden, Note());
  test.gate->Release("Note");
  EXPECT_EQ(test.UseCount("Note"), 1);
  Destroy(view);
  test.Frames();
  EXPECT_EQ(test.UseCount("Note"), 0);
}

TEST_F(LoadAssetTest, NothingIsKeptForARequesterThatWentMeanwhile) {
  Utility::LoadAsset<TextAsset>("Note", view, Note());
  Utility::LoadAsset<TextAsset>("Note", other, Note());
  const auto loading = Utility::LoadAssetAsync<TextAsset>("Note", view);
  Destroy(view);
  test.Frames();
  // The waiting loads go in the order they were asked for. The first was for view, which is gone,
  // so its callback stays silent; the second reaches other; the third is the task for view, which
  // answers none. One use remains, that of other.
  test.gate->Release("Note");
  test.gate->Release("Note");
  EXPECT_EQ(heard, (Texts{"hello"}));
  test.gate->Release("Note");
  EXPECT_FALSE(loading.Result());
  EXPECT_EQ(test.UseCount("Note"), 1);
  EXPECT_TRUE(test.log.empty());
}

TEST_F(LoadAssetTest, FailuresAnswerNoneAfterAWordToTheLog) {
  LogEverything();
  test.TakeLog();
  // None of these three gets as far as a load, so they end without the gate. A reference that
  // names nothing resolves to an empty address and gets the same message as an empty key.
  Utility::LoadAsset<TextAsset>("", view, Note());
  Utility::LoadAsset<TextAsset>(AssetReference(), view, Note());
  Utility::LoadAsset<TextAsset>(AssetReference("nowhere"), view, Note());
  EXPECT_EQ(heard, (Texts{"none", "none", "none"}));
  EXPECT_EQ(test.TakeLog(), Texts(3, "Address is null or empty!"));

  Utility::LoadAsset<TextAsset>("Note", view, Note());
  test.gate->Fail("Note", "The disk is gone.");
  EXPECT_EQ(test.TakeLog(),
            (Texts{"Loading Note failed: The disk is gone.", "AssetLoader failed loading asset at address [Note]"}));
  // The template itself loads, so the loader logs nothing; only the type check fails, and the use
  // is given back.
  const auto wrongKind = Utility::LoadAssetAsync<TextAsset>("Wheel", view);
  test.gate->Release("Wheel");
  EXPECT_FALSE(wrongKind.Result());
  EXPECT_EQ(test.TakeLog(), (Texts{"AssetLoader failed loading asset at address [Wheel]"}));
  EXPECT_EQ(test.UseCount("Wheel"), 0);
}

TEST_F(LoadAssetTest, PrefabsAnswerTheirComponent) {
  int spokes = 0;
  Utility::LoadPrefab<Wheel>("Wheel", view, [&](const Ref<Wheel>& wheel) { spokes = wheel->spokes; });
  test.gate->Release("Wheel");
  EXPECT_EQ(spokes, 8);
  // Wheel is already loaded, so no release is needed. Its root lacks this component, yet the load
  // itself succeeded and stays with view, hence two uses and an empty log.
  EXPECT_FALSE(Utility::LoadPrefabAsync<RequesterReleaser>("Wheel", view).Result());
  EXPECT_EQ(test.UseCount("Wheel"), 2);
  EXPECT_TRUE(test.log.empty());
}

TEST_F(LoadAssetTest, ReferencesLoadTheirPrefabOnce) {
  AssetReferencePrefab<Wheel> reference("Wheel"), nowhere("nowhere");
  // Two requests through the same reference share one load, unlike those made through the utility,
  // so one release answers both.
  const auto first = reference.LoadAssetAsync(), second = reference.LoadAssetAsync();
  test.gate->Release("Wheel");
  EXPECT_EQ(first.Result()->spokes, 8);
  EXPECT_EQ(second.Result(), first.Result());
  EXPECT_EQ(test.UseCount("Wheel"), 1);
  const auto failing = nowhere.LoadAssetAsync();
  test.gate->Release("nowhere");
  // Here a missing asset throws from Result instead of answering none.
  EXPECT_THROW(failing.Result(), KeyNotFoundError);
  EXPECT_TRUE(AssetReferenceScene("x").ValidateAsset("scenes/Start.scene.json"));
  EXPECT_FALSE(AssetReferenceScene("x").ValidateAsset("scenes/Start.template.json"));
}

}  // namespace
}  // namespace vantor
