/*
 * Plays runs and raises feature events on the bus of a small game, then compares the texts of what
 * analytics sent. BridgeGame sets up the services and SentEvents; Take() hands over the events
 * since the last call and empties the list, so each comparison also shows that nothing else was
 * sent in between. Parameters that the texts leave out, such as times_played, are read from
 * events.last. Games built one after another on the same folder stand for restarts of the program,
 * with Quit() ending one before the next begins.
 */
#include "analytics/game/AnalyticsBridgeService.h"

#include <gtest/gtest.h>

#include "analytics/game/AnalyticsKeys.h"
#include "analytics/game/ConversionEventsService.h"
#include "analytics/game/Testing.h"
#include "analytics/performance/GamePerformanceTracker.h"
#include "engine/system/Testing.h"
#include "inventory/requirements/GamePlayCountersService.h"
#include "inventory/requirements/RequirementsService.h"
#include "loadout/equipment/Testing.h"
#include "loadout/upgrades/AnalyticsElementEvents.h"
#include "meta/equipment/EquipmentPageView.h"
#include "progress/missions/AnalyticsMissionEvents.h"
#include "progress/missions/AnalyticsTournamentUpdateEvent.h"
#include "run/train/EntityEnergy.h"
#include "screens/endgame/ReviveGameSubPage.h"
#include "screens/hud/CastAbilityButton.h"
#include "screens/upgrade/UpgradeButton.h"
#include "screens/upgrade/UpgradeButtons.h"
#include "session/tracker/Testing.h"
#include "shop/ads/AdsService.h"
#include "ui/buttons/AnalyticsScreenEvents.h"
#include "world/gameplay/PlayerStateService.h"

namespace vantor {
namespace {

using Texts = std::vector<std::string>;

// Two pieces of gear in three slots. Resources aren't tracked.
constexpr const char* kDocument = R"({"equipment": {
  "initial": {"items": [{"id": "cat", "rarityId": "common"}, {"id": "nell", "rarityId": "rare"}], "slots": []},
  "levels": [{"index": 1}, {"index": 2}, {"index": 3}],
  "categories": [{"id": "pet", "currencyId": "treats"}, {"id": "driver", "currencyId": "gems"},
                 {"id": "hat", "currencyId": "gems"}],
  "upgradePrices": [{"categoryId": "pet", "prices": [{"trainParts": 100, "upgradeMaterial": 5}, {"trainParts": 9}]},
                    {"categoryId": "driver", "prices": [{"trainParts": 900}, {"trainParts": 900}]},
                    {"categoryId": "hat", "prices": [{"trainParts": 1}]}],
  "slots": [{"id": "pet", "categoryId": "pet", "priority": 2}, {"id": "driver", "categoryId": "driver", "priority": 1},
            {"id": "hat", "categoryId": "hat", "priority": 3, "emptyAllowed": true}],
  "rarities": [{"id": "common", "order": 0}, {"id": "rare", "order": 1}],
  "items": [
    {"id": "cat", "categoryId": "pet", "weight": 1, "rarities": [{"rarityId": "common", "basePower": 20.4}]},
    {"id": "dog", "categoryId": "pet", "rarities": [{"rarityId": "rare"}]},
    {"id": "nell", "categoryId": "driver", "weight": 1, "rarities": [{"rarityId": "rare", "basePower": 300.4}]}]},
  "economy": {"currencies": [{"id": "treats"}, {"id": "gems"}, {"id": "trainParts"}]},
  "resources_catalogue": {"resourceCategories": [{"id": "default", "trackingEnabled": false}]}})";

// The members are built after EquipmentGame and before the constructor's body, so events is
// already there when the bridge is served.
struct BridgeGame : EquipmentGame {
  explicit BridgeGame(const std::filesystem::path& folder) : EquipmentGame(folder, kDocument) {
    Serve<GamePerformanceTracker>(test);
    bridge = Serve<AnalyticsBridgeService>(test);
    ServicesManagerEvents::InvokeOnServicesInitialized();
    events.Take();
  }
  // Raises the events of a run in the order the bridge needs: progress before the end that reports
  // it, granular progression last. The in-game flag stays set afterwards.
  void PlayRun(bool victory) {
    bridge->SetIsIngame(true);
    bus->Raise<AnalyticsStartGameEvent>();
    bridge->SetCurrentStageProgress(45.67f);
    bus->Raise(AnalyticsEndGameEvent{victory, 61.5f});
    bus->Raise<AnalyticsGranularProgressionEvent>();
  }

  SentEvents events;
  engine::Ref<AnalyticsBridgeService> bridge;
};

class BridgeTest : public testing::Test {
 protected:
  engine::TestFolder folder;
};

// Goes the whole way from the bus over the bridge to GamePerformanceTracker: the page's name must
// turn up in the file that is read after Quit().
TEST_F(BridgeTest, FramesCountForTheScreenThatIsThere) {
  BridgeGame game(folder);
  game.bus->Raise(AnalyticsPerformanceContextChangeEvent{"EquipmentPage"});
  game.test.Seconds(5);
  game.test.app.Quit();
  const std::string measured = GetService<DataCacheLocal>()->GetStringFromFile("game_performance_local");
  EXPECT_NE(measured.find("EquipmentPage"), std::string::npos) << measured;
}

// The whole list is compared, so the order of the events and of their parameters counts too.
// Upgrades shown or chosen and the revive send nothing by themselves; they turn up in later
// events.
TEST_F(BridgeTest, ARunIsToldStepByStep) {
  BridgeGame game(folder);
  game.bridge->SetIsIngame(true);
  game.bus->Raise<AnalyticsStartGameEvent>();
  EXPECT_EQ(game.events.Take(),
            Texts({"start_game attack_level=0 health_level=0 progression_type=level_based progression_name=level "
                   "level_id=0 stage_id=1 world_id=0 slot_level=[1,1,1]"}));
  EXPECT_EQ(game.events.last["times_played"], "0");
  // The gear's basePower of 20.4 and 300.4 makes 320.8, told as 321; rounding each first would
  // give 320.
  EXPECT_EQ(game.events.last["total_power_level"], "321");
  EXPECT_EQ(game.events.last["power_level_breakdown"], "[321,0,0]");

  game.bus->Raise(AnalyticsShowUpgradesEvent{{"kettle", "mop", "tea"}});
  game.bus->Raise(AnalyticsChoseUpgradeEvent{{"kettle"}});
  game.bridge->SetCurrentStageProgress(45.67f);
  game.bus->Raise(AnalyticsAbilityUsedEvent{3, 1.5f, "kettle", {"kettle", "mop"}});
  game.bus->Raise(AnalyticsAbilityUsedEvent{3, 1, "mop", {"kettle", "mop"}});
  // The same upgrade again isn't merged with the first: the end tells kettle;kettle.
  game.bus->Raise(AnalyticsChoseUpgradeEvent{{"kettle"}});
  game.bus->Raise<AnalyticsManaCapReachedEvent>();
  game.bus->Raise(RewardedButtonPressedAnalyticsEvent{"reroll", "Reroll"});
  game.bus->Raise<AnalyticsReviveEvent>();
  game.bridge->UpdateMana(7);
  game.bus->Raise(AnalyticsEndGameEvent{true, 61.5f});
  game.bus->Raise<AnalyticsGranularProgressionEvent>();  // nothing for the first stage
  EXPECT_EQ(
      game.events.Take(),
      Texts({"ability_used cost_value=-3 resource_balance=1.5 abilities_selected=kettle abilities_available=kettle;mop "
             "pct_progression=45.6",
             "ability_used cost_value=-3 resource_balance=1 abilities_selected=mop abilities_available=kettle;mop "
             "pct_progression=45.6",
             "mana_cap_reached pct_progression=45.6",
             "rv_button_pressed upgrades_offered=kettle;mop;tea level_id=0 stage_id=1 world_id=0 "
             "rv_placement_name=reroll source=Reroll pct_progression=45.6",
             "end_game attack_level=0 health_level=0 abilities_counts=1;1 upgrades_chosen=kettle;kettle "
             "resurrection=True upgrades_offered=kettle;mop;tea level_id=0 stage_id=1 world_id=0 status=COMPLETE "
             "pct_progression=45.6 race_timer=61.5 mana_left=7 slot_level=[1,1,1]",
             "inventory_update source=items category=pet item_selected=[common_cat] item_available=[common_cat] "
             "status=COMPLETE",
             "inventory_update source=items category=driver item_selected=[rare_nell] item_available=[rare_nell] "
             "status=COMPLETE",
             "inventory_update source=items category=hat item_selected=Empty item_available=Empty status=COMPLETE"}));
  // The start told 0 and the end tells 1: the attempt is counted in between.
  EXPECT_EQ(game.events.last["times_played"], "1");
}

TEST_F(BridgeTest, EachFeatureIsTold) {
  BridgeGame game(folder);
  const auto told = [&](const Texts& expected) { EXPECT_EQ(game.events.Take(), expected); };

  // Chapter 1 and stage 1 appear in the events below as world_id=1 and stage_id=2, since stages
  // are told from one and worlds from zero.
  game.stages->SetCurrentChapter(1);
  game.stages->SetCurrentStage(1);
  game.bus->Raise(AnalyticsElementUpgradedEvent{"kettle", "upgrade", 2, "level", "", "kettle", {"kettle", "mop"}});
  told(
      {"element_upgraded upgrade_type=level_up category=none type=upgrade level=2 element_name=kettle source=level "
       "level_id=2 stage_id=2 world_id=1 upgrades_chosen=kettle upgrades_offered=kettle;mop"});
  game.bus->Raise(AnalyticsElementUnlockedEvent{"kettle"});
  told({"element_unlocked element_name=kettle stage_id=2 world_id=1 level_id=2"});
  game.bus->Raise(AnalyticsMissionStartEvent{{.id = "play2", .type = "PlayXStages"}, 3});
  told({"mission_start mission_id=play2 index_id=3 mission_type=PlayXStages level_id=2 world_id=1"});
  game.bus->Raise(AnalyticsTournamentUpdateEvent::CreateMissionStart(*game.missions, "daily_mission", 5, "Win."));
  told(
      {"tournament_update tournament_id=regular_04/03/2024 step_name=start status=NULL mission_start=07/03/2024 "
       "mission_end=08/03/2024 duration=24 mission_type=daily_mission mission_name=daily_mission_5 "
       "mission_id=daily_mission_5_07/03/2024 rewards_values=5 description=Win. mission_goal=5"});

  // Train parts aren't asked for; of the other materials the pet needs some.
  game.bus->Raise<AnalyticsEquipmentOpenedEvent>();
  told({"upgrade_available level=[1] element_name=[driver]"});
  // Exactly the upgradeMaterial of the pet's first price, which is paid in treats, the currency of
  // its category.
  game.currencies->Add(CurrencyKey("treats"), 5);
  // 100 and 9, the train parts of both price steps, so that the pet can later go from level 1 to 3
  // in one go.
  game.currencies->Add(CurrencyKeys::trainParts, 109);
  game.events.Take();
  game.bus->Raise<AnalyticsEquipmentOpenedEvent>();
  told({"upgrade_available level=[1,1] element_name=[pet,driver]"});

  const auto dog = game.equipment->CreateItem("dog", "rare");
  dog->MarkAsPersistent();
  told({"element_received element_name=rare_dog type=pet category=pet level=1 level_id=2 stage_id=2 world_id=1"});
  // The type is the rarity here, while in element_received above it was the category.
  game.Find("cat")->Slot()->TryEquip(*dog);
  told({"element_equipped element_name=rare_dog type=rare level=1 stage_id=2 world_id=1 category=pet level_id=2"});
  // Climbs two levels and is told once, with the last level reached; element_name is pet and not
  // rare_dog.
  EXPECT_TRUE(dog->TryUpgradeWhilePossible());
  Texts upgrade = game.events.Take();
  std::erase_if(upgrade, [](const std::string& event) { return !event.starts_with("element_"); });
  EXPECT_EQ(upgrade, Texts({"element_upgraded upgrade_type=level_up category=pet type=rare level=3 element_name=pet "
                            "source=equipment level_id=2 stage_id=2 world_id=1"}));
  game.bus->Raise<AnalyticsEquipmentOpenedEvent>();  // the pet can't get better
  told({"upgrade_available level=[1] element_name=[driver]"});
  game.bus->Raise(AnalyticsDuplicateEquipmentRewardClaimedEvent{"rare_dog"});
  told({"duplicate_reward element_name=rare_dog"});
}

TEST_F(BridgeTest, WhatIsCountedLastsAndIsToldOnce) {
  const auto names = [](const Texts& events) {
    std::string all;
    for (const std::string& event : events) {
      // Inventory events come once per slot and would only lengthen the expected text. An event
      // without parameters has no space, and substr then takes all of it.
      if (!event.starts_with("inventory")) all += event.substr(0, event.find(' ')) + ";";
    }
    return all;
  };
  // The second round opens the same folder again and plays the same stage: attempts go on from 1
  // to 2, but the granular progression already told stays silent.
  for (const bool isSecondStart : {false, true}) {
    BridgeGame game(folder);
    game.stages->SetCurrentChapter(1);
    game.stages->SetCurrentStage(1);
    game.PlayRun(false);
    EXPECT_EQ(names(game.events.Take()),
              isSecondStart ? "start_game;end_game;" : "start_game;end_game;granular_progression;");
    EXPECT_EQ(game.events.last["times_played"], isSecondStart ? "2" : "1");
    game.test.app.Quit();
  }
  BridgeGame game(folder);
  // Another chapter begins its attempts anew, so one run here gives 1, not 3.
  game.stages->SetCurrentChapter(3);
  game.PlayRun(true);
  EXPECT_EQ(game.events.Take().back(), "granular_progression step_id=600");
  EXPECT_EQ(game.events.last["times_played"], "1");
  // Three changes of chapter, one event: the end of the content is told once.
  for (const int chapter : {10, 11, 12}) game.bus->Raise(OnChapterChangedEvent{chapter});
  EXPECT_EQ(game.events.Take(), Texts({"content_completed"}));
}

TEST_F(BridgeTest, AdsAreToldOfTheRunWhileThereIsOne) {
  BridgeGame game(folder);
  const auto progress = [&] {
    // The 3 stands for a value that is in the context beforehand. During a run the bridge
    // overwrites it, otherwise it must come through untouched.
    AnalyticsContext context = {{"pct_progression", 3}};
    IAdContext::AddTo(context);
    return context["pct_progression"].value();
  };
  EXPECT_EQ(progress(), "3");
  game.bridge->SetIsIngame(true);
  // Rounding would turn 0.09 into 0.1 and 99.99 into 100; cutting to tenths gives 0 and 99.9.
  for (const auto& [percent, text] :
       {std::pair(0.0f, "0"), {0.09f, "0"}, {45.67f, "45.6"}, {99.99f, "99.9"}, {100.0f, "100"}}) {
    game.bridge->SetCurrentStageProgress(percent);
    EXPECT_EQ(progress(), text);
  }
  game.bridge->SetIsIngame(false);
  EXPECT_EQ(progress(), "3");
}

TEST_F(BridgeTest, PlayedTimeIsMarkedOnceHoweverOftenItStartsAgain) {
  const auto play = [&](int before, double seconds) {
    {
      // A first game only writes the count and quits, so that the second finds it in the folder
      // like a player's saved progress.
      ProgressGame game(folder);
      game.inventory->SetQuantity(AnalyticsKeys::AdjustEventTimer, before);
      game.test.app.Quit();
    }
    BridgeGame game(folder);
    ServeSession(game.test);
    Serve<GamePlayCountersService>(game.test);
    Serve<RequirementsService>(game.test);
    Serve<AdsService>(game.test);
    for (CustomConversionEvent& event : ConversionEventsConfig::Instance()->CustomEvents) event.AndroidKey = "token";
    Serve<ConversionEventsService>(game.test);
    std::string marks;
    GetService<AnalyticsService>()->OnConversionEvent.Add(
        [&](const engine::Ptr<ConversionEvent>& event) { marks += ", " + event->EventName(); });
    // Starts the bridge a second time. With two timers 897 would grow by 4 in 2.5 seconds and not
    // by 2.
    game.bridge->ResetService();
    game.test.Await(game.bridge->AsyncInit());
    game.test.Seconds(seconds);
    return std::to_string(game.inventory->GetQuantity(AnalyticsKeys::AdjustEventTimer)) + marks;
  };
  EXPECT_EQ(play(897, 2.5), "899");
  // Five ticks lead to 903 and pass 900, which is 15 times 60; the mark comes once.
  EXPECT_EQ(play(898, 5.5), "903, played_15min");
  // Counting ends at 3600, the full hour: one of five seconds is added, then no more.
  EXPECT_EQ(play(3599, 5), "3600, played_60min");
  EXPECT_EQ(play(3600, 5), "3600");
}

TEST_F(BridgeTest, PlayedTimeIsThatOfThePlayerWhoIsThere) {
  BridgeGame game(folder);
  const auto restartWith = [&](int seconds) {
    game.bridge->ResetService();
    // Set between reset and start, as if another player's inventory had been loaded.
    game.inventory->SetQuantity(AnalyticsKeys::AdjustEventTimer, seconds);
    game.test.Await(game.bridge->AsyncInit());
    game.test.Seconds(5.5);
    return game.inventory->GetQuantity(AnalyticsKeys::AdjustEventTimer) - seconds;
  };
  // Only 3 of the 5 ticks count, as 3597 and 3 make 3600.
  EXPECT_EQ(restartWith(3597), 3);
  // Reaching 3600 for one player must not end the timer for the next. It runs on out of step with
  // the restarts, so 5.5 seconds hold five or six ticks, hence the tolerance of 1.
  EXPECT_NEAR(restartWith(10), 5, 1);
  EXPECT_NEAR(restartWith(200), 5, 1);
}

}  // namespace
}  // namespace vantor
