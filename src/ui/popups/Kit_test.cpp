// A page of everything that screens are made of, in every state, as players see it on their devices: saved as
// kit_*.png where the tests run.
#include <gtest/gtest.h>

#include "core/services/GetService.h"
#include "engine/content/Testing.h"
#include "engine/interface/Dropdown.h"
#include "engine/interface/Slider.h"
#include "engine/interface/TextField.h"
#include "engine/picture/Rendering.h"
#include "engine/system/Device.h"
#include "ui/buttons/GameButton.h"
#include "ui/buttons/GameButtonBuilder.h"
#include "ui/buttons/Testing.h"
#include "ui/buttons/TimerView.h"
#include "ui/buttons/ToggleButton.h"
#include "ui/components/ButtonView.h"
#include "ui/components/ProgressBarView.h"
#include "ui/images/AddressableImage.h"
#include "ui/images/CountableResourcePlate.h"
#include "ui/images/DualStateViews.h"
#include "ui/lists/APooledScroller.h"
#include "ui/popups/TextPopup.h"
#include "ui/styles/StylesList.h"
#include "ui/styles/Stylizer.h"
#include "ui/views/GenericPageView.h"
#include "ui/views/GenericPopupView.h"
#include "ui/views/Testing.h"

namespace vantor {
namespace {

using namespace engine;

// The tests share this one config and differ only in the prefab address they give it:
// showcase/Kit, showcase/KitLists or showcase/KitPaper.
struct KitConfig : GenericPageConfig {
  explicit KitConfig(std::string address) : address(std::move(address)) {}
  std::string PrefabAddress() const override { return address; }
  const std::string address;
};

// Each name serves twice, as the name of a card under Content/Cards and as the end of a style,
// such as EquipmentRarity_Common. Entries takes only the first six, so Locked and None must stay
// last.
constexpr const char* kRarities[] = {"Common", "Uncommon", "Rare", "Epic", "Legendary", "Mythic", "Locked", "None"};
// There is one icon fewer than there are rarities, so code that walks both must check the index.
constexpr const char* kIcons[] = {"icons/Bluebell", "icons/Nell",    "icons/HedgeClippers", "icons/Biscuit",
                                  "icons/TeaTin",   "icons/Glimmer", "icons/Pidge"};

// Entries of a list that look different by turns.
class Entries : public IGenericScrollableElement {
 public:
  explicit Entries(const char* prefab) : _prefab(Content::Current().Load<Template>(prefab)) {}
  Ref<RectTransform> Prefab() const override { return _prefab->Root().RectTransform(); }
  // The look follows from the index alone, so it doesn't matter what the instance showed before.
  // Entry 5000 gets 5000 % 6 = 2, which is Rare, and 5000 % 7 = 2, the hedge clippers. Six styles
  // and seven icons make the pair repeat after 42 entries.
  void OnBecameVisible(ScrollerItem& item) override {
    const auto stylizer = item.instance->Get<Stylizer>();
    // Only cards have a rarity. Entries made from another prefab, such as ui/ResourcePlate, get
    // just their icon.
    if (item.prefab->Name() == "RarityCard") {
      stylizer->ApplyStyle("EquipmentRarity_" + std::string(kRarities[item.index % 6]));
    }
    item.instance->GetInChildren<AddressableImage>()->SetSprite(kIcons[item.index % std::size(kIcons)]);
  }

 private:
  // Prefab() reaches into this template whenever it is asked, so the entries keep it as long as
  // they live.
  const Ptr<Template> _prefab;
};

struct Kit : testing::Test {
  Kit() { clock = GetService<OnlineDateService>(); }
  template <class T>
  Ref<T> Find(std::string_view name) {
    // Names are paths below the page's Safe object, so a page must have been set before. A wrong
    // path throws with its name in the message instead of ending in a null access.
    const Transform* found = page->Transform().Find("Safe/" + std::string(name));
    if (found == nullptr) throw ArgumentError("There is no " + std::string(name), "name");
    return found->Get<T>();
  }
  // The size goes first, so that a safe area given here has the last word. A rect without width
  // means that none is given.
  void SetScreen(int width, int height, Rect safe = {}) {
    Screen& screen = Device::Current().screen;
    screen.SetSize(width, height);
    if (safe.width > 0) screen.safeArea = safe;
  }
  // Waits until the picture is there before saving it. The same name twice means the same path
  // twice, so names must differ within a run.
  void TakePicture(const std::string& name) {
    SavePng(testing::TempDir() + "kit_" + name + ".png", test.Await(Rendering::Current().TakePicture()));
  }

  // On every kind of screen.
  void TakePictures(const std::string& prefix) {
    // The second screen is the one with a safe area: it begins at 60 and ends at 60 + 2230 = 2290
    // of 2400, which leaves 110 at the other end.
    const struct {
      int width, height;
      Rect safe;
    } screens[] = {{720, 1280, {}}, {1080, 2400, {0, 60, 1080, 2230}}, {1536, 2048, {}}, {1920, 1080, {}}};
    for (const auto& [width, height, safe] : screens) {
      SetScreen(width, height, safe);
      // Gives the page time to follow the new size before it is pictured.
      test.Seconds(0.5);
      // The prefix popup_ and the first screen make popup_720x1280, which is saved as
      // kit_popup_720x1280.png.
      TakePicture(prefix + std::to_string(width) + "x" + std::to_string(height));
    }
  }

  // Declared first, so it is built before the constructor asks for the clock, and outlives the
  // references below.
  TestUi test;
  Ref<OnlineDateService> clock;
  Ref<AUIView> page;
};

// Fills the page with styles, cards and small controls, then pictures it. The pictures aren't
// compared with anything here: what can fail is a path that isn't found, or an entry in the log.
TEST_F(Kit, LooksLikeOneFamilyOnEveryScreen) {
  page = test.Await(test.ui->SetPageAsync(New<KitConfig>("showcase/Kit")));
  // Returns the button so that a caller can go on with what the builder doesn't cover, as the
  // unavailable one does.
  const auto build = [&](std::string_view name, const GameButtonBuilder& builder) {
    const auto button = Find<GameButton>(name);
    button->ApplyBuilder(builder);
    return button;
  };
  namespace Actions = StylesList::ButtonActions;
  build("Content/Styles/Action", GameButtonBuilder().Text("Depart").Style(Actions::action));
  build("Content/Styles/Important",
        GameButtonBuilder().Text("Upgrade").Style(Actions::importantAction).Style(StylesList::ButtonSparks::hasSparks));
  build("Content/Styles/Common", GameButtonBuilder().Text("Workshop").Style(Actions::common));
  build("Content/Styles/Ad", GameButtonBuilder().Text("Double it").IsAd(true).Style(Actions::ad));
  build("Content/Styles/Cancellation", GameButtonBuilder().Text("Leave").Style(Actions::cancellation));
  build("Content/Styles/Special", GameButtonBuilder().Text("Offer").Style(Actions::special));
  build("Content/Styles/Icon", GameButtonBuilder().Text("240").Icon("icons/TrainParts").Style(Actions::action));
  build("Content/Styles/Debug", GameButtonBuilder().Text("Debug").Style(Actions::debug));
  build("Content/Styles/Unavailable", GameButtonBuilder().Text("Locked").Icon("icons/Driver").Style(Actions::action))
      ->SetAvailable(false);

  build("Bottom/Bar/Go", GameButtonBuilder().Text("All aboard!").Style(Actions::action));

  for (size_t i = 0; i < std::size(kRarities); ++i) {
    const std::string card = "Content/Cards/" + std::string(kRarities[i]);
    Find<Stylizer>(card)->ApplyStyle("EquipmentRarity_" + std::string(kRarities[i]));
    // The eighth card, None, gets no icon, as kIcons[7] would lie past the end.
    if (i < std::size(kIcons)) Find<AddressableImage>(card + "/Icon")->SetSprite(kIcons[i]);
  }
  Find<Stylizer>("Content/Small/Price")->ApplyStyle(StylesList::CurrencyPrice::common);
  Find<Stylizer>("Content/Small/RoadPrice")->ApplyStyle(StylesList::CurrencyPrice::trainRoad);
  Find<AddressableImage>("Content/Small/Price/Icon")->SetSprite("icons/TrainParts");
  Find<AddressableImage>("Content/Small/RoadPrice/Icon")->SetSprite("icons/MissionPoints");
  Find<AddressableImage>("Content/Small/Grey/Icon")->SetSprite("icons/UpgradeMaterialDriver");
  const auto plate = Find<CountableResourcePlate>("Content/Small/Plate");
  plate->SetIcon("icons/Gems");
  plate->SetCount(1250, false);
  Find<ToggleButton>("Content/Small/On/Switch")->SetState(true);
  // The time given lies 11,535 seconds ahead of the clock, which is 3 hours, 12 minutes and 15
  // seconds.
  Find<TimerView>("Content/Small/Timer")->Initialize(clock->TimestampMillisecondsUtc() + 11'535'000);
  Find<ProgressBarView>("Content/Bar")->SetProgress(0.62f, 0);
  // Loads are held from here on and nothing in this test releases them, so the icon set next is
  // pictured while it loads. Set earlier, the gate would catch the icons above as well.
  AssetLoader::Current().SetGate(New<HeldLoads>());
  Find<AddressableImage>("Content/Small/Loading/Icon")->SetSprite("ui/Hills");
  test.Seconds(1);
  // Changed only now, 12 + 8 = 20 frames before the picture, so that the picture is taken soon
  // after the step from 1250 to 1325.
  plate->SetCount(1325, true);
  test.Frames(12);
  const Ref<RectTransform> pressed = Find<GameButton>("Content/Styles/Common")->RectTransform();
  // The pointer isn't released in this test, so the button is pictured while held down.
  Input::Current().PressPointer(0, pressed->TransformPoint(pressed->Rect().Center()).XY());
  test.Frames(8);
  // Taken before SetScreen is first called. None of the sizes in TakePictures has this name, so it
  // isn't overwritten.
  TakePicture("1080x1920");

  TakePictures("");
  // The streamed part is evaluated only when the check fails, so front() isn't called on an empty
  // log.
  EXPECT_TRUE(test.log.empty()) << test.log.front().text;
}

TEST_F(Kit, ListsAndPopupsDoToo) {
  page = test.Await(test.ui->SetPageAsync(New<KitConfig>("showcase/KitLists")));
  // Adds one and the same object again and again, since entries differ only by index. Positions
  // are computed once after the last is added, and before a caller scrolls to an item.
  const auto fill = [&](const char* name, const char* prefab, int count) {
    const Ref<APooledScroller> list = Find<APooledScroller>(name);
    const auto entries = New<Entries>(prefab);
    for (int i = 0; i < count; ++i) list->AddItem(entries);
    list->RecomputeAllItemsPosition();
    return list;
  };
  fill("Content/Strip", "ui/ResourcePlate", 20)->GoToItem(3, 0.5f, 0.5f, false);
  // Entry 5000 is far from both ends, so the grid is pictured in the middle of a very long list.
  fill("Content/Grid", "ui/RarityCard", 10000)->GoToItem(5000, 0.5f, 0.5f, false);
  TakePictures("lists_");

  // The task is kept and not awaited: nobody answers the popup here, so waiting for it would not
  // end. The check below wants it still open after all the screen changes.
  const Task<ETextPopupResult> answer =
      EnqueueTextPopupAsync(test.ui, TextPopupBuilder()
                                         .Title("A new wagon")
                                         .Message("The <color=#D8731A>Parcel Van</color> waits at the platform.")
                                         .Sprite("icons/ParcelVan")
                                         .Button(GameButtonBuilder().Text("Couple it"))
                                         .TapToClose());
  test.Seconds(1);
  TakePictures("popup_");
  EXPECT_FALSE(answer.IsCompleted());
  EXPECT_TRUE(test.log.empty()) << test.log.front().text;
}

// Thumbs are broad: all of it can be touched 58 above its middle, and what lies there is the control's own.
TEST_F(Kit, WhatIsSetOnPaperIsEasilyTouched) {
  page = test.Await(test.ui->SetPageAsync(New<KitConfig>("showcase/KitPaper")));
  test.Seconds(0.5);
  // The offset counts from the control's centre in its own units and is turned into a screen point
  // afterwards. Frames pass between press and release so that each is handled on its own.
  const auto tap = [&](const Ref<RectTransform>& rect, Vector2 offset = {0, 58}) {
    const Vector2 point = rect->TransformPoint(rect->Rect().Center() + offset).XY();
    Input::Current().PressPointer(0, point);
    test.Frames(2);
    Input::Current().ReleasePointer(0, point);
    test.Frames(2);
  };
  const std::string settings = "Content/Settings/";

  const auto toggle = Find<ToggleButton>(settings + "Rumble/Switch");
  // The test itself says what a click does, so the check below shows whether the touch reached the
  // button.
  toggle->Get<ButtonView>()->OnClick.Add([&] { toggle->SetAnimatedState(!toggle->CurrentState()); });
  tap(toggle->RectTransform());
  EXPECT_TRUE(toggle->CurrentState());

  const auto slider = Find<Slider>(settings + "Volume/Slider");
  const float half = slider->RectTransform()->Size().x / 2;
  // This point is 2 inside the right end and 58 below the middle, and must already give the full
  // value. The next tap, at half the width, must give about 0.5.
  tap(slider->RectTransform(), {half - 2, -58});
  EXPECT_EQ(slider->Value(), 1);
  tap(slider->RectTransform());
  EXPECT_NEAR(slider->Value(), 0.5f, 0.01f);

  const auto field = Find<TextField>(settings + "Name");
  tap(field->RectTransform());
  // Typing needs the focus, so the test stops here without it.
  ASSERT_TRUE(field->IsFocused());
  Input::Current().TypeText("Nell");
  test.Frames(2);
  EXPECT_EQ(field->Text(), "Nell");

  const auto tab = Find<DualStateViewSimple>("Content/Gear/All");
  tab->Get<ButtonView>()->OnClick.Add([&] { tab->TurnOn(); });
  tap(tab->RectTransform());
  EXPECT_TRUE(tab->IsTurnedOn());
  // Not checked below; it is set for the picture.
  Find<Stylizer>("Content/Gear/Waiting")->ApplyStyle("EquipmentRarity_Rare");

  const auto dropdown = Find<Dropdown>(settings + "Language");
  tap(dropdown->RectTransform());
  ASSERT_TRUE(dropdown->IsOpen());
  // Must come before an entry is chosen, since that closes the list.
  TakePicture("paper");
  // The open list is looked for as the last child of the dropdown. The ASSERT above ends the test
  // if it isn't open, as back() would then be something else.
  const Transform* list = dropdown->Transform().Children().back();
  tap(list->Find("Français")->Get<RectTransform>(), {});
  EXPECT_EQ(dropdown->Value(), 2);
  EXPECT_FALSE(dropdown->IsOpen());
  EXPECT_TRUE(test.log.empty()) << test.log.front().text;
}

}  // namespace
}  // namespace vantor
