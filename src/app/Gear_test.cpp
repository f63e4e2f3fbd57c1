// What players win and wear is felt in the next run.
#include "app/Testing.h"
#include "app/scenes/GameplaySceneLogic.h"
#include "engine/interface/Image.h"
#include "engine/picture/Sprite.h"
#include "entities/simulation/RunEvents.h"
#include "framework/events/EventDispatcherService.h"
#include "loadout/equipment/EquipmentService.h"
#include "loadout/upgrades/UpgradeService.h"
#include "progress/rewards/CurrencyService.h"
#include "progress/rewards/RewardService.h"
#include "run/train/WagonView.h"
#include "screens/hud/LocomotivePicture.h"
#include "ui/context/GameContextService.h"

namespace vantor {
namespace {

using namespace engine;

// Each test begins inside a run, because the constructor starts the game and waits for the train.
// A test that needs the station calls GoHome first, and one that departs again calls AwaitRun
// before it reads the train.
class GearTest : public PlayedGame {
 protected:
  GearTest() {
    Start();
    AwaitRun();
  }
  // The scene comes first and the train later, so both are awaited. HealthAndAttack dereferences
  // the train and must not be called before.
  void AwaitRun() {
    Await([] { return SceneWorld::Current().FindFirst<GameplaySceneLogic>(); }, "the run's scene");
    Await([] { return Train() != nullptr; }, "the train");
  }
  // Ends the run by the event itself, without the pause menu, and returns only when the context is
  // META, so that the next taps meet the station.
  void GoHome() {
    Get<EventDispatcherService>()->Raise<GameQuit>();
    AwaitElement("Home");
    test.Seconds(1);  // it doesn't answer at once
    Tap("Home");
    Await([] { return Get<GameContextService>()->GetContext() == EGameContext::META; }, "the station");
  }
  // Puts the item on without the screens. It expects Success, so the item's slot must be open
  // already.
  static void Equip(std::string_view item, std::string_view rarity) {
    const auto equipment = Get<EquipmentService>();
    const Ptr<EquipmentItem> made = equipment->CreateItem(item, rarity);
    made->MarkAsPersistent();
    EXPECT_EQ(made->TryEquipInSuitableSlot(ItemEquippingPolicy::ToEmptyOrSingleSlot), ItemEquippingStatus::Success);
  }
  // A space follows each id, so a comparison with "ironRose " also proves that there is just one
  // locomotive in the scene.
  static std::string Locomotives() {
    std::string all;
    for (const auto& wagon : SceneWorld::Current().FindAll<WagonView>()) {
      if (wagon->IsLocomotive()) all += wagon->WagonId() + " ";
    }
    return all;
  }
  // Also those on screens that are kept for the next time.
  static bool IsPictured(std::string_view sprite) {
    return std::ranges::any_of(SceneWorld::Current().FindAll<LocomotivePicture>(),
                               [&](const auto& each) { return each->template Get<Image>()->Sprite()->Id() == sprite; });
  }
  static std::pair<float, float> HealthAndAttack() {
    return {Train()->GetParameterValue(EntityParameters::MAX_HEALTH),
            Train()->GetParameterValue(EntityParameters::ATTACK)};
  }
};

TEST_F(GearTest, ChangesTheNextRun) {
  EXPECT_EQ(HealthAndAttack(), std::pair(1000.f, 100.f));
  EXPECT_EQ(Get<UpgradeService>()->GetEntityLevel("sharpPlough").current, 0);
  GoHome();

  for (const char* reward : {"trainRoad3", "trainRoad5", "trainRoad7", "trainRoad14", "trainRoad16", "chest_common",
                             "chest_uncommon", "chest_rare", "chest_epic"}) {
    Get<RewardService>()->GetReward(reward).value().Claim();
  }
  EXPECT_GE(Get<EquipmentService>()->GetItems().size(), 7u);
  // Set after the claims, so the sum is 100 whatever they gave, and the upgrades further down
  // start from a known balance.
  Get<CurrencyService>()->Set(CurrencyKeys::trainParts, 100);
  Equip("gardenPlough", "rare");  // 156 and 10, and a Sharp Plough
  Equip("biscuit", "rare");
  // Only made, not equipped: this one has to be put on through the workshop's buttons.
  Get<EquipmentService>()->CreateItem("ironRose", "mythic")->MarkAsPersistent();  // 1680 and 56

  // The best thing lies in front.
  test.Seconds(1);  // the loading screen goes
  Tap("Workshop");
  test.Seconds(2.5);
  TakePicture("gear_workshop");
  Tap("ItemCard(0)");
  test.Seconds(1);
  // Opening a card must not change the train yet; that comes with Equip.
  EXPECT_EQ(Locomotives(), "bluebell ");
  EXPECT_TRUE(IsPictured("loading/Locomotive"));
  Tap("Buttons/Equip");
  test.Seconds(2);
  TakePicture("gear_equipped");
  EXPECT_EQ(Locomotives(), "ironRose ");
  EXPECT_TRUE(IsPictured("loading/IronRose"));
  Tap("Locomotive/Card");
  test.Seconds(1);
  for (int i = 0; i < 4; ++i) {  // three levels of 5 %, and then nothing is left
    Tap("Buttons/Upgrade");
    test.Seconds(0.3);
  }
  TakePicture("gear_upgraded");
  EXPECT_EQ(Get<EquipmentService>()->GetSlot("locomotive")->Item()->Level(), 3);
  Tap("Panel/Close");
  test.Seconds(0.5);
  Tap("Station");
  test.Seconds(1);
  Tap("Depart");
  AwaitRun();
  test.Seconds(3);
  TakePicture("gear_run");
  EXPECT_EQ(Locomotives(), "ironRose ");
  EXPECT_TRUE(IsPictured("hud/IronRose"));
  const auto [health, attack] = HealthAndAttack();
  // The three levels raise only the locomotive's own share: 1680 * 1.15 is 1932, and 300 + 156 +
  // 40 are added unraised, which makes 2428. In the same way attack is 64.4 + 74 = 138.4.
  EXPECT_NEAR(health, 1680 * 1.15f + 300 + 156 + 40, 0.5f) << "with Nell and the road";
  EXPECT_NEAR(attack, 56 * 1.15f + 60 + 10 + 4, 0.1f);
  EXPECT_EQ(Get<UpgradeService>()->GetEntityLevel("sharpPlough").current, 1);
  const EntityController* companion = Get<EntityService>()->GetController(EntityTags::spawneable);
  ASSERT_TRUE(companion);
  EXPECT_EQ(companion->Id(), "biscuit");
}

// Such as a companion that was bought before the road has brought his place.
TEST_F(GearTest, WhatHasNoSlotYetTellsWhenItOpens) {
  GoHome();
  Get<EquipmentService>()->CreateItem("pidge", "rare")->MarkAsPersistent();
  test.Seconds(1);
  Tap("Workshop");
  test.Seconds(1.5);
  Tap("Escort/Card");
  test.Seconds(0.3);
  EXPECT_TRUE(Shows("Opens at road step 7."));
  test.Seconds(3);
  // The message must be gone by now, or the check after Equip would pass on the old one.
  EXPECT_FALSE(Shows("Opens at road step 7."));
  Tap("ItemCard(0)");
  test.Seconds(1);
  Tap("Buttons/Equip");
  test.Seconds(0.5);
  EXPECT_TRUE(Shows("Opens at road step 7."));
  TakePicture("gear_locked");
}

TEST_F(GearTest, AtTheHighestLevelARarerItemIsBetter) {
  GoHome();
  for (const CurrencyKey& currency : {CurrencyKeys::trainParts, CurrencyKey("upgradeMaterial_locomotive")}) {
    Get<CurrencyService>()->Set(currency, 1'000'000);
  }
  // With a million of both currencies the price is no limit, so the upgrades stop at the highest
  // level.
  Get<EquipmentService>()->GetSlot("locomotive")->Item()->TryUpgradeWhilePossible();
  test.Seconds(1);
  Tap("Workshop");
  test.Seconds(1.5);
  Tap("Locomotive/Card");
  test.Seconds(1);
  EXPECT_TRUE(Shows("All levels done. A rarer one is better."));
  TakePicture("gear_highest");
  Touch({540, 60});
  test.Seconds(1);
  // Takes the place of the bluebell already worn. No upgrade follows, so the other text must come
  // from the exchange alone.
  Equip("bluebell", "mythic");
  Tap("Locomotive/Card");
  test.Seconds(1);
  EXPECT_TRUE(Shows("It can't get any better."));
}

}  // namespace
}  // namespace vantor
