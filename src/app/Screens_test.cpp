// What players read and touch, on screens of several shapes. Sizes are in units, of which a screen is 1080 wide.
#include "app/Testing.h"
#include "engine/interface/Canvas.h"
#include "engine/interface/Label.h"
#include "inventory/resources/PlayerInventoryService.h"
#include "inventory/resources/ResourceKeys.h"
#include "loadout/items/LoadoutService.h"
#include "loadout/upgrades/UpgradeService.h"
#include "screens/tutorials/TutorialRequirementsService.h"
#include "screens/tutorials/TutorialService.h"
#include "ui/components/ButtonView.h"
#include "ui/context/GameContextService.h"

namespace vantor {
namespace {

using namespace engine;
using P = EntityParameters;

// With the rounding, text passes from 31 units and a button from 119.
constexpr float kLeastText = 32, kLeastTouch = 120, kRounding = 1;

// All in pixels. The last two are cut from the ends of the safe area.
struct Phone {
  int width, height, notch, bar;
};

class ScreensTest : public PlayedGame, public testing::WithParamInterface<Phone> {
 protected:
  ScreensTest() {
    const auto [width, height, notch, bar] = GetParam();
    Screen& screen = Device::Current().screen;
    // The size comes first, as the safe area is cut from what it leaves: 2400 with 96 and 72 gives
    // a height of 2232 that begins at 72.
    screen.SetSize(width, height);
    screen.safeArea.y = static_cast<float>(bar);
    screen.safeArea.height -= static_cast<float>(notch + bar);
    auto& stages = config->level_design.stages;
    // A stage with few tiles, which the test rides through to its end.
    stages[0].stagePools = {"tiles/Start", "tiles/WagonSuitcase", "tiles/Station"};
    Start();
    AwaitRun();
    IRewardedAds::Use(New<TestAds>());
  }
  void AwaitRun() {
    Await([] { return HasElement("Pause") && Get<GameContextService>()->GetContext() == EGameContext::GAMEPLAY; });
  }
  void AwaitText(const char* text) {
    Await([&] { return Shows(text); }, text);
    // Look() measures where things are, so what has just appeared gets time to come to rest.
    test.Seconds(1.5);
  }

  // Of a part of an element, in pixels.
  static Rect OnScreen(const Canvas& canvas, const Transform& element, const Rect& part) {
    // Both corners are mapped, so the scales of the element and of its canvas are in the size.
    const Vector2 from = canvas.ToScreen(element.TransformPoint(part.Min()));
    const Vector2 size = canvas.ToScreen(element.TransformPoint(part.Min() + part.Size())) - from;
    return {from.x, from.y, size.x, size.y};
  }
  // Checks each label that is seen for size, room and safe area, and then the reach of each button
  // that can be touched. The trace names the screen in whatever fails.
  void Look(const char* screen) {
    SCOPED_TRACE(screen);
    const Rect safe = Device::Current().screen.safeArea;
    int texts = 0;
    Canvases::Current().ForEachShown([&](Graphic& graphic) {
      const auto* label = dynamic_cast<const Label*>(&graphic);
      if (label == nullptr || label->Canvas()->Mode() == CanvasMode::World) return;
      const Canvas& canvas = *label->Canvas();
      const Rect room = OnScreen(canvas, label->Transform(), label->RectTransform()->Rect());
      float height = 0;
      for (const TextLine& line : label->Arranged().Lines()) {
        const Rect area = OnScreen(canvas, label->Transform(), line.area);
        // This leaves the whole label, not just the line: one with a hidden line is neither
        // counted nor checked further.
        if (!Canvases::Current().IsSeen(*label, area.Min() + area.Size() / 2)) return;
        height += area.height;
        // The size as it is drawn, in units. With font size 40, a line of height 48 drawn 72
        // pixels high on a canvas of scale 2 gives 40 * 72 / 48 / 2 = 30, which is too small.
        EXPECT_GE(label->FontSize() * area.height / line.area.height / canvas.Scale(), kLeastText - kRounding)
            << label->Text();
        EXPECT_LE(area.width, room.width + kRounding) << label->Text();
        EXPECT_TRUE(safe.Contains(area.Min()) && safe.Contains(area.Min() + area.Size())) << label->Text();
      }
      EXPECT_LE(height, room.height + kRounding) << label->Text();
      ++texts;
    });
    // Otherwise an empty or covered screen would pass without a single check.
    EXPECT_GT(texts, 2);
    for (const auto& button : SceneWorld::Current().FindAll<ButtonView>()) {
      if (!button->CanBeTouched()) continue;  // such as those of a popup that waits for its next use
      float reach = 0;                        // of its picture, or of a larger part that is there for fingers
      for (const auto& part : button->Owner().GetAllInChildren<Graphic>()) {
        if (!part->TakesPointers()) continue;
        const Rect area = OnScreen(*part->Canvas(), part->Transform(), part->RectTransform()->Rect());
        // The shorter side of a part counts, and the best part wins: a picture of 90 x 200 with a
        // touch area of 130 x 130 reaches 130. A button without any part for pointers has 0 and
        // fails.
        reach = std::max(reach, std::min(area.width, area.height) / part->Canvas()->Scale());
      }
      EXPECT_GE(reach, kLeastTouch - kRounding) << button->Owner().Name();
    }
  }
};

TEST_P(ScreensTest, CanBeReadAndTouched) {
  // As much as a train can have.
  for (const char* id : {"teaCar", "dynamoCar", "sorbetCar", "lampCar", "fireworkBox", "teaBreak", "doubleEspresso",
                         "heavyPost", "spyglass", "rivets", "oilCan", "hotSauce"}) {
    // The level is added before the thing goes aboard, for each id in turn.
    Get<UpgradeService>()->AddEntityLevel(id, 3, EUpgradeType::RoguelikeIngame);
    Get<LoadoutService>()->UpdateLoadout(Get<UpgradeService>()->EntityIdToMask(id));
  }
  // The run has to last through all the looks that follow, whatever hits the train.
  Train()->SetParameter(P::INDESTRUCTIBLE, 1);
  test.Seconds(3);
  Look("run");
  Tap("Pause");
  test.Seconds(1);
  Look("pause");
  Tap("Quit");
  test.Seconds(1);
  Look("question");
  // Turns the question down, so the pause is there again to be resumed.
  Tap("Right");
  test.Seconds(1);
  Tap("Resume");

  AwaitText("Lost luggage! Take one.");
  Look("choice");
  // Begun by hand while the choice is still open, so the lesson is looked at together with it.
  Get<TutorialService>()->StartTutorial(TutorialKey::WelcomeTutorial);
  test.Seconds(2);
  Look("lesson");
  Tap("Level up");
  AwaitText("All delivered!");
  Look("victory");
  Tap("Home");
  AwaitText("A new chapter");
  Look("chapter");
  Tap("Continue");
  test.Seconds(3);
  Look("road");
  Tap("Station");
  test.Seconds(1);
  Look("home");
  Get<PlayerInventoryService>()->SetQuantity(ResourceKeys::trainRoadProgress, 20);
  Tap("Missions");
  test.Seconds(1.5);
  Look("missions");
  Tap("Close");
  test.Seconds(1);

  Tap("Depart");
  AwaitRun();
  test.Seconds(1);
  // Ends the second run at once, which leads to the offer and, when that is declined, to the
  // defeat.
  Train()->SetParameter(P::CURRENT_HEALTH, 0);
  AwaitText("Off the rails!");
  Look("offer");
  Tap("Home");
  AwaitText("Returned to sender.");
  Look("defeat");
}

// The heights name the cases, so a further phone needs a height of its own: names of cases must
// differ.
INSTANTIATE_TEST_SUITE_P(Phones, ScreensTest, testing::Values(Phone{1080, 2400, 96, 72}, Phone{1536, 2048, 0, 0}),
                         [](const auto& phone) { return std::to_string(phone.param.height); });

}  // namespace
}  // namespace vantor
