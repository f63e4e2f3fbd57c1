/*
 * Checks which picture the image shows and how many uses of an asset remain when loads finish
 * late, out of order or while the object is switched off. The gate holds loads back until they are
 * released by address, so a test sets the order in which they end. The last test covers what
 * counts as a valid sprite source.
 */
#include "ui/images/AddressableImage.h"

#include <gtest/gtest.h>

#include "engine/content/Testing.h"
#include "engine/interface/Image.h"
#include "engine/interface/Testing.h"
#include "engine/picture/Sprite.h"
#include "engine/types/Records.h"
#include "ui/images/AddressableImageConfig.h"

namespace vantor {
namespace {

using namespace engine;

struct AddressableImageTest : testing::Test {
  AddressableImageTest() {
    Content::Current().Mount(Content::ProjectFolder());
    AssetLoader::Current().SetGate(gate);
    icon = Content::Current()
               .Load<Template>("ui/PriceTag")
               ->Instantiate(&test.canvas->Transform())
               ->GetInChildren<AddressableImage>();
    test.Frames();
  }
  std::string Shown() const {
    const auto& image = icon->Image();
    return image->IsEnabled() ? image->Sprite()->Id() : "nothing";
  }
  void Release(std::string_view address) {
    EXPECT_TRUE(gate->Release(address));
    test.Frames(2);
  }
  int Uses(std::string_view address) const { return AssetLoader::Current().UseCount(address); }

  TestScreen test;
  const Ptr<HeldLoads> gate = New<HeldLoads>();
  Ref<AddressableImage> icon;
};

TEST_F(AddressableImageTest, ShowsTheLastPictureThatItWasGiven) {
  EXPECT_EQ(Shown(), "ui/Missing");
  icon->SetSprite("ui/Moon");
  icon->SetSprite("ui/Lock");
  // Released newest first: the older load ends later and must not replace ui/Lock.
  Release("ui/Lock");
  Release("ui/Moon");
  EXPECT_EQ(Shown(), "ui/Lock");
  EXPECT_EQ(Uses("ui/Moon"), 0);

  icon->SetSprite("ui/Hills");
  // 0.2 seconds fall short of the spinner's delay, 0.3 by default; the next 0.3 make 0.5 and pass
  // it.
  test.Seconds(0.2);
  EXPECT_EQ(Shown(), "ui/Lock");
  test.Seconds(0.3);
  EXPECT_EQ(Shown(), "nothing");
  EXPECT_EQ(icon->Transform().ChildCount(), 1u);  // a spinner
  icon->SetSprite({});
  test.Frames(2);
  EXPECT_EQ(icon->Transform().ChildCount(), 0u);
  EXPECT_EQ(Shown(), "ui/Missing");
  EXPECT_EQ(Uses("ui/Hills") + Uses("ui/Lock"), 0);
}

TEST_F(AddressableImageTest, LoadsWhileItIsSeen) {
  icon->Owner().SetActive(false);
  icon->SetSprite("ui/Moon");
  EXPECT_TRUE(gate->Waiting().empty());
  // An empty source clears the pending flag, so switching on starts no load.
  icon->SetSprite({});
  icon->Owner().SetActive(true);
  EXPECT_EQ(Shown(), "ui/Missing");

  icon->SetSprite("ui/Moon");
  icon->Owner().SetActive(false);
  Release("ui/Moon");
  EXPECT_EQ(Uses("ui/Moon"), 0);
  icon->Owner().SetActive(true);
  // The load begun on enabling may or may not be held at the gate; the test accepts both.
  if (!gate->Waiting().empty()) Release("ui/Moon");
  EXPECT_EQ(Shown(), "ui/Moon");
  EXPECT_EQ(Uses("ui/Moon"), 1);
  DestroyNow(&icon->Owner());
  EXPECT_EQ(Uses("ui/Moon"), 0);
}

TEST(SpriteSource, HoldsOneSource) {
  TestApp test;
  // Of a stored address and reference only the address survives here.
  const auto stored = FromJson<SpriteSource>(R"({"_type": "AddressableSpriteId", "_address": "a", "_reference": "b"})");
  EXPECT_TRUE(stored.IsValid());
  EXPECT_EQ(stored.Address(), "a");
  EXPECT_TRUE(stored.reference.IsEmpty());
  EXPECT_TRUE(SpriteSource(New<Sprite>()).IsValid());
  for (const SpriteSource& empty : {SpriteSource(), SpriteSource(""), SpriteSource(Ptr<Sprite>())}) {
    EXPECT_FALSE(empty.IsValid());
  }
}

}  // namespace
}  // namespace vantor
