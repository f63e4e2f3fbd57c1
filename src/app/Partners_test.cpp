// What the makers and their partners hear of a run.
#include <regex>

#include "analytics/game/Testing.h"
#include "analytics/partners/AdjustAnalyticsConfig.h"
#include "analytics/partners/AdjustProvider.h"
#include "analytics/partners/Testing.h"
#include "app/Testing.h"
#include "core/values/StringExtensions.h"
#include "framework/events/EventDispatcherService.h"
#include "framework/startup/ServicesInitializerSettings.h"
#include "loadout/upgrades/UpgradePopupConfig.h"
#include "screens/upgrade/UpgradeButton.h"
#include "screens/upgrade/UpgradeButtons.h"
#include "shop/purchases/IAPService.h"
#include "ui/views/UIService.h"

namespace vantor {
namespace {

using Texts = std::vector<std::string>;

// The names under which the services are registered; the fixture adds them to those that the game
// starts anyway.
constexpr const char* kPartners[] = {
    "Zelkor.Analytics.AdjustProvider",     "Zelkor.Analytics.AdjustUserIdLinker",
    "Zelkor.FirebaseInitializerService",   "Zelkor.Analytics.FirebaseProvider",
    "Zelkor.Analytics.CrashlyticsService", "Zelkor.Analytics.GameAnalyticsProvider",
};

// The game with all the partners that it could have, and a first stage that is over soon.
class PartnersTest : public PlayedGame {
 protected:
  // The stage, the services and the app token have to be set before Start(), which reads them. The
  // stage is cut down to two pools of tiles, so that the train soon arrives.
  PartnersTest() {
    config->level_design.stages[0].stagePools = {"tiles/Start", "tiles/Station"};
    auto& services = ServicesInitializerSettings::Instance()->registeredServices;
    services.insert(services.end(), std::begin(kPartners), std::end(kPartners));
    AdjustAnalyticsConfig::Instance()->AdjustAppTokenAndroid = "app";
    Start();
    Await([] { return ServicesManager::Instance().IsInitialized(); }, "the services");
    // Made only now, as it needs the running services. What they send while they start isn't in
    // it, but the start of the run is, since the ability button is awaited afterwards.
    events.emplace();
    AwaitElement("AbilityButton");
  }

  // These members are initialized before the body of the constructor runs, so the recorders are in
  // use before the partners start and hear everything from the beginning.
  const engine::Ptr<RecordedAdjust> adjust = UseSdk<IAdjustSdk, RecordedAdjust>();
  const engine::Ptr<RecordedFirebase> firebase = UseSdk<IFirebaseSdk, RecordedFirebase>();
  const engine::Ptr<RecordedCrashlytics> crashlytics = UseSdk<ICrashlyticsSdk, RecordedCrashlytics>();
  const engine::Ptr<RecordedGameAnalytics> gameAnalytics = UseSdk<IGameAnalyticsSdk, RecordedGameAnalytics>();
  std::optional<SentEvents> events;
};

// Of the game's own events; others come from the screens, the ads and the start. What the fight decides is left out.
std::string TellRun(const Texts& events) {
  // The whole text has to match, and the names are only beginnings: element lets element_upgraded
  // through, ability lets ability_used through.
  static const std::regex kOwn("(start_game|end_game|inventory_update|element|ability|rv_button).*");
  // Only the value goes, the name stays: " mana_left=3.5" becomes " mana_left". So the test still
  // notices when a parameter is missing.
  static const std::regex kByChance(" (resource_balance|pct_progression|race_timer|mana_left)=[0-9.]+");
  std::string told;
  for (const std::string& event : events) {
    if (std::regex_match(event, kOwn)) told += std::regex_replace(event, kByChance, " $1") + "\n";
  }
  return told;
}

TEST_F(PartnersTest, ARunIsToldFromItsBeginningToItsEnd) {
  std::string offered, chosen;
  // Which perks are offered is left to chance, so both lists are noted from the events and put
  // into the expected text below.
  const auto noteOffer = [&](const AnalyticsShowUpgradesEvent& event) { offered = Joined(event.upgrades, ";"); };
  const auto noteChoice = [&](const AnalyticsChoseUpgradeEvent& event) { chosen = Joined(event.upgrades, ";"); };
  Get<EventDispatcherService>()->AddListener<AnalyticsShowUpgradesEvent>(noteOffer);
  Get<EventDispatcherService>()->AddListener<AnalyticsChoseUpgradeEvent>(noteChoice);
  // Nothing may end the run before the ability and the perk have been used.
  Train()->SetParameter(EntityParameters::INDESTRUCTIBLE, 1);
  Tap("AbilityButton");
  // Asks for the choice directly instead of waiting until the train has earned a level.
  Get<UIService>()->EnqueuePopup(engine::New<UpgradePopupConfig>(Texts({"perk"})));
  AwaitElement("PerkUpgradeButton");
  test.Seconds(1.5);
  Tap("PerkUpgradeButton");
  test.Seconds(1.5);
  // Now the train has to fall, so that the spare one is offered.
  Train()->SetParameter(EntityParameters::INDESTRUCTIBLE, 0);
  Train()->SetParameter(EntityParameters::CURRENT_HEALTH, -1000);  // the perk may add some
  AwaitElement("SpareTrain");
  test.Seconds(1);
  Tap("SpareTrain");
  SeeAd();
  // There is no train for a while after the ad, and the next line needs one.
  Await([] { return Train() != nullptr; }, "the spare train");
  // The spare train must arrive, or the second end_game would say FAIL again.
  Train()->SetParameter(EntityParameters::INDESTRUCTIBLE, 1);
  Await([] { return Shows("All delivered!"); }, "the end");

  // Expected twice: the spare train begins with the same start_game as the first one.
  const std::string start =
      "start_game attack_level=0 health_level=0 progression_type=level_based progression_name=level level_id=0 "
      "stage_id=1 world_id=0 slot_level=[1,1,1,1,1]\n";
  // Five lines follow each end_game, one for each category, and differ between the two endings
  // only in their status. An empty place is told as Empty, not left out.
  const auto gear = [](const std::string& status) {
    std::string told;
    for (const char* items :
         {"locomotive item_selected=[common_bluebell] item_available=[common_bluebell]",
          "driver item_selected=[common_nell] item_available=[common_nell]",
          "melee item_selected=Empty item_available=Empty", "utility item_selected=Empty item_available=Empty",
          "escort item_selected=Empty item_available=Empty"}) {
      told += "inventory_update source=items category=" + std::string(items) + " status=" + status + "\n";
    }
    return told;
  };
  const std::string place = " level_id=0 stage_id=1 world_id=0";
  const std::string rest = " pct_progression race_timer mana_left slot_level=[1,1,1,1,1]\n";
  // One text for the whole run, so the order is checked as well: start, ability, perk, defeat with
  // its gear, the button for the ad, then the second start and the victory. The last end_game
  // names no upgrades, and its resurrection is True.
  EXPECT_EQ(TellRun(events->Take()),
            start +
                "ability_used cost_value=-3 resource_balance abilities_selected=fullWhistle "
                "abilities_available=fullWhistle pct_progression\n"
                "element_upgraded upgrade_type=level_up category=none type=upgrade level=1 element_name=" +
                chosen + " source=level" + place + " upgrades_chosen=" + chosen + " upgrades_offered=" + offered +
                " pct_progression\n"
                "end_game attack_level=0 health_level=0 upgrades_chosen=" +
                chosen + " resurrection=False upgrades_offered=" + offered + place + " status=FAIL" + rest +
                gear("FAIL") + "rv_button_pressed upgrades_offered=" + offered + place +
                " rv_placement_name=revive source=Revive pct_progression\n" + start +
                "end_game attack_level=0 health_level=0 resurrection=True" + place + " status=COMPLETE" + rest +
                gear("COMPLETE"));

  // Each partner has heard it in his own way.
  const auto count = [](const Texts& calls, std::string_view begin) {
    // Compares only how a call begins, as the rest holds values that change from run to run.
    return std::ranges::count_if(calls, [&](const std::string& call) { return call.starts_with(begin); });
  };
  const Texts heard = firebase->Take();
  // Two endings, the defeat and the victory, so each partner that is asked has to have heard two.
  EXPECT_EQ(count(heard, "end_game value=1 attack_level=0 "), 2);
  EXPECT_GT(count(heard, "mission_start value=1 mission_id="), 0) << "from the start of the services";
  EXPECT_EQ(count(gameAnalytics->Take(), "end_game 1"), 2);
  EXPECT_EQ(count(crashlytics->Take(), "exception"), 0);
  EXPECT_EQ(count(adjust->Take(), "start app"), 1);
  // What a service depends on is started before it. With the provider in this list, it is there
  // before the IAPService can report a payment.
  const auto first = Get<IAPService>()->GetDependencyClasses();
  EXPECT_EQ(std::ranges::count(first, &engine::TypeInfoOf<AdjustProvider>()), 1) << "hears of the first purchase, too";
  EXPECT_EQ(events->last["adid"], "adid-1");
}

}  // namespace
}  // namespace vantor
