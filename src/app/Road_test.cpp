// What a run leaves buys steps of the train road. The pictures are saved where tests keep theirs, as road_*.png.
#include "app/StationTesting.h"
#include "inventory/resources/PlayerInventoryService.h"
#include "inventory/resources/ResourceKeys.h"
#include "loadout/road/TrainRoadService.h"
#include "meta/road/TrainRoadWaypointCard.h"
#include "progress/rewards/CurrencyService.h"

namespace vantor {
namespace {

using namespace engine;

class RoadTest : public StationTest {
 protected:
  static int Parts() { return Get<CurrencyService>()->Get(CurrencyKeys::trainParts); }
  static int Steps() { return Get<TrainRoadService>()->GetCurrentUpgradeIndex(); }
  // As somebody who has come so far.
  void GoAlong(int steps) {
    int progress = 0;
    for (int i = 0; i < steps; ++i) progress += config->economy.trainRoad[static_cast<size_t>(i)].cost;
    Get<PlayerInventoryService>()->SetQuantity(ResourceKeys::trainRoadProgress, progress);
  }
  static bool HasTrain() {
    return std::ranges::any_of(SceneWorld::Current().FindAll<TrainRoadWaypointCard>(),
                               [](const auto& card) { return card->Transform().Find("Engine")->Owner().IsActive(); });
  }
  void Depart() {
    Tap("Station");
    test.Seconds(1);
    Tap("Depart");
  }
};

TEST_F(RoadTest, WhoComesHomeFromADefeatBuysAStepWithOneTapAndTheNextRunShowsIt) {
  Get<CurrencyService>()->Set(CurrencyKeys::trainParts, 20);  // a whole stage leaves more, even when it's lost
  GiveUp();
  test.Seconds(1);
  EXPECT_TRUE(Shows("Head Start"));
  TakePicture("road_home");
  const int parts = Parts();
  Tap("Buy");
  EXPECT_EQ(Steps(), 1);
  EXPECT_EQ(Parts(), parts - 20);
  test.Seconds(0.25);
  TakePicture("road_bought");
  test.Seconds(2);
  TakePicture("road_next");
  Tap("Buy");  // costs more than is left
  test.Seconds(0.1);
  EXPECT_EQ(Steps(), 1);
  EXPECT_EQ(Parts(), parts - 20);

  Depart();
  AwaitElement("PerkUpgradeButton");  // before the train leaves
}

TEST_F(RoadTest, NothingElseIsBoughtWhileAStepIsShownAndItsBonusIsFeltInTheNextRun) {
  const float health = Train()->GetParameterValue(EntityParameters::MAX_HEALTH);
  GoAlong(13);
  Get<CurrencyService>()->Set(CurrencyKeys::trainParts, 1000);
  GiveUp();
  test.Seconds(1);
  EXPECT_TRUE(Shows("+40"));
  TakePicture("road_middle");
  for (int i = 0; i < 10; ++i) Tap("Buy");
  EXPECT_EQ(Steps(), 14);
  test.Seconds(2);
  Tap("Buy");
  EXPECT_EQ(Steps(), 15);
  test.Seconds(2);
  TakePicture("road_two");

  Depart();
  AwaitRun();
  EXPECT_EQ(Train()->GetParameterValue(EntityParameters::MAX_HEALTH), health + 40);
}

// The Firework Box comes along in each run; Full Steam may be found in one.
TEST_F(RoadTest, StepsTellWhatIsAboardFromTheStart) {
  GoAlong(17);
  Get<CurrencyService>()->Set(CurrencyKeys::trainParts, 125);
  GiveUp();
  test.Seconds(1);
  EXPECT_TRUE(Shows("From the start"));
  EXPECT_FALSE(Shows("New in suitcases"));
  TakePicture("road_trick");
  GoAlong(3);
  for (const char* page : {"Station", "Road"}) {
    Tap(page);
    test.Seconds(1);
  }
  EXPECT_FALSE(Shows("From the start"));
  EXPECT_TRUE(Shows("New in suitcases"));
}

TEST_F(RoadTest, HasAnEnd) {
  Device::Current().screen.safeArea = {0, 70, 1080, 1760};  // the step is in sight on such phones, too
  GoAlong(33);
  Get<CurrencyService>()->Set(CurrencyKeys::trainParts, 1200);
  GiveUp();
  test.Seconds(1);
  Tap("Buy");
  test.Seconds(2);
  EXPECT_FALSE(HasElement("Buy"));
  EXPECT_TRUE(Shows("34") && HasTrain());
  TakePicture("road_end");
  Tap("Station");
  test.Seconds(1);
  Tap("Road");
  test.Seconds(1);
  EXPECT_TRUE(Shows("34") && HasTrain());
}

}  // namespace
}  // namespace vantor
