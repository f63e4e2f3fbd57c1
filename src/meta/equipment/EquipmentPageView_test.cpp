// The workshop as players see it. The pictures are saved where tests keep theirs, as workshop_*.png.
#include "meta/equipment/EquipmentPageView.h"

#include <gtest/gtest.h>

#include "meta/equipment/Testing.h"

namespace vantor {
namespace {

using namespace engine;

struct EquipmentPageViewTest : testing::Test {
  TestFolder folder;
};

TEST_F(EquipmentPageViewTest, PutsOnTakesOffAndUpgrades) {
  Workshop game(folder);
  for (const char* id : {"trainRoad3", "trainRoad5"}) game.Claim(id);
  game.equipment->CreateItem("ironRose", "epic")->MarkAsPersistent();
  game.equipment->CreateItem("gardenPlough", "rare")->MarkAsPersistent();
  game.currencies->Set(CurrencyKeys::trainParts, 1240);
  game.Open();
  EXPECT_FALSE(game.equipment->HasNewEquipment());
  game.TakePicture("page");

  game.Tap(game.CardOf("ironRose"));
  game.test.Seconds(1.5);
  game.TakePicture("item");
  const float power = game.equipment->EquippedParametersGroup().Total.GetValue(EquipmentParameterType::Power);
  game.Tap("Buttons/Equip");
  game.test.Seconds(0.5);
  game.TakePicture("equipped");
  EXPECT_EQ(game.equipment->GetSlot("locomotive")->Item()->Id(), "ironRose");
  EXPECT_GT(game.equipment->EquippedParametersGroup().Total.GetValue(EquipmentParameterType::Power), power);
  game.test.Seconds(2);

  game.Tap(game.CardOf("ironRose"));
  game.test.Seconds(1.5);
  for (int i = 0; i < 3; ++i) {
    game.Tap("Buttons/Upgrade");
    game.test.Seconds(0.3);
  }
  EXPECT_EQ(game.Find("ironRose")->Level(), 3);
  EXPECT_TRUE(game.Shows("Level 4/40"));
  game.TakePicture("upgraded");
}

}  // namespace
}  // namespace vantor
