// Between two stages the player's finger puts the wagons into the order in which they leave. The pictures are saved
// where tests keep theirs, as wagons_*.png.
#include "app/StationTesting.h"
#include "engine/base/Format.h"
#include "engine/collision/Collider.h"
#include "engine/picture/Camera.h"
#include "engine/system/Device.h"
#include "inventory/resources/PlayerInventoryService.h"
#include "loadout/equipment/EquipmentService.h"
#include "loadout/upgrades/UpgradeService.h"
#include "meta/station/MainPages.h"
#include "run/train/EntityPlayer.h"
#include "run/train/WagonSpawnerView.h"
#include "ui/popups/TextPopup.h"
#include "ui/views/UIService.h"

namespace vantor {
namespace {

using namespace engine;

// Begins at the station after a won run, with five vehicles on the rails: the locomotive, a wagon
// from the start and the three added here. Tests move a finger in steps and compare the order and
// the places of the wagons.
class WagonsTest : public StationTest {
 protected:
  WagonsTest() {
    // Has to come before the win, as these are levels gained within a run.
    AddWagons({"teaCar", "sorbetCar", "dynamoCar"});
    Win();
    test.Seconds(1);
  }
  void AddWagons(std::initializer_list<const char*> ids) {
    for (const char* id : ids) Get<UpgradeService>()->AddEntityLevel(id, 1, EUpgradeType::RoguelikeIngame);
    // The levels alone don't change the train; this has it take up the new wagons.
    Get<LoadoutService>()->UpdateLoadout(ELoadoutMask::WAGON);
    test.Seconds(1);
  }
  static const std::vector<Ref<WagonView>>& Wagons() {
    return Train()->GetEntityComponent<EntityPlayer>()->WagonSpawnerView()->Wagons();
  }
  static const WagonView& Wagon(std::string_view id) {
    // The id must belong to a wagon of the train, since the result of the search is used as it is.
    return **std::ranges::find(Wagons(), id, [](const auto& wagon) { return wagon->WagonId(); });
  }
  static std::string Order() {
    std::string order;
    for (const auto& wagon : Wagons()) order += (order.empty() ? "" : " ") + wagon->WagonId();
    return order;
  }
  // The places of their front ends behind that of the train.
  static std::string Offsets() {
    std::string offsets;
    // Rounded to a tenth, so that wagons which come to rest a hair beside their place still
    // compare equal.
    for (const auto& wagon : Wagons()) offsets += Format("{0:0.0} ", wagon->RailwayFollower()->LinearOffset());
    return offsets;
  }
  static bool AreCoupled() {
    return std::ranges::all_of(Wagons(), [](const auto& wagon) {
      // The locomotive has nothing in front of it to be coupled to, so it is left out.
      return wagon->IsLocomotive() || wagon->FrontCoupling()->Owner().IsActive();
    });
  }
  // On its roof, where the player sees it.
  static Vector2 PlaceOf(std::string_view id) {
    const Bounds bounds = Wagon(id).Collider()->WorldBounds();
    // 95 percent of the half height above the centre is just below the top of the collider, so a
    // ray through this point meets the wagon itself.
    return Camera::Main()->WorldToScreenPoint(bounds.center + Vector3{0, bounds.extents.y * 0.95f, 0}).XY();
  }
  // The default is long enough to pick a wagon up; 0.3 seconds still count as a tap.
  void Hold(Vector2 place, float seconds = 0.7f) {
    Input::Current().PressPointer(0, place);
    test.Seconds(seconds);
  }
  void DragTo(Vector2 place) {
    // Starts from where the finger is, so it has to be down already. Ten steps of two frames each
    // lead to the exact place, since the last one has the weight 10 / 10.
    const Vector2 start = Input::Current().CurrentPointer().position;
    for (int i = 1; i <= 10; ++i) {
      Input::Current().MovePointer(0, Lerp(start, place, static_cast<float>(i) / 10));
      test.Frames(2);
    }
    test.Seconds(0.5);
  }
  void LetGo() {
    Input::Current().ReleasePointer(0, Input::Current().CurrentPointer().position);
    test.Seconds(1.5);
  }
  void Depart() {
    MainPageHelper::LeaveForRun(Get<UIService>()).Forget();
    AwaitRun();
    test.Seconds(1);
  }
  static int TimesTouched() { return Get<PlayerInventoryService>()->GetQuantity("WagonSelectorHint_SelectionCount"); }
};

TEST_F(WagonsTest, AreInTheNextRunAsTheyWerePut) {
  ASSERT_EQ(Order(), "bluebell parcelVan teaCar sorbetCar dynamoCar");
  const std::string offsets = Offsets();
  // Read before the drag, because wagons make room while one is held and their places would shift.
  const Vector2 first = PlaceOf("parcelVan"), second = PlaceOf("teaCar");
  Hold(PlaceOf("sorbetCar"));
  EXPECT_FALSE(AreCoupled());
  // Three tenths of the way from the second wagon to the first: past the tea car, but not yet past
  // the parcel van.
  DragTo(Lerp(second, first, 0.3f));
  TakePicture("wagons_dragged");
  EXPECT_EQ(Order(), "bluebell parcelVan sorbetCar teaCar dynamoCar");
  // However far the finger goes, the locomotive stays in front.
  DragTo(first + Vector2{-300, -600});  // in front of the locomotive
  TakePicture("wagons_front");
  EXPECT_EQ(Order(), "bluebell sorbetCar parcelVan teaCar dynamoCar");
  LetGo();
  // The places are the same as before; only who stands in them has changed.
  EXPECT_EQ(Offsets(), offsets);
  EXPECT_TRUE(AreCoupled());

  Hold(PlaceOf("sorbetCar"));
  DragTo(PlaceOf("dynamoCar") + Vector2{100, 100});  // behind the train
  LetGo();
  EXPECT_EQ(Offsets(), offsets);
  Depart();
  EXPECT_EQ(Order(), "bluebell parcelVan teaCar dynamoCar sorbetCar");
}

// Whatever ends the drag, the order is that which was seen last.
TEST_F(WagonsTest, ComeToRestWhenSomethingElseEndsTheDrag) {
  const std::string offsets = Offsets();
  const auto drag = [&](const char* wagon, const char* past) {
    Hold(PlaceOf(wagon));
    DragTo(PlaceOf(past) + Vector2{-40, -60});
    EXPECT_FALSE(AreCoupled());
  };
  // The finger stays down throughout. Moving it after the drag has been ended must not move a
  // wagon, and it is lifted only at the end.
  const auto expect = [&](const char* order) {
    test.Seconds(1);
    EXPECT_TRUE(AreCoupled());
    EXPECT_EQ(Offsets(), offsets);
    DragTo({540, 100});  // the finger is still there
    EXPECT_EQ(Offsets(), offsets);
    EXPECT_EQ(Order(), order);
    LetGo();
  };
  drag("teaCar", "parcelVan");
  test.app.SetFocus(false);
  test.Frames();
  test.app.SetFocus(true);
  expect("bluebell teaCar parcelVan sorbetCar dynamoCar");

  drag("sorbetCar", "parcelVan");
  const auto popup = test.Await(Get<UIService>()->EnqueuePopupAsync(New<TextPopupConfig>(TextPopupBuilder())));
  expect("bluebell teaCar sorbetCar parcelVan dynamoCar");
  popup->CloseUnanswered();
  test.Seconds(1);

  drag("dynamoCar", "parcelVan");
  // Departs in the middle of the drag. The order seen last has to reach the run, and the train has
  // to drive off as usual.
  Depart();
  EXPECT_EQ(Order(), "bluebell teaCar sorbetCar dynamoCar parcelVan");
  EXPECT_GT(Train()->GetParameterValue(EntityParameters::CURRENT_SPEED), 1);
}

TEST_F(WagonsTest, StayWhereTheyAreForTapsSwipesAndButtons) {
  const Vector2 place = PlaceOf("teaCar");
  Hold(place, 0.3f);
  LetGo();
  // Too short for a hold, so the movement that follows is a swipe and must not pick up the wagon.
  Hold(place, 0.1f);
  DragTo(place + Vector2{300, 0});
  LetGo();
  EXPECT_EQ(TimesTouched(), 0);
  Hold(place);
  EXPECT_EQ(TimesTouched(), 1);
  LetGo();

  // The locomotive is held, and stays. Behind a button it isn't even held.
  Hold(PlaceOf("bluebell"));
  EXPECT_EQ(TimesTouched(), 2);
  EXPECT_TRUE(AreCoupled());
  LetGo();
  const Vector2 button = ScreenReader::Current().findElement("Play").value();
  const Camera& camera = *Camera::Main();
  camera.Transform().LookAt(Wagon("teaCar").Collider()->WorldBounds().center);
  // The camera faces the wagon, and the ray through the button is off by some angle. Twice the
  // forward direction minus that ray turns the camera as far the other way, which brings the ray
  // onto the wagon.
  const Vector3 way = camera.Transform().Forward() * 2 - camera.ScreenPointToRay({button, 0}).direction;
  camera.Transform().SetRotation(Quaternion::Look(way));
  // Without a wagon behind the button, the count below would stay at 2 for the wrong reason.
  ASSERT_TRUE(Wagon("teaCar").Collider()->Raycast(camera.ScreenPointToRay({button, 0})));
  Hold(button);
  EXPECT_EQ(TimesTouched(), 2);
  EXPECT_EQ(Order(), "bluebell parcelVan teaCar sorbetCar dynamoCar");
}

TEST_F(WagonsTest, AreAllWithinReachOnTallPhones) {
  AddWagons({"lampCar"});
  Device::Current().screen.SetSize(1080, 2400);
  test.Seconds(0.5);
  TakePicture("wagons_tall");
  const Vector2 last = PlaceOf("lampCar");
  // Leaves at least 40 of the 1080 pixels between the last wagon and the edge.
  EXPECT_LT(last.x, 1040);
  Hold(last);
  EXPECT_EQ(TimesTouched(), 1);
}

TEST_F(WagonsTest, AreHintedAtUntilThePlayerKnows) {
  const auto hints = [] { return Get<PlayerInventoryService>()->GetQuantity("WagonSelectorHint_HintsCount"); };
  test.Seconds(4);
  EXPECT_EQ(hints(), 1);
  TakePicture("wagons_hint");
  Hold(PlaceOf("teaCar"));
  LetGo();
  // Soon after a touch no further hint may come; within the next minute the second one does.
  test.Seconds(50);
  EXPECT_EQ(hints(), 1);
  test.Seconds(60);
  EXPECT_EQ(hints(), 2);
  Hold(PlaceOf("teaCar"));
  LetGo();
  Hold(PlaceOf("teaCar"));
  LetGo();
  // After three touches the player knows how it works, and even 150 seconds must bring no third
  // hint.
  EXPECT_EQ(TimesTouched(), 3);
  Get<EquipmentService>()->RequestImpactRecalculation();  // begins anew
  test.Seconds(150);
  EXPECT_EQ(hints(), 2);
}

}  // namespace
}  // namespace vantor
