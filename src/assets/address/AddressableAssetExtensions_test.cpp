/*
 * Checks the setters, the sprite library and the atlas handler against a gate that holds loads
 * back until the test releases or fails them. That puts the order of the answers in the test's
 * hands, and use counts show who still keeps an asset.
 */
#include "assets/address/AddressableAssetExtensions.h"

#include <gtest/gtest.h>

#include "assets/address/AtlasedSpriteLibrary.h"
#include "assets/address/SpriteAtlasRequestHandler.h"
#include "assets/address/Testing.h"
#include "engine/interface/Image.h"
#include "engine/interface/Label.h"
#include "engine/motion/Animator.h"
#include "engine/picture/MeshRenderer.h"
#include "engine/picture/Sprite.h"
#include "engine/picture/SpriteRenderer.h"
#include "engine/picture/Texture.h"
#include "engine/scene/Scene.h"

namespace vantor {
namespace {

using namespace engine;

class AddressableAssetExtensionsTest : public testing::Test {
 protected:
  AddressableAssetExtensionsTest() {
    // These kinds ignore the file's content and make a picture of one pixel, so empty files are
    // enough. An address is the file's name without its ending: "One.dot" is loaded as "One".
    Content::Current().AddKind(".dot", [](const auto&) { return New<Sprite>(New<Texture>(1, 1)); });
    Content::Current().AddKind(".page", [](const auto&) { return New<Texture>(1, 1); });
    for (const char* name : {"One.dot", "Two.dot", "Page.page"}) test.Put(name, "");
    test.Put("Paint.material.json", "{}");
    test.Put("Moves.animator.json", "{}");
    test.Put("Title.asset.json", R"({"type": "engine.FontMaterial"})");
    test.Mount();
  }
  // Gives each component an object of its own, so that the wishes and uses of one don't mix with
  // those of another.
  template <class T>
  Ref<T> Make() {
    return &SceneObject::CreateRect("target")->Add<T>();
  }

  TestAssets test;
};

TEST_F(AddressableAssetExtensionsTest, ComponentsGetWhatIsAtTheAddress) {
  const auto image = Make<Image>();
  const auto both = SetupImageFromAddressesAsync(image, "One", "Paint");
  test.gate->Release("One");
  EXPECT_EQ(image->Sprite()->Id(), "One");
  // The sprite is shown as soon as it is there, but the joint task still waits for the material.
  EXPECT_FALSE(both.IsCompleted());
  test.gate->Release("Paint");
  EXPECT_TRUE(both.IsCompletedSuccessfully());
  EXPECT_EQ(image->Material()->Id(), "Paint");

  const auto spriteRenderer = Make<SpriteRenderer>();
  // "One" is loaded by now, so the sprite is set before the call returns and the gate needs no
  // release.
  SetSpriteFromAddressAsync(spriteRenderer, "One").Forget();
  EXPECT_EQ(spriteRenderer->GetSprite(), image->Sprite());
  const auto renderer = Make<MeshRenderer>();
  SetMaterialFromAddressAsync(renderer, "Paint").Forget();
  EXPECT_EQ(renderer->GetMaterial(), image->Material());
  const auto animator = Make<Animator>();
  SetAnimatorControllerFromAddressAsync(animator, "Moves").Forget();
  test.gate->Release("Moves");
  EXPECT_EQ(animator->Graph()->Id(), "Moves");
  const auto label = Make<Label>();
  // For a label this loads a font material, hence the asset of that type behind "Title".
  SetMaterialFromAddressAsync(label, "Title").Forget();
  test.gate->Release("Title");
  EXPECT_EQ(label->FontMaterial()->Id(), "Title");
  EXPECT_TRUE(test.log.empty());
}

TEST_F(AddressableAssetExtensionsTest, FailedLoadsAndLostComponentsChangeNothing) {
  const auto image = Make<Image>();
  SetSpriteFromAddressAsync(image, "One").Forget();
  test.gate->Release("One");
  // The empty material address starts no second load, so the task hangs on "Two" alone.
  const auto failing = SetupImageFromAddressesAsync(image, "Two", "");
  test.gate->Fail("Two");
  // A failed load counts as done for the setter, and the old sprite stays.
  EXPECT_TRUE(failing.IsCompletedSuccessfully());
  EXPECT_EQ(image->Sprite()->Id(), "One");
  SetSpriteFromAddressAsync(image, "Two").Forget();
  test.gate->Release("Two");
  // The image shows "Two" now, yet its object still holds the use of "One" from the first load.
  EXPECT_EQ(test.UseCount("One"), 1);  // until the object goes

  const auto late = SetMaterialFromAddressAsync(image, "Paint");
  // The object goes while "Paint" is loading. The late asset must find no component and leave no
  // use behind.
  DestroyNow(Ref<SceneObject>(&image->Owner()));
  test.gate->Release("Paint");
  EXPECT_TRUE(late.IsCompletedSuccessfully());
  for (const char* address : {"One", "Two", "Paint"}) EXPECT_EQ(test.UseCount(address), 0) << address;
  // The destroyed image is absent from the start this time, so the task fails instead of passing
  // quietly.
  EXPECT_THROW(SetSpriteFromAddressAsync(image, "One").Result(), NullReferenceError);
}

// The newer wish is answered first and removes its entry; "One" then finds none and changes
// nothing.
TEST_F(AddressableAssetExtensionsTest, TheLastPictureThatWasAskedForStays) {
  const auto image = Make<Image>();
  SetSpriteFromAddressAsync(image, "One").Forget();
  SetSpriteFromAddressAsync(image, "Two").Forget();
  test.gate->Release("Two");
  test.gate->Release("One");
  EXPECT_EQ(image->Sprite()->Id(), "Two");
}

TEST_F(AddressableAssetExtensionsTest, SpritesAreFoundByTheirKey) {
  const auto library = New<AtlasedSpriteLibrary>();
  library->defaultMissingSprite.spriteAddress = "Two";
  // The key is there twice, and the first entry wins.
  library->sprites = {{"coin", "One"}, {"coin", "Two"}};
  const auto requester = SceneObject::Create("view");
  std::string heard;
  library->LoadSprite("coin", requester, [&](const Ptr<Sprite>& sprite) { heard = sprite->Id(); });
  test.gate->Release("One");
  EXPECT_EQ(heard, "One");
  // Keys are compared with their case: "Coin" isn't "coin", so the default sprite is loaded.
  const auto missing = library->LoadSpriteAsync("Coin", requester);
  test.gate->Release("Two");
  EXPECT_EQ(missing.Result()->Id(), "Two");
}

TEST_F(AddressableAssetExtensionsTest, AtlasesAreAnsweredOnceTheFirstSceneIsThere) {
  using Handler = SpriteAtlasRequestHandler;
  std::vector<std::string> heard;
  const Handler::Callback note = [&](const Ptr<Texture>& atlas) { heard.push_back(atlas ? atlas->Id() : "none"); };
  // Before a scene has loaded, the request is only remembered and nothing reaches the gate.
  Handler::AtlasRequested().Raise("Page", note);
  EXPECT_TRUE(test.gate->Waiting().empty());
  // Raised twice to show that a later scene doesn't answer the remembered request again.
  for (int i = 0; i < 2; ++i) SceneWorld::Current().Loaded.Raise(SceneWorld::Current().Active());
  Handler::AtlasRequested().Raise("Page", note);
  Handler::AtlasRequested().Raise("Page", note);
  Handler::AtlasRequested().Raise("nowhere", note);
  for (const char* address : {"Page", "Page", "nowhere"}) test.gate->Release(address);
  // "Page" is asked for three times, but answered and kept twice. An atlas that doesn't exist is
  // answered with null, noted here as "none".
  EXPECT_EQ(heard, (std::vector<std::string>{"Page", "Page", "none"}));
  EXPECT_EQ(test.UseCount("Page"), 2);
}

}  // namespace
}  // namespace vantor
