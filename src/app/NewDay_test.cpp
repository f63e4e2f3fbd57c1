// Phones keep the game open for days: a new day begins without a start of the program.
#include "app/StationTesting.h"
#include "configuration/game/GameConfigService.h"
#include "framework/startup/ServicesInitializer.h"
#include "inventory/resources/PlayerInventoryService.h"
#include "inventory/resources/ResourceKeys.h"
#include "progress/daily/MissionsService.h"
#include "progress/missions/MissionInfo.h"
#include "progress/rewards/CurrencyService.h"

namespace vantor {
namespace {

using namespace engine;

// Each test lets hours or days go by on the test clock and counts how often the game has begun
// anew. Pass() leaves and comes back, EndDay() goes through the card that ends the day.
struct NewDayTest : StationTest {
  // Stands at 0 after the first start and rises by one with each new one, so 2 means that two more
  // days have begun.
  static int Starts() { return ServicesInitializer::Instance()->Stats().RetryCount(); }
  // Looks at something else meanwhile.
  void Pass(double hours) {
    // The clock jumps while the game is out of focus and paused, and comes back in the reverse
    // order. Callers run the test for a moment before they look at Starts(), so that the game can
    // notice the hours.
    test.app.SetFocus(false);
    test.app.SetPaused(true);
    static_cast<SteppedClock&>(test.app.Clock()).Advance(hours * 3600);
    test.app.SetPaused(false);
    test.app.SetFocus(true);
  }
  // Who is in the middle of something, such as his gifts, is told.
  void EndDay() {
    // A popup of rewards holds the day back, and several may follow each other. The limit of nine
    // touches keeps one that stays open from hanging the test; the wait below fails instead.
    for (int i = 0; i < 9 && HasElement("RewardsPopup"); ++i) {
      Touch({540, 1700});
      test.Seconds(1.5);
    }
    AwaitElement("Good morning");
    test.Seconds(1);
    // Read before the tap, so that a start which follows at once is counted too.
    const int starts = Starts();
    Tap("Good morning");
    Await([&] { return Starts() > starts; }, "the new day");
  }
};

TEST_F(NewDayTest, BeginsWhenThePlayerComesToTheStation) {
  Get<PlayerInventoryService>()->SetQuantity(ResourceKeys::trainRoadProgress, 1000);  // the shop is open
  Pass(24);
  test.Seconds(0.5);
  EXPECT_EQ(Starts(), 0) << "a run goes on";
  // The day has ended during the run, but the start waits until the run is over.
  GiveUp();
  AwaitElement("Play");
  EXPECT_EQ(Starts(), 1);

  Tap("Shop");
  AwaitContext(EGameContext::SHOP);
  test.Seconds(1);
  Tap("CountedPrice_freePartsFree");
  AwaitElement("RewardsPopup");
  Pass(24);
  test.Seconds(0.5);
  EXPECT_EQ(Starts(), 1) << "he looks at his gift";
  EndDay();
  AwaitElement("Play");
  EXPECT_EQ(Starts(), 2);
  // The gift was taken before the day ended; its count is back at 0 with the new day.
  EXPECT_EQ(Get<PlayerInventoryService>()->GetQuantity("free_parts"), 0);
  EXPECT_NE(Get<MissionsService>()->GetDailyTimeLeft(), "0s");

  test.Seconds(1);
  Pass(24);
  // The pointer stays down after the return. Letting go doesn't bring the card at once either: 1.5
  // seconds later it is still away, and EndDay() has to wait for it.
  Input::Current().PressPointer(0, {10, 1000});
  test.Seconds(0.5);
  EXPECT_EQ(Starts(), 2) << "he holds something";
  Input::Current().ReleasePointer(0, {10, 1000});
  test.Seconds(1.5);
  EXPECT_FALSE(HasElement("Good morning")) << "he goes on";
  EndDay();
  AwaitElement("Play");
  EXPECT_EQ(Starts(), 3);
  test.Seconds(1);
  Pass(1);
  test.Seconds(0.5);
  EXPECT_EQ(Starts(), 3) << "it is the same day";
  test.app.SetFocus(false);
  // Without a pause the game goes on running here, only out of focus. The start comes once the
  // focus is back.
  static_cast<SteppedClock&>(test.app.Clock()).Advance(24 * 3600);
  test.Seconds(0.5);
  EXPECT_EQ(Starts(), 3) << "he looks elsewhere, and his notifications count the hours";
  test.app.SetFocus(true);
  test.Seconds(0.5);
  EXPECT_EQ(Starts(), 4);
  AwaitElement("Play");
  test.Seconds(1);
  auto& clock = static_cast<SteppedClock&>(test.app.Clock());
  const std::chrono::duration<double> evening = clock.Until(clock.Today() + std::chrono::days(1));
  // Stops 0.2 seconds before midnight. With six hours left, for example, the clock goes on by
  // 21599.8 seconds, and midnight then falls into the moments after the touch.
  clock.Advance(evening.count() - 0.2);
  Touch({10, 1000});
  test.Seconds(1.5);
  EXPECT_EQ(Starts(), 4) << "he goes on over midnight";
  AwaitElement("Good morning");
  test.Seconds(3);
  EXPECT_EQ(Starts(), 4) << "he is told before";
  EndDay();
  AwaitElement("Play");
  test.Seconds(1);
  Tap("Play");
  // The day ends between the tap and the run. The run wins, and no start comes in between.
  static_cast<SteppedClock&>(test.app.Clock()).Advance(24 * 3600);
  AwaitRun();
  EXPECT_EQ(Starts(), 5) << "he departs";
  Get<EventDispatcherService>()->Raise<GameQuit>();
  AwaitElement("Home");
  test.Seconds(1);
  Tap("Home");
  test.app.SetFocus(false);
  AwaitContext(EGameContext::META);
  test.Seconds(1);
  EXPECT_EQ(Starts(), 5) << "he has looked elsewhere before the station was there";
}

// Even to who never looks at his missions, and waits in the shop for its timer.
TEST_F(NewDayTest, BringsWhatHisMissionsHaveEarned) {
  Get<PlayerInventoryService>()->SetQuantity(ResourceKeys::trainRoadProgress, 1000);
  // The config is changed in place, as the services read the same one. The milestone named broken
  // has a reward that can't be claimed, which must not keep the others from being paid.
  auto& milestones = const_cast<GameConfigDTO&>(Get<GameConfigService>()->GameConfig()).economy.missionRewards;
  milestones.push_back({"broken", ResourceKeys::dailyMissionType, 10, "nothing"});
  const auto missions = Get<MissionsService>();
  missions->ForceComplete(missions->GetActiveMissions().front()->Id());
  Pass(24);
  GiveUp();
  // Counted when the run is over, so that nothing its end brings gets into the difference of 20.
  const int parts = Get<CurrencyService>()->Get(CurrencyKeys::trainParts);
  Tap("Shop");
  AwaitElement("RewardsPopup");
  EXPECT_EQ(Get<CurrencyService>()->Get(CurrencyKeys::trainParts), parts + 20);
  test.Seconds(5);
  EXPECT_EQ(Starts(), 0) << "he looks at it";
  EndDay();
  AwaitElement("Play");
  EXPECT_EQ(Starts(), 1);
  // The same sum as before the start: the new day doesn't pay the reward a second time.
  EXPECT_EQ(Get<CurrencyService>()->Get(CurrencyKeys::trainParts), parts + 20);
  EXPECT_TRUE(test.Logged("Nobody can claim broken"));
  // The complaint was expected, so it is taken out of the log once it has been checked.
  test.log.clear();
}

// It may end behind the card, or while the game loads.
TEST_F(NewDayTest, BringsWhatTheWeekHasEarnedWhileItLasts) {
  GiveUp();
  Pass(24);
  // The first day ends here, so the points below are given in the week that has just begun. The
  // next 24 hours lead to its second day.
  Await([] { return Starts() == 1; }, "Monday");
  AwaitElement("Play");
  test.Seconds(1);
  Get<PlayerInventoryService>()->SetQuantity(ResourceKeys::weeklyMissionPoints, 1000);
  const int gems = Get<CurrencyService>()->Get(CurrencyKeys::gems);
  static_cast<SteppedClock&>(test.app.Clock()).Advance(24 * 3600);
  AwaitElement("RewardsPopup");
  EXPECT_GT(Get<CurrencyService>()->Get(CurrencyKeys::gems), gems);
  test.Seconds(5);
  EXPECT_EQ(Starts(), 1) << "he looks at it";
  EndDay();
}

TEST_F(NewDayTest, LetsTheGreetingOfAChapterBeSeenFirst) {
  Win();
  Tap("Play");
  AwaitRun();
  test.Seconds(0.5);
  Pass(24);
  Win();
  AwaitElement("NewChapterPopup");
  EXPECT_EQ(Starts(), 0);
  const int gems = Get<CurrencyService>()->Get(CurrencyKeys::gems);
  test.Seconds(1);
  Tap("Continue");
  // The services are gone for a while during a start. Waiting for the count alone could end before
  // there is a CurrencyService to ask for the gems.
  Await([] { return Starts() == 1 && TryGetService<CurrencyService>(); }, "the new day");
  EXPECT_GT(Get<CurrencyService>()->Get(CurrencyKeys::gems), gems) << "its gift is paid with it";
}

}  // namespace
}  // namespace vantor
