// The workshop as players see it. The pictures are saved where tests keep theirs, as workshop_*.png.
#include "meta/equipment/EquipmentPageView.h"

#include <gtest/gtest.h>

#include <chrono>

#include "engine/input/Input.h"
#include "engine/input/ScreenReader.h"
#include "engine/interface/ScrollView.h"
#include "engine/interface/Types.h"
#include "engine/motion/Types.h"
#include "engine/picture/Rendering.h"
#include "engine/picture/Types.h"
#include "engine/scene/Scene.h"
#include "engine/sound/Types.h"
#include "engine/system/Device.h"
#include "engine/text/Types.h"
#include "loadout/equipment/Testing.h"
#include "meta/equipment/EquipmentItemCard.h"
#include "meta/equipment/EquipmentList.h"
#include "meta/equipment/EquipmentSlotPlate.h"
#include "meta/equipment/Types.h"
#include "screens/rewards/Types.h"
#include "session/tracker/Testing.h"
#include "ui/buttons/Types.h"
#include "ui/components/Types.h"
#include "ui/images/Types.h"
#include "ui/lists/Types.h"
#include "ui/popups/Types.h"
#include "ui/sound/Types.h"
#include "ui/styles/Types.h"
#include "ui/views/Types.h"
#include "ui/views/UIService.h"

namespace vantor {
namespace {

using namespace engine;

struct Workshop : EquipmentGame {
  explicit Workshop(const std::filesystem::path& folder, std::string document = "{}")
      : EquipmentGame(folder, std::move(document)) {
    for (const auto registers :
         {&RegisterTextTypes, &RegisterPictureTypes, &RegisterMotionTypes, &RegisterSoundTypes, &RegisterInterfaceTypes,
          &RegisterUiSoundTypes, &RegisterUiComponentsTypes, &RegisterUiViewsTypes, &RegisterUiStylesTypes,
          &RegisterUiImagesTypes, &RegisterUiButtonsTypes, &RegisterUiListsTypes, &RegisterUiPopupsTypes,
          &RegisterScreensRewardsTypes, &RegisterMetaEquipmentTypes}) {
      registers();
    }
    Device::Current().screen.SetSize(1080, 1920);
    Rendering::Current().SetDrawsForFeatures(false);
    ServeSession(test);
    ui = Serve<UIService>(test);
    test.log.clear();
  }
  ~Workshop() {
    for (const LogEntry& entry : test.log) EXPECT_EQ(entry.kind, LogKind::Log) << entry.text;
  }

  void Open() {
    page = test.Await(ui->SetPageAsync(New<EquipmentPageConfig>()));
    test.Seconds(0.5);
  }
  static bool Shows(std::string_view text) { return ScreenReader::Current().showsText(text); }
  void Tap(const SceneObject& object) {
    Touch(object.Transform().TransformPoint(object.RectTransform()->Rect().Center()).XY());
  }
  void Tap(std::string_view element) {
    const std::optional<Vector2> point = ScreenReader::Current().findElement(element);
    ASSERT_TRUE(point) << element;
    Touch(*point);
  }
  void Touch(Vector2 point) {
    Input::Current().PressPointer(0, point);
    test.Frames();
    Input::Current().ReleasePointer(0, point);
    test.Frames();
  }
  // The card of an item in the list.
  const SceneObject& CardOf(std::string_view itemId) {
    for (const auto& card : page->Owner().GetAllInChildren<EquipmentItemCard>()) {
      if (card->Item() && card->Item()->Id() == itemId && card->Owner().IsActive()) return card->Owner();
    }
    throw ArgumentError("There is no card of " + std::string(itemId));
  }
  void TakePicture(const std::string& name) {
    SavePng(testing::TempDir() + "workshop_" + name + ".png", test.Await(Rendering::Current().TakePicture()));
  }

  Ref<UIService> ui;
  Ref<AUIView> page;
};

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
