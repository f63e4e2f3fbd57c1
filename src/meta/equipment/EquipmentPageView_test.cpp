// The workshop as players see it. The pictures are saved where tests keep theirs, as workshop_*.png.
#include "meta/equipment/EquipmentPageView.h"

#include <gtest/gtest.h>

#include <cmath>

#include "configuration/game/GameConfigDTO.h"
#include "configuration/game/GameConfigService.h"
#include "core/objects/StringHelper.h"
#include "core/services/GetService.h"
#include "meta/equipment/EquipmentLoadoutLinesView.h"
#include "meta/equipment/Testing.h"

namespace vantor {
namespace {

using namespace engine;

// The folder is made anew for each test, as the fixture is, so what one Workshop keeps there
// doesn't reach the next test.
struct EquipmentPageViewTest : testing::Test {
  TestFolder folder;
};

// Goes the whole way of a player: looks at one item and closes it, puts on another, then opens
// that again and upgrades it. The order matters, since the popup offers an upgrade just for an
// item that is worn.
TEST_F(EquipmentPageViewTest, PutsOnTakesOffAndUpgrades) {
  Workshop game(folder);
  for (const char* id : {"trainRoad3", "trainRoad5"}) game.Claim(id);
  game.equipment->CreateItem("ironRose", "epic")->MarkAsPersistent();
  game.equipment->CreateItem("gardenPlough", "rare")->MarkAsPersistent();
  // Has to cover three upgrades. With too few parts TryUpgrade would fail and the level below
  // would stay under 3.
  game.currencies->Set(CurrencyKeys::trainParts, 1240);
  game.Open();
  // ShowAll marks new gear as seen one frame after the page opens, so this also tells that ShowAll
  // has run.
  EXPECT_FALSE(game.equipment->HasNewEquipment());
  game.TakePicture("page");

  game.Tap(game.CardOf("gardenPlough"));
  game.test.Seconds(1.5);
  EXPECT_TRUE(game.Shows("Plough"));
  game.TakePicture("plough");
  game.Tap("Panel/Close");
  game.test.Seconds(1);

  game.Tap(game.CardOf("ironRose"));
  game.test.Seconds(1.5);
  game.TakePicture("item");
  // Read before the tap, to compare with the sum once the new item is worn.
  const float power = game.equipment->EquippedParametersGroup().Total.GetValue(EquipmentParameterType::Power);
  game.Tap("Buttons/Equip");
  game.test.Seconds(0.5);
  game.TakePicture("equipped");
  EXPECT_EQ(game.equipment->GetSlot("locomotive")->Item()->Id(), "ironRose");
  EXPECT_GT(game.equipment->EquippedParametersGroup().Total.GetValue(EquipmentParameterType::Power), power);
  game.test.Seconds(2);

  // The popup closed itself when the item was put on, so it has to be opened again from the card.
  game.Tap(game.CardOf("ironRose"));
  game.test.Seconds(1.5);
  for (int i = 0; i < 3; ++i) {
    game.Tap("Buttons/Upgrade");
    game.test.Seconds(0.3);
  }
  EXPECT_EQ(game.Find("ironRose")->Level(), 3);
  // Levels count from 0 inside and from 1 on the screen: level 3 of at most 39 reads "Level 4/40".
  EXPECT_TRUE(game.Shows("Level 4/40"));
  game.TakePicture("upgraded");
  EXPECT_EQ(game.Complaints(), "");
}

TEST_F(EquipmentPageViewTest, TellsThePowerWheneverItIsAnotherOne) {
  Workshop game(folder);
  game.Open();
  // Watches for 4 seconds, in 40 steps of 0.1, and remembers whether the text was there at any
  // step. The power is read once at the start, so a change has to be made before the call.
  const auto isTold = [&] {
    const float power = game.equipment->EquippedParametersGroup().Total.GetValue(EquipmentParameterType::Power);
    bool isShown = false;
    for (int i = 0; i < 40; ++i) {  // until it has gone
      game.test.Seconds(0.1);
      // Rounded up as the expected text, so a power of 12.2 would be looked for as 13.
      isShown |= game.Shows(AmountText(static_cast<int>(std::ceil(power))));
    }
    return isShown;
  };
  game.page->Owner().SetActive(false);  // the player is somewhere else
  EXPECT_FALSE(isTold());
  game.currencies->Set(CurrencyKeys::trainParts, 1240);
  // Goes through the item itself, since the page with its cards and popup is hidden here.
  EXPECT_TRUE(game.equipment->GetSlot("locomotive")->Item()->TryUpgrade());
  EXPECT_TRUE(isTold());
  // An event that leaves the sum as it is. The power must be told for a new number, not for each
  // event.
  game.bus->Raise<TrainRoadChanged>();
  EXPECT_FALSE(isTold()) << "it's the same";
}

// Power is told in whole numbers. Where it grew by 5.5, the popup would say 5 and the sum grow by 6.
TEST_F(EquipmentPageViewTest, EachLevelBringsAWholeNumberOfPower) {
  const Workshop game(folder);
  for (const EquipmentItemConfigDTO& item : GetService<GameConfigService>()->GameConfig().equipment.items) {
    for (const EquipmentItemRarityConfigDTO& rarity : item.rarities) {
      // The highest level is included, since levels start at 0: a maximum of 39 means 40 levels to
      // check.
      for (int level = 0; level <= game.equipment->MaxLevel(); ++level) {
        const float power = game.equipment->CreateItem(item.id, rarity.rarityId, level)
                                ->Parameters()
                                .GetValue(EquipmentParameterType::Power);
        // Exact comparison is meant here. A float holds whole numbers of this size without loss,
        // while 5.5 would round to 6 and fail.
        EXPECT_EQ(power, std::round(power)) << item.id << ", " << rarity.rarityId << ", level " << level;
      }
    }
  }
}

// Two slots for pets, both full, and a third pet that looks for its place.
constexpr const char* kPets = R"({"equipment": {
  "initial": {"items": [{"id": "cat", "rarityId": "common"}, {"id": "dog", "rarityId": "common"}, {"id": "owl", "rarityId": "common"}],
              "slots": [{"id": "melee"}, {"id": "utility"}, {"id": "escort"}]},
  "categories": [{"id": "pet", "name": "Pet", "iconId": "icons/Escort", "lockedIconId": "icons/Escort", "currencyId": "gems"},
                 {"id": "hat", "name": "Hat", "iconId": "icons/Driver", "lockedIconId": "icons/Driver", "currencyId": "gems"}],
  "upgradePrices": [{"categoryId": "pet", "prices": [{"trainParts": 1}]}, {"categoryId": "hat", "prices": [{"trainParts": 1}]}],
  "slots": [{"id": "melee", "categoryId": "pet", "emptyAllowed": true}, {"id": "utility", "categoryId": "pet", "emptyAllowed": true},
            {"id": "escort", "categoryId": "hat", "emptyAllowed": true}, {"id": "locomotive", "categoryId": "hat", "emptyAllowed": true}],
  "items": [
    {"id": "cat", "categoryId": "pet", "rarities": [{"rarityId": "common", "name": "Cat", "iconId": "icons/Pidge"}]},
    {"id": "dog", "categoryId": "pet", "rarities": [{"rarityId": "common", "name": "Dog", "iconId": "icons/Biscuit"}]},
    {"id": "owl", "categoryId": "pet", "rarities": [{"rarityId": "common", "name": "Owl", "iconId": "icons/Glimmer", "baseAttack": 5}]}]}})";

// Cat and dog fill the two pet slots, so Equip on the owl finds no empty one. The popup then
// closes and the service waits for a choice, which is canceled, tried on a slot of another
// category and at last made.
TEST_F(EquipmentPageViewTest, AnItemLooksForItsPlaceAmongFullSlots) {
  Workshop game(folder, kPets);
  game.test.log.clear();  // of a slot that isn't there
  game.Open();
  game.test.log.clear();
  // None for an empty slot, which the check of the escort slot relies on.
  const auto worn = [&](const char* slot) { return game.equipment->GetSlot(slot)->Item(); };
  game.Tap(game.CardOf("owl"));
  game.test.Seconds(1.5);
  game.Tap("Buttons/Equip");
  game.test.Seconds(1);
  // The tap on Equip put nothing on: LetChooseSlot closed the popup first and then began the
  // sequence for this item.
  EXPECT_EQ(game.equipment->EquippingSequenceItem()->Id(), "owl");
  game.TakePicture("choose");
  // Lands on the shade, whose click cancels the sequence.
  game.Touch({540, 500});  // beside the slots
  EXPECT_FALSE(game.equipment->EquippingSequenceItem());

  // Begun at the service this time, which spares the way through the popup.
  game.equipment->StartEquippingSequenceForItem(game.Find("owl"));
  game.Tap("Escort/Card");  // for hats
  EXPECT_FALSE(worn("escort"));
  // Begun anew, so the next tap doesn't depend on what the one on the hat slot did to the
  // sequence.
  game.equipment->StartEquippingSequenceForItem(game.Find("owl"));
  game.test.Frames();
  game.Tap("Utility/Card");
  // The owl takes the place of the dog, the cat keeps its own, and the sequence is over.
  EXPECT_EQ(worn("utility")->Id(), "owl");
  EXPECT_EQ(worn("melee")->Id(), "cat");
  EXPECT_FALSE(game.equipment->EquippingSequenceItem());
  game.Tap("Filters/All");
  game.test.Seconds(1);
  // The dog was pushed out of its slot, so it has to be among the items that aren't worn.
  EXPECT_NO_THROW(game.CardOf("dog"));

  // An empty slot shows what fits.
  game.Tap("Escort/Card");
  game.test.Frames();
  EXPECT_TRUE(game.Shows("All in use"));
  EXPECT_EQ(game.Complaints(), "");
}

TEST_F(EquipmentPageViewTest, LinesTellOnceWhatRaritiesBring) {
  // Rare stands before common here, to show that the order of the config doesn't matter. Common
  // gives tea (-3), barks (-1) and the spyglass (1); the tea car is left out, as the starting
  // description covers it. Rare gives steam (-2) and the spyglass (0), whose text differs from the
  // custom one below it. The second "Barks." is no news, and the rivets are hidden.
  Workshop game(folder, R"({"equipment": {"items": [{"id": "bluebell", "categoryId": "locomotive", "rarities": [
    {"rarityId": "rare", "name": "Bluebell", "iconId": "icons/Bluebell", "spawnable": {"id": "biscuit", "description": "Barks."},
     "initialCondition": {"id": "initialEnergy", "value": 1, "description": "More steam."},
     "loadouts": [{"entityId": "spyglass", "level": 1}, {"entityId": "rivets", "level": 1, "isHidden": true}]},
    {"rarityId": "common", "name": "Bluebell", "iconId": "icons/Bluebell", "spawnable": {"id": "biscuit", "description": "Barks."},
     "startingLoadoutDescription": "Starts with tea.",
     "loadouts": [{"entityId": "teaCar", "level": 1, "isStartingLoadout": true}, {"entityId": "spyglass", "level": 1, "customDescription": "Sees far."}]}]}]}})");
  std::string lines;
  for (const auto& line : EquipmentLoadoutLinesView::GetLoadoutEntities(*game.Find("bluebell"))) {
    // A plus for unlocked and a minus for locked. The item is common, so what rare brings gets a
    // minus.
    lines += (line.isUnlocked ? "+" : "-") + line.rarity->id + " " + line.description + "\n";
  }
  // Taken from the config, so that a new wording there doesn't break the test.
  const std::string spyglass = game.config->combat.GetPerkById("spyglass")->description;
  EXPECT_EQ(lines,
            "+common Starts with tea.\n+common Barks.\n+common Sees far.\n-rare More steam.\n-rare " + spyglass + "\n");
}

}  // namespace
}  // namespace vantor
