/*
 * Plays several starts of the game against one saved folder and a clock that each test moves, to
 * check what happens to resources and offers when days change. Game builds the services from one
 * shared document, and its constructor takes local time in a zone three hours behind UTC. Tests
 * that open more than one Game save the store first, since the next start reads its state from
 * there.
 */
#include <gtest/gtest.h>

#include "configuration/game/GameConfigService.h"
#include "engine/system/Testing.h"
#include "inventory/requirements/Testing.h"
#include "inventory/resources/PlayerInventoryService.h"
#include "inventory/resources/TransactionContext.h"
#include "inventory/schedules/PeriodicResourcesService.h"
#include "inventory/schedules/ScheduledResetService.h"
#include "inventory/schedules/SchedulerService.h"

namespace vantor {
namespace {

using engine::UtcTime;
using std::chrono::sys_days;
using std::chrono::year;
using namespace std::chrono_literals;

// The resource ever has a period of zero days and so doesn't expire, and week follows UTC while
// the others follow local time. The evening schedule opens daily from 18:00 to 20:00. The winter
// offer is disabled and must count as not scheduled.
constexpr const char* kDocument = R"({
  "economy": {"scheduledResetParameters": [{"parameterId": "freeSpins", "amount": 3}]},
  "periodic_resources": {"resources": [
    {"resourceId": "chest", "frequency": {"unit": "days", "quantity": 1}},
    {"resourceId": "chest_bonus", "frequency": {"unit": "days", "quantity": 1}},
    {"resourceId": "week", "frequency": {"unit": "weeks", "quantity": 1}, "isUtc": true},
    {"resourceId": "ever", "frequency": {"unit": "days", "quantity": 0}}]},
  "requirements": {"requirements": [
    {"requirementId": "canOpen", "requirementType": "periodic_resource", "key": "chest", "comparator": "<", "value": 1},
    {"requirementId": "rich", "requirementType": "inventory", "key": "gold", "comparator": ">", "value": 0}]},
  "scheduler": {
    "content": [
      {"objectType": "OFFER", "objectId": "summer", "enabled": true, "scheduleId": "evening", "segmentId": "rich"},
      {"objectType": "OFFER", "objectId": "winter", "enabled": false, "scheduleId": "evening"}],
    "schedules": [{"id": "evening", "startDate": "2024-03-07T18:00", "frequency": {"unit": "days", "quantity": 1},
                   "duration": {"unit": "hours", "quantity": 2}}]}
})";

// One start of the game, three hours behind UTC.
struct Game : RequirementsGame {
  // ZoneClock takes UTC and the offset, so 23:00 local on 7 March is passed as 02:00 on 8 March
  // with -3h.
  Game(const std::filesystem::path& folder, UtcTime localTime)
      : Game(folder, std::make_unique<ZoneClock>(localTime + 3h, -3h)) {}
  Game(const std::filesystem::path& folder, std::unique_ptr<ZoneClock> device)
      : RequirementsGame(folder, std::move(device), kDocument) {
    inventory = Serve<PlayerInventoryService>(test);
    periodic = Serve<PeriodicResourcesService>(test);
    scheduler = Serve<SchedulerService>(test);
    Serve<GameConfigService>(test);
    Serve<ScheduledResetService>(test);
    Begin();
  }
  engine::Ref<PlayerInventoryService> inventory;
  engine::Ref<PeriodicResourcesService> periodic;
  engine::Ref<SchedulerService> scheduler;
};

struct SchedulesTest : testing::Test {
  const engine::TestFolder folder;
  // An hour before local midnight, when the UTC date is already 8 March. Mixing up the two
  // calendars would show in the dated keys.
  const UtcTime evening = sys_days(year(2024) / 3 / 7) + 23h;
};

TEST_F(SchedulesTest, ADailyResourceStartsAnewAtMidnight) {
  {
    Game game(folder, evening);
    game.inventory->AddQuantity("chest", 1);
    game.inventory->AddQuantity("chest_bonus", 4);
    game.inventory->AddQuantity("week", 2);
    game.inventory->AddQuantity("ever", 5);
    // The plain key stays at zero because the amount is kept under a key with the period's date.
    EXPECT_EQ(game.inventory->GetQuantity("chest"), 0);
    EXPECT_EQ(game.inventory->GetQuantity("chest_2024-03-07"), 1);
    EXPECT_EQ(game.inventory->GetQuantity("week_2024-10"), 2);
    EXPECT_EQ(game.periodic->GetQuantity("ever"), 5);
    // Local midnight on 8 March is 03:00 UTC.
    EXPECT_EQ(game.periodic->GetPeriodEndTimestamp("chest"),
              ADateService::GetTimestampMillisecondsForDateUtc(sys_days(year(2024) / 3 / 8) + 3h));
    EXPECT_FALSE(game.IsValid("canOpen"));
    game.Pass(59min);
    EXPECT_FALSE(game.IsValid("canOpen"));
    game.Pass(1min);
    EXPECT_TRUE(game.IsValid("canOpen"));
    game.inventory->AddQuantity("chest", 1);  // requirements follow the new day's resource
    EXPECT_FALSE(game.IsValid("canOpen"));
    EXPECT_EQ(game.periodic->GetQuantity("chest"), 1);
    game.store->Save();
  }
  // It is now 01:00 on 9 March. The amounts of 7 March are gone, but chest of 8 March is still
  // there, one day after its period. The UTC week is still 10, and ever has no date in its key.
  Game game(folder, evening + 26h);
  std::vector<std::string> ids;
  for (const ResourceItem& item : game.inventory->Inventory()) {
    if (item.quantity != 0 && item.resourceId != ScheduledResetService::dayKey) ids.push_back(item.resourceId);
  }
  EXPECT_EQ(ids, (std::vector<std::string>{"freeSpins", "week_2024-10", "ever", "chest_2024-03-08"}));
}

TEST_F(SchedulesTest, ResourcesOfTheDayAreSetAtItsFirstStart) {
  const struct {
    std::chrono::hours later;
    // The local starts are 7 March 23:00 twice, 8 March 01:00, 7 March 03:00, 12 March 03:00 and 7
    // March 23:00. The fourth is one day behind the stored 8 March and resets nothing; the last is
    // five days behind 12 March and resets again.
    int found;
  } starts[] = {{0h, 3}, {0h, 0}, {2h, 3}, {-20h, 0}, {100h, 3}, {0h, 3}};
  for (const auto& start : starts) {
    Game game(folder, evening + start.later);
    EXPECT_EQ(game.inventory->GetQuantity("freeSpins"), start.found) << start.later.count();
    game.inventory->SetQuantity("freeSpins", 0);
    game.store->Save();
  }
}

TEST_F(SchedulesTest, AClockThatWasADayAheadForgetsNothingOfToday) {
  const struct {
    std::chrono::hours later;
    // The starts alternate between 7 and 8 March. Each day's chest is opened once and must be
    // found again on the second visit, so neither the step ahead nor the step back may drop the
    // other day's count.
    int opened;
  } starts[] = {{0h, 0}, {24h, 0}, {0h, 1}, {24h, 1}};
  for (const auto& start : starts) {
    Game game(folder, evening + start.later);
    EXPECT_EQ(game.periodic->GetQuantity("chest"), start.opened) << start.later.count();
    if (start.opened == 0) game.inventory->AddQuantity("chest", 1);
    game.store->Save();
  }
}

TEST_F(SchedulesTest, OffersAreLiveWhileAllHoldsThatIsAttachedToThem) {
  Game game(folder, evening - 6h);
  const auto [id, validity] = game.scheduler->AggregateWithSchedule("OFFER", "summer", "");
  EXPECT_EQ(id, "schedule_group_summer");
  const auto isLive = [&, id = id] { return game.scheduler->GetRequirementValidity("OFFER", "summer", id).IsValid; };
  EXPECT_FALSE(isLive());
  game.inventory->AddQuantity("gold", 1);
  // There is gold now, but it is 17:00 and the schedule opens at 18:00.
  EXPECT_FALSE(isLive());
  game.Pass(1h);
  EXPECT_TRUE(isLive());
  // At 20:00 sharp the two hours are over, so the end doesn't belong to the window.
  game.Pass(2h);
  EXPECT_FALSE(isLive());
  game.Pass(22h);
  EXPECT_TRUE(isLive());
  // The requirement rich holds here, since there is gold. The disabled row still makes the offer
  // not scheduled, and ignoring the schedule leaves rich to decide alone.
  EXPECT_EQ(game.scheduler->AggregateWithSchedule("OFFER", "winter", "rich").first, "not_scheduled");
  EXPECT_TRUE(game.scheduler->AggregateWithSchedule("OFFER", "winter", "rich", true).second.IsValid);
}

TEST_F(SchedulesTest, AnswersFollowAClockThatIsSet) {
  Game game(folder, evening - 6h);
  const std::string summer = game.scheduler->AggregateWithSchedule("OFFER", "summer", "").first;
  game.inventory->AddQuantity("gold", 1);
  game.inventory->AddQuantity("chest", 1);
  // The clock changes while the app is out of focus, as when a player leaves to set it, so answers
  // must be renewed on return.
  const auto setClock = [&](std::chrono::hours by) {
    game.test.app.SetFocus(false);
    game.clock.SetUtcNow(game.clock.UtcNow() + by);
    game.test.app.SetFocus(true);
  };
  setClock(1h);
  EXPECT_TRUE(game.IsValid(summer));
  EXPECT_FALSE(game.IsValid("canOpen"));
  setClock(24h);
  EXPECT_TRUE(game.IsValid(summer));
  EXPECT_TRUE(game.IsValid("canOpen"));
  // From 18:00 back to 17:00 on the second day, which is before the window opens.
  setClock(-1h);
  EXPECT_FALSE(game.IsValid(summer));
}

}  // namespace
}  // namespace vantor
