/*
 * Runs the equipment service inside a small game built on a temporary folder, and checks what it
 * tells listeners, stores, pays for and hands to runs. Some tests use the configuration the game
 * ships with, others the small one in kDocument, whose numbers are chosen so that expected sums
 * can be worked out by hand. The Game helper turns events into one string, so a check covers their
 * order as well as their presence. A second game over the same folder stands for a restart, and it
 * sees only what the first one has stored.
 */
#include "loadout/equipment/EquipmentService.h"

#include <gtest/gtest.h>

#include "core/services/GetService.h"
#include "engine/system/Files.h"
#include "engine/system/Testing.h"
#include "loadout/equipment/ProgressionResetService.h"
#include "loadout/equipment/Testing.h"

namespace vantor {
namespace {

using engine::Format;
using engine::Ref;
using enum EquipmentParameterType;
using enum ItemEquippingPolicy;

// A category with two slots, one that can't be empty, one whose items help themselves, and one that has no prices.
constexpr const char* kDocument = R"({"equipment": {
  "initial": {"items": [{"id": "cat", "rarityId": "common"}, {"id": "dog", "rarityId": "common"}],
              "slots": [{"id": "left"}]},
  "levels": [{"index": 3, "attackPercentage": 20, "healthPercentage": 20}, {"index": 1},
             {"index": 2, "attackPercentage": 10, "healthPercentage": 10}],
  "categories": [{"id": "pet", "currencyId": "treats", "propertiesApplyToSelf": true},
                 {"id": "driver", "currencyId": "gems"}, {"id": "lost", "currencyId": "gems"}],
  "upgradePrices": [{"categoryId": "pet", "prices": [{"trainParts": 100, "upgradeMaterial": 5}, {"trainParts": 200}]},
                    {"categoryId": "driver", "prices": [{"trainParts": 10}]}],
  "sellPrices": [{"categoryId": "pet", "rarityId": "rare", "priceUpgradeMaterial": 7}],
  "slots": [{"id": "left", "categoryId": "pet", "emptyAllowed": true}, {"id": "right", "categoryId": "pet", "emptyAllowed": true},
            {"id": "driver", "categoryId": "driver"}, {"id": "lost", "categoryId": "lost"}],
  "rarities": [{"id": "rare", "order": 2}, {"id": "common", "order": 0}],
  "items": [
    {"id": "cat", "categoryId": "pet", "weight": 1, "rarities": [
      {"rarityId": "rare", "baseAttack": 60, "spawnable": {"id": "cat"}}, {"rarityId": "common", "baseAttack": 50}]},
    {"id": "dog", "categoryId": "pet", "rarities": [{"rarityId": "common", "baseAttack": 10,
      "loadouts": [{"entityId": "spy", "level": 2}, {"entityId": ""}]}, {"rarityId": "golden"}]},
    {"id": "nell", "categoryId": "driver", "weight": 1, "rarities": [
      {"rarityId": "common", "basePower": 5, "baseHealth": 300, "initialCondition": {"id": "rerolls", "value": 1}}]},
    {"id": "gus", "categoryId": "driver", "rarities": [
      {"rarityId": "rare", "baseHealth": 100, "initialCondition": {"id": "rerolls", "value": 2}}]},
    {"id": "sock", "categoryId": "lost", "rarities": [{"rarityId": "common"}]}]},
  "economy": {"currencies": [{"id": "treats"}, {"id": "gems"}, {"id": "trainParts"}],
              "trainRoadResources": [{"id": "health", "linkedParameter": "MAX_HEALTH"}],
              "rewards": [{"id": "cat", "group": "Equipment", "parameter1": "rare", "parameter2": "pet"},
                          {"id": "cat", "group": "Equipment", "parameter1": "common", "parameter2": "lost"},
                          {"id": "cat", "group": "Currency", "parameter1": "gems", "parameter2": "1"},
                          {"id": "newPet", "group": "Equipment", "parameter1": "common", "parameter2": "pet", "parameter3": "new"},
                          {"id": "slot", "group": "EquipmentSlotUnlock", "parameter1": "right"},
                          {"id": "slot", "group": "EquipmentSlotUnlock", "parameter1": "nowhere"}]},
  "combat": {"perks": [{"id": "spy"}], "spawnables": [{"id": "cat"}],
             "gameplayInitialConditions": [{"id": "rerolls", "enumValue": "FreeRerolls"}]}})";

// Notes what is told.
struct Game : EquipmentGame {
  // The listeners are added after the base class has started the services, so nothing told during
  // start-up gets into the record.
  explicit Game(const std::filesystem::path& folder) : EquipmentGame(folder, kDocument) {
    // The category 'lost' is in kDocument without upgrade prices to provoke this message. The log
    // is emptied afterwards so that later checks find only what their own steps have caused.
    EXPECT_TRUE(test.Logged("'lost' has no upgrade prices"));
    test.log.clear();
    bus->AddListener<SlotEquipped>([this](const SlotEquipped& e) { Tell(e.slot.Id(), e.isEquipped); });
    bus->AddListener<ItemEquipped>([this](const ItemEquipped& e) { Tell(e.item.Id(), e.isEquipped); });
    bus->AddListener<EquipmentAttentionChanged>([this](const auto&) { told += "look "; });
    bus->AddListener<ImpactRecalculationRequested>([this](const auto&) { told += "impact "; });
    bus->AddListener<ItemChanged>(
        [this](const ItemChanged& e) { told += Format("{0}={1} ", e.item.Id(), e.item.Level()); });
    bus->AddListener<ItemEquippingStarted>([this](const auto& e) { told += "choose " + e.item.Id() + " "; });
    bus->AddListener<ItemEquippingCanceled>([this](const auto&) { told += "chosen "; });
  }
  void Tell(const std::string& id, bool isEquipped) { told += (isEquipped ? "+" : "-") + id + " "; }
  // Empties the record while returning it, so each check sees only the events since the last call.
  std::string Take() { return std::exchange(told, {}); }
  // Gives the player an item as a finished fact: it counts as his only after MarkAsPersistent, and
  // the events of gaining it are thrown away so that they don't mix with those under test.
  Ref<EquipmentItem> Gain(std::string_view itemId, std::string_view rarityId) {
    const auto item = equipment->CreateItem(itemId, rarityId);
    item->MarkAsPersistent();
    Take();
    return item;
  }
  // What lies in the slots: "cat - nell".
  std::string Worn() const {
    // One word per slot in the order of GetSlots, here left, right and driver. The slot of 'lost'
    // doesn't appear, because that category is left out for want of prices.
    std::string worn;
    for (const auto& slot : equipment->GetSlots()) {
      worn += (worn.empty() ? "" : " ") + (slot->IsEquipped() ? slot->Item()->Id() : "-");
    }
    return worn;
  }
  // The pointer to member picks the group to read, so one helper serves Train, Escort, TrainRoad
  // and Total.
  float Sum(EquipmentParameters EquippedParametersGroup::* group, EquipmentParameterType type) const {
    return (equipment->EquippedParametersGroup().*group).GetValue(type);
  }
  std::string told;
};

// The folder lives as long as one test. Games made one after the other in that test share its
// save, while different tests start from nothing.
struct EquipmentServiceTest : testing::Test {
  engine::TestFolder folder;
};

TEST_F(EquipmentServiceTest, ANewPlayerWearsTheShippedGearOnce) {
  // The first pass grants the initial gear, the second reads it back from the save. Were the grant
  // repeated at each start, the second pass would count more than two items.
  for (int start = 0; start < 2; ++start) {
    const EquipmentGame game(folder);
    ASSERT_EQ(game.equipment->GetItems().size(), 2u);
    EXPECT_TRUE(game.Find("bluebell")->IsEquipped());
    EXPECT_TRUE(game.Find("nell")->IsEquipped());
    // Gear granted at the start must not ask for attention as a reward does.
    EXPECT_FALSE(game.equipment->HasNewEquipment());
    const auto& train = game.equipment->EquippedParametersGroup().Train;
    EXPECT_EQ(train.GetValue(Health), 1000);
    EXPECT_EQ(train.GetValue(Attack), 100);
    EXPECT_EQ(game.loadout->GetPlayerParameters().size(), 2u);
  }
}

TEST_F(EquipmentServiceTest, DevelopersHaveAllOfItOrNothing) {
  const EquipmentGame game(folder);
  size_t all = 0;
  // An item counts once for each of its rarities, since the same id in two rarities makes two
  // separate possessions.
  for (const auto& item : GetService<GameConfigService>()->GameConfig().equipment.items) all += item.rarities.size();
  // The second round must add nothing: what the player already has is skipped, so the count stays
  // the same.
  for (int i = 0; i < 2; ++i) {
    game.equipment->DebugAddAllEquipment();
    EXPECT_EQ(game.equipment->GetItems().size(), all);
  }
  game.equipment->DeleteAllItems();
  EXPECT_TRUE(game.equipment->GetItems().empty());
  game.equipment->DebugAddInitialEquipment();
  EXPECT_TRUE(game.Find("bluebell")->IsEquipped());
}

TEST_F(EquipmentServiceTest, ItemsGoIntoSlotsOfTheirCategory) {
  Game game(folder);
  EXPECT_EQ(game.Worn(), "cat - -");
  const Ref<EquipmentItem> cat = game.Find("cat"), dog = game.Find("dog");
  // The left slot holds the cat and the right one is still locked, so there is no empty slot to
  // offer.
  EXPECT_EQ(dog->TryEquipInSuitableSlot(ToEmptySlot), ItemEquippingStatus::FailedNotAvailableSlots);
  EXPECT_EQ(cat->TryEquipInSuitableSlot(ToEmptyOrSingleSlot), ItemEquippingStatus::FailedAlreadyEquipped);
  // A refused attempt must tell nobody anything.
  EXPECT_EQ(game.Take(), "");
  // With the right slot locked, left is the only usable slot of the category, so this policy may
  // replace what lies there. The slot is told first, then the item that leaves, then the one that
  // comes, and the recalculation for runs comes last.
  EXPECT_EQ(dog->TryEquipInSuitableSlot(ToEmptyOrSingleSlot), ItemEquippingStatus::Success);
  EXPECT_EQ(game.Take(), "+left -cat +dog look impact ");

  const Ref<EquipmentSlot> left = game.equipment->GetSlot("left"), right = game.equipment->GetSlot("right");
  EXPECT_FALSE(right->TryEquip(*cat)) << "locked";
  // The reward holds two unlocks. The one for 'nowhere' ends in the log and must not keep the
  // other from opening the right slot, which is then told as empty.
  game.Claim("slot");
  EXPECT_TRUE(game.test.Logged("'nowhere' not found"));
  game.test.log.clear();
  EXPECT_EQ(game.Take(), "-right look ");
  game.Claim("slot");
  EXPECT_EQ(game.Take(), "") << "unlocked once";
  game.test.log.clear();
  // The dog lies in the left slot, so equipping it here has to empty that one first. The item
  // itself is told only once, as equipped, because it never stops being worn.
  EXPECT_TRUE(right->TryEquip(*dog));
  EXPECT_EQ(game.Take(), "-left +right +dog look impact ") << "it moves";
  EXPECT_EQ(cat->TryEquipInSuitableSlot(ToEmptySlot), ItemEquippingStatus::Success);
  EXPECT_EQ(game.Worn(), "cat dog -");
  game.Take();

  // All are full: the player chooses one.
  const Ref<EquipmentItem> rare = game.Gain("cat", "rare");
  EXPECT_TRUE(rare->CheckIsSuperiorRarity());
  EXPECT_EQ(rare->TryEquipInSuitableSlot(ToEmptyOrSingleSlot), ItemEquippingStatus::FailedAllSlotsEquipped);
  game.equipment->StartEquippingSequenceForItem(rare);
  // Starting again while a choice is open cancels the open one first, hence "chosen" between the
  // two "choose".
  game.equipment->StartEquippingSequenceForItem(rare);
  EXPECT_EQ(game.Take(), "choose cat chosen choose cat ");
  // Filling the slot also ends the choice, so nobody has to cancel it. Its end is told before
  // attention and impact.
  EXPECT_TRUE(right->TryEquip(*game.equipment->EquippingSequenceItem()));
  EXPECT_EQ(game.Take(), "+right -dog +cat chosen look impact ");
  EXPECT_FALSE(game.equipment->EquippingSequenceItem());

  const Ref<EquipmentItem> nell = game.Gain("nell", "common");
  EXPECT_FALSE(left->TryEquip(*nell)) << "of another category";
  EXPECT_TRUE(game.equipment->GetSlot("driver")->TryEquip(*nell));
  // The driver slot has no emptyAllowed in kDocument. Such a slot can be refilled but not cleared,
  // and it needs no unlocking.
  EXPECT_FALSE(game.equipment->GetSlot("driver")->TryUnequip()) << "it can't be empty";
  EXPECT_FALSE(game.equipment->GetSlot("driver")->TryUnlock()) << "and is never locked";
  EXPECT_TRUE(left->TryUnequip());
  EXPECT_FALSE(left->TryUnequip());
  EXPECT_EQ(game.Worn(), "- cat nell");
  // CreateItem alone gives an object outside the inventory. Without MarkAsPersistent no slot
  // accepts it.
  EXPECT_FALSE(left->TryEquip(*game.equipment->CreateItem("dog", "common"))) << "he doesn't have it";
  // The dog does list 'golden', but the table of rarities knows only rare and common, so that
  // entry doesn't count.
  EXPECT_FALSE(game.equipment->CreateItem("dog", "golden")) << "nothing else comes in its place";
  EXPECT_TRUE(game.test.Logged("Item config 'dog' does not have rarity 'golden'"));
  game.test.log.clear();
}

TEST_F(EquipmentServiceTest, AnUpgradeCountsForAllOfTheCategory) {
  Game game(folder);
  const Ref<EquipmentItem> cat = game.Find("cat"), dog = game.Find("dog");
  // The first level costs 100 train parts and 5 treats. There are enough treats here, but one
  // train part is missing, and a price is paid whole or not at all.
  game.currencies->Set(CurrencyKeys::trainParts, 99);
  game.currencies->Set(CurrencyKey("treats"), 9);
  EXPECT_FALSE(cat->TryUpgrade());
  game.currencies->Set(CurrencyKeys::trainParts, 450);
  game.missions->Take();
  game.Take();
  EXPECT_TRUE(game.equipment->CanAffordEquipmentUpgrades());
  EXPECT_FALSE(game.equipment->CreateItem("cat", "rare")->TryUpgrade()) << "he doesn't have it";
  // Whoever raises what lies in the box raises what he wears.
  EXPECT_TRUE(dog->TryUpgrade());
  EXPECT_EQ(game.Take(), "dog=1 impact look ");
  EXPECT_EQ(cat->Parameters().GetValue(Attack), 55);
  // Pets have propertiesApplyToSelf, so their attack goes to Escort and leaves Train at 0.
  EXPECT_EQ(game.Sum(&EquippedParametersGroup::Escort, Attack), 55);
  EXPECT_EQ(game.Sum(&EquippedParametersGroup::Train, Attack), 0);
  // Only the end is compared, because the spending of currencies is noted before the upgrade.
  EXPECT_TRUE(game.missions->Take().ends_with("UpgradeEquipment 1 ;"));
  EXPECT_EQ(game.Gain("cat", "rare")->Parameters().GetValue(Attack), 66) << "and what he gets later";
  EXPECT_EQ(cat->UpgradePrice().ToString(), CurrencyPrice(CurrencyKeys::trainParts, 200).ToString());
  // Level 1 is reached, so only the step for 200 train parts is left. Level 2 is the last of the
  // three entries, which are ordered by index and not by their place in the document.
  EXPECT_TRUE(cat->TryUpgradeWhilePossible());
  EXPECT_TRUE(cat->MaxLevelReached());
  // At the last level there is no next value to compare with, and a parameter without a base
  // value, like the cat's health, is not there at all.
  EXPECT_FALSE(cat->Parameters().GetParameter(Attack)->HasDelta());
  EXPECT_EQ(cat->Parameters().GetParameter(Health), nullptr);
  EXPECT_TRUE(cat->UpgradePrice().IsEmpty());
  EXPECT_FALSE(cat->TryUpgrade());
  // 450 less 100 and 200 leaves 150 train parts, and 9 less 5 leaves 4 treats. The refused
  // attempts above have cost nothing.
  EXPECT_EQ(game.currencies->Get(CurrencyKeys::trainParts), 150);
  EXPECT_EQ(game.currencies->Get(CurrencyKey("treats")), 4);
}

TEST_F(EquipmentServiceTest, SeveralLevelsArePaidAtOnce) {
  Game game(folder);
  game.currencies->Set(CurrencyKeys::trainParts, 300);
  game.currencies->Set(CurrencyKey("treats"), 5);
  game.missions->Take();
  EXPECT_TRUE(game.Find("cat")->TryUpgradeWhilePossible());
  EXPECT_EQ(game.Find("cat")->Level(), 2);
  // Both steps are summed into one payment, 100 + 200 train parts and 5 + 0 treats. Missions count
  // this as one upgrade although the level rises by two.
  EXPECT_EQ(game.missions->Take(), "SpendCurrency 300 trainParts;SpendCurrency 5 treats;UpgradeEquipment 1 ;");
}

TEST_F(EquipmentServiceTest, ASecondOneOfAnItemPaysItsPrice) {
  Game game(folder);
  std::string sold;
  game.bus->AddListener<AnalyticsDuplicateEquipmentRewardClaimedEvent>(
      [&](const auto& event) { sold += event.analyticsItemName + " "; });
  // Of the three resources named 'cat', the one for the category 'lost' is dropped, which leaves
  // the rare pet and the gem. The cat is the only pet with a rare version, so the result is
  // certain.
  const Reward reward = game.rewards->GetReward("cat").value();
  EXPECT_EQ(reward.Count(), 2) << "what can't be made is left out";
  EXPECT_TRUE(game.test.Logged("'lost' not found"));
  game.test.log.clear();
  // Asked anew at each check, since the answer depends on what the player has at that moment.
  const auto data = [&] { return reward.GetMainResource()->GetVisualData(); };
  EXPECT_EQ(data().replacement, nullptr);
  reward.Claim();
  EXPECT_EQ(data().replacement, nullptr) << "he has just got it";
  EXPECT_TRUE(game.equipment->HasNewEquipment());
  // The same reward object is claimed twice. The second time the rare cat is already there, so its
  // sell price of 7 comes as treats instead, while the gem is simply paid again.
  reward.Claim();  // an ad doubles it
  EXPECT_EQ(game.equipment->GetItems().size(), 3u);
  EXPECT_EQ(game.currencies->Get(CurrencyKey("treats")), 7);
  EXPECT_EQ(game.currencies->Get(CurrencyKeys::gems), 2);
  EXPECT_EQ(sold, "rare_cat ");
  // A reward made afresh knows from the start that the cat is a duplicate and shows the price in
  // its place.
  EXPECT_EQ(game.rewards->GetReward("cat")->GetMainResource()->GetVisualData().replacement->count, 7);
  game.test.log.clear();
}

TEST_F(EquipmentServiceTest, ANewItemIsOneThatHeDoesNotHaveUntilHeHasThemAll) {
  Game game(folder);
  // Only the cat and the dog are common pets, so two claims must always yield both. A claim that
  // could repeat an item might pass by luck once, but hardly in ten rounds.
  for (int i = 0; i < 10; ++i) {
    game.equipment->DeleteAllItems();
    game.Claim("newPet");
    game.Claim("newPet");
    ASSERT_TRUE(game.Find("cat", "common") && game.Find("dog", "common")) << i;
  }
  // Both pets are there after the last round, so nothing new is left and the reward shows a
  // replacement.
  EXPECT_TRUE(game.rewards->GetReward("newPet")->GetMainResource()->GetVisualData().replacement);
}

TEST_F(EquipmentServiceTest, RunsGetWhatItBrings) {
  Game game(folder);
  game.Gain("nell", "common")->TryEquipInSuitableSlot(ToEmptySlot);
  EXPECT_EQ(game.conditions->GetQuantity(GameplayInitialCondition::FreeRerolls), 1);
  EXPECT_EQ(game.Sum(&EquippedParametersGroup::Train, Health), 300);
  // Gus takes the only driver slot from Nell, and what she brought must go with her: 2 rerolls and
  // not 3, 100 health and not 400.
  game.Gain("gus", "rare")->TryEquipInSuitableSlot(ToEmptyOrSingleSlot);
  EXPECT_EQ(game.conditions->GetQuantity(GameplayInitialCondition::FreeRerolls), 2);
  EXPECT_EQ(game.Sum(&EquippedParametersGroup::Total, Health), 100);
  // Health alone is left for the player, since the attack of the worn cat counts for Escort.
  EXPECT_EQ(game.loadout->GetPlayerParameters().size(), 1u);

  EXPECT_EQ(game.upgrades->GetEntityLevel("spy").current, 0);
  // The dog lends level 2 of 'spy' only while it is worn. Once the rare cat takes the slot, the
  // level falls back to 0 and nothing of it stays behind.
  game.Find("dog")->TryEquipInSuitableSlot(ToEmptyOrSingleSlot);
  EXPECT_EQ(game.upgrades->GetEntityLevel("spy").current, 2);
  game.Gain("cat", "rare")->TryEquipInSuitableSlot(ToEmptyOrSingleSlot);
  EXPECT_EQ(game.upgrades->GetEntityLevel("spy").current, 0);
  // Only the rare cat has a spawnable. It carries the item's own attack, 60 at level 0.
  ASSERT_EQ(game.loadout->GetSpawnables().size(), 1u);
  EXPECT_EQ(game.loadout->GetSpawnables()[0].parameters.at(0).Value, 60);
}

TEST_F(EquipmentServiceTest, WhatTheConfigurationHasNoMoreStaysInTheSave) {
  {
    Game game(folder);
    // Writes past the service, straight into the stored progress, to make a save that the
    // configuration no longer fits: an item of a dropped category, an unknown rarity, and one item
    // in two slots.
    const auto save = game.saves->GetProgression<EquipmentProgression>();
    save->SetItem({"sock", "1", "common"});
    save->SetItem({"cat", "2", "golden"});
    save->SetSlot({.id = "left", .unlocked = true, .equippedItemUuid = "2"});
    save->SetSlot({.id = "right", .unlocked = true, .equippedItemUuid = "2"});
    game.saves->gameProgression->SaveProgressions();
  }
  // Made as the plain EquipmentGame, because the constructor of Game empties the log and the
  // messages of loading are what counts here.
  const EquipmentGame game(folder, kDocument);
  EXPECT_TRUE(game.test.Logged("uuid 1 and id sock"));
  EXPECT_TRUE(game.test.Logged("Rarity golden not found in config cat"));
  // The two initial items and the two added ones are all still stored, though the sock is not
  // offered as an item. It would be lost for good if loading removed what it can't match.
  EXPECT_EQ(game.saves->GetProgression<EquipmentProgression>()->Items().size(), 4u);
  EXPECT_EQ(game.equipment->GetItems().size(), 3u);
  // The lowest is found by the order value: rare stands first in the cat's list, but common has
  // order 0.
  EXPECT_EQ(game.equipment->GetSlot("left")->Item()->Rarity().id, "common") << "the lowest that there is";
  // Both slots name the item with uuid 2. The first in order keeps it and the second stays empty.
  EXPECT_FALSE(game.equipment->GetSlot("right")->IsEquipped()) << "one item lies in one slot";
  const_cast<EquipmentGame&>(game).test.log.clear();
}

TEST_F(EquipmentServiceTest, PlayersOfTheFirstVersionsBeginAnewOnce) {
  {
    const EquipmentGame game(folder);
    game.currencies->Set(CurrencyKeys::trainParts, 900);
    game.stages->SetNextStage();
    game.road->ApplyNextUpgrade();
    game.upgrades->AddEntityLevel("teaCar", 2, EUpgradeType::Persistent);
    game.equipment->CreateItem("ironRose", "epic")->MarkAsPersistent();
  }
  for (const char* what : {"at the first start", "at the next one"}) {
    EquipmentGame game(folder);
    // The reset happens when this service starts, so it has to be served before anything is
    // checked.
    Serve<ProgressionResetService>(game.test);
    const bool isFirst = what == std::string_view("at the first start");
    EXPECT_EQ(game.stages->GetCurrentStage(EStageVisibility::Actual).totalIndex, isFirst ? 0 : 1) << what;
    EXPECT_EQ(game.road->GetCurrentUpgradeIndex(), isFirst ? 0 : 1) << what;
    EXPECT_EQ(game.upgrades->GetEntityLevel("teaCar").current, 0) << what;
    EXPECT_EQ(game.upgrades->GetEntityLevel("parcelVan").current, 1) << what;
    EXPECT_EQ(game.equipment->GetItems().size(), isFirst ? 2u : 3u) << what;
    EXPECT_TRUE(game.Find("bluebell")->IsEquipped()) << what;
    // Currencies are not part of the reset.
    EXPECT_EQ(game.currencies->Get(CurrencyKeys::trainParts), 900) << what;
    // Progress made after the reset. The next start must find it again, which shows that the reset
    // isn't repeated; 'teaCar' is not raised again and so stays at 0.
    game.stages->SetNextStage();
    game.road->ApplyNextUpgrade();
    game.equipment->CreateItem("ironRose", "epic")->MarkAsPersistent();
  }
}

TEST_F(EquipmentServiceTest, ADamagedInventoryTakesNoLevelsAndGearAlong) {
  {
    EquipmentGame game(folder);
    // Here the service runs before any progress is made, so the reset is already behind this
    // player when the levels and the gear are gained.
    Serve<ProgressionResetService>(game.test);
    game.currencies->Set(CurrencyKeys::trainParts, 900);
    game.upgrades->AddEntityLevel("teaCar", 2, EUpgradeType::Persistent);
    game.equipment->CreateItem("ironRose", "epic")->MarkAsPersistent();
  }
  // The first game has ended by now, so the next one has to read the damaged file.
  engine::WriteFile(folder.path / "DataCacheLocal" / "inventory", "damaged");
  EquipmentGame game(folder);
  Serve<ProgressionResetService>(game.test);
  // Only the currencies are lost. The missing inventory must not make the player look like one
  // from before the reset, or his levels and gear would go as well.
  EXPECT_EQ(game.currencies->Get(CurrencyKeys::trainParts), 0);
  EXPECT_EQ(game.upgrades->GetEntityLevel("teaCar").current, 2);
  EXPECT_EQ(game.equipment->GetItems().size(), 3u);
}

}  // namespace
}  // namespace vantor
