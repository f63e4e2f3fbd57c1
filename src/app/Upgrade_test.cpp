/*
 * Plays the popup in which cards are chosen during a run: what is offered, what a card says, how
 * another offer is had for free or for an ad, and how the run goes on. Tests queue a popup with a
 * list of boxes, wait for its cards and choose, after which AwaitRun sees the pause end. The
 * fixture puts its own ads in place of the game's, so a test decides when an ad is ready and how
 * it ends. Tests that need other boxes or numbers change the config in use before they queue the
 * popup.
 */
#include <set>

#include "app/Testing.h"
#include "configuration/game/GameConfigService.h"
#include "engine/interface/Label.h"
#include "entities/simulation/SimulationService.h"
#include "loadout/items/LoadoutProgression.h"
#include "loadout/upgrades/UpgradePopupConfig.h"
#include "loadout/upgrades/UpgradeService.h"
#include "player/saves/GameProgressionService.h"
#include "run/train/WagonSpawnerView.h"
#include "screens/upgrade/UpgradeButton.h"
#include "screens/upgrade/UpgradeButtons.h"
#include "ui/components/ButtonView.h"
#include "ui/views/UIService.h"

namespace vantor {
namespace {

using namespace engine;

// Level-ups in a player's first run.
class UpgradePopupTest : public PlayedGame {
 protected:
  UpgradePopupTest() {
    Start();
    AwaitElement("AbilityButton");
    // Noted before the next line replaces them, so that a test can put the game's own ads back.
    gamesOwn = IRewardedAds::Current();
    IRewardedAds::Use(ads);
    config = Ptr(const_cast<GameConfigDTO*>(&Get<GameConfigService>()->GameConfig()));  // the one in use
    // A defeat would otherwise cut in while the tests let time pass.
    Train()->SetParameter(EntityParameters::INDESTRUCTIBLE, 1);
  }

  void Ask(std::vector<std::string> boxes) {
    Get<UIService>()->EnqueuePopup(New<UpgradePopupConfig>(std::move(boxes)));
    Await([&] { return CardCount() > 0 && IsPaused(); }, "cards");
    // The cards appear one after another, so the first one found doesn't mean that all can be
    // tapped.
    test.Seconds(1.5);
  }
  static size_t CardCount() { return SceneWorld::Current().FindAll<UpgradeButton>().size(); }
  static bool IsPaused() { return Get<SimulationService>()->IsPaused(); }
  void AwaitRun() {
    Await([] { return !IsPaused() && HasElement("Pause"); }, "the run");
  }
  // Names in the order of the cards, each followed by a semicolon. Two offers with the same cards
  // in another order therefore count as different.
  std::string Offer() {
    std::string names;
    for (const auto& card : SceneWorld::Current().FindAll<UpgradeButton>()) names += card->NameLabel()->Text() + ";";
    return names;
  }
  const Ptr<TestAds> ads = New<TestAds>();
  Ptr<IRewardedAds> gamesOwn;
};

TEST_F(UpgradePopupTest, AWagonIsCoupledOnOnce) {
  const auto& wagons = Find<WagonSpawnerView>().Wagons();
  ASSERT_EQ(wagons.size(), 2u);
  Ask({"wagon"});
  EXPECT_EQ(CardCount(), 3u);
  TakePicture("upgrade_wagons");
  const auto card = SceneWorld::Current().FindFirst<UpgradeButton>();
  card->ButtonView()->Click();
  card->ButtonView()->Click();  // too quick
  AwaitRun();
  test.Seconds(1);
  int levels = 0;
  for (const WagonConfigDTO& wagon : config->combat.wagons)
    levels += Get<UpgradeService>()->GetEntityLevel(wagon.id).current;
  // The two that the train had and the one just chosen. A fourth would come from the second click.
  EXPECT_EQ(levels, 3);
}

TEST_F(UpgradePopupTest, AnotherOfferIsFreeOnceAndThenForAnAd) {
  // Collects what analytics is told about each offer. The set at the end drops repetitions, so it
  // holds the first offer, the free one and the one for the ad.
  std::vector<std::vector<std::string>> told;
  const auto note = [&](const AnalyticsShowUpgradesEvent& offer) { told.push_back(offer.upgrades); };
  Get<EventDispatcherService>()->AddListener<AnalyticsShowUpgradesEvent>(note);
  Ask({"perk"});
  const std::string first = Offer();
  // With the free exchange used up and no ad ready, neither button may be shown.
  ads->isReady = false;
  Tap("Free");
  test.Seconds(1.5);
  EXPECT_NE(Offer(), first);
  EXPECT_FALSE(HasElement("Free"));
  EXPECT_FALSE(HasElement("Ad"));
  ads->isReady = true;
  // The popup is already open, so it has to learn from this event that an ad can now be offered.
  ads->OnAdLoaded.Raise();
  test.Seconds(0.6);
  const std::string second = Offer();
  Tap("Ad");
  // A failed ad leaves the cards as they are, and the button stays for another try.
  ads->ad->SetResult(AD_STATUS::FAILED);
  test.Seconds(1.5);
  EXPECT_EQ(Offer(), second);
  Tap("Ad");
  ads->ad->SetResult(AD_STATUS::SUCCEEDED);
  test.Seconds(0.2);  // the last card hasn't come yet
  EXPECT_NE(Offer(), second);
  EXPECT_EQ(std::set(told.begin(), told.end()).size(), 3u);
  Tap("PerkUpgradeButton");
  AwaitRun();
}

TEST_F(UpgradePopupTest, AnAdOfTheGameBringsAnotherOffer) {
  IRewardedAds::Use(gamesOwn);
  Ask({"perk"});
  Tap("Free");
  test.Seconds(1.5);
  const std::string offer = Offer();
  Tap("Ad");
  SeeAd();
  test.Seconds(1.5);
  EXPECT_NE(Offer(), offer);
}

// What an ability's card says, such as "Tea Break new *-- 5, 15 s".
std::string Read(const UpgradeButton& card) {
  const Transform& parts = *card.Transform().Find("Card");
  const auto isShown = [&](const std::string& path) { return parts.Find(path)->Owner().IsActive(); };
  const auto stat = [&](const std::string& path) {
    std::string text = parts.Find(path + "/Now")->Owner().Get<Label>()->Text();
    // The mark and the next value belong together: both are shown when the level changes the
    // number, as in "10 > 15", and neither otherwise.
    EXPECT_EQ(isShown(path + "/Mark"), isShown(path + "/Then"));
    if (isShown(path + "/Then")) text += " > " + parts.Find(path + "/Then")->Owner().Get<Label>()->Text();
    return text;
  };
  EXPECT_NE(isShown("New"), isShown("Better"));
  std::string text = card.NameLabel()->Text() + (isShown("New") ? " new " : " better ");
  for (const char* star : {"Stars/Star1", "Stars/Star2", "Stars/Star3", "Stars/Star4", "Stars/Star5"}) {
    // Hidden stars are left out, so the length tells the highest level and the asterisks the level
    // reached: "*--" is the first of three.
    if (isShown(star)) text += isShown(std::string(star) + "/On") ? "*" : "-";
  }
  return text + " " + stat("Stats/Cost") + ", " + stat("Stats/Wait");
}

TEST_F(UpgradePopupTest, CardsTellWhatALevelBrings) {
  config->combat.upgradeBoxes.push_back({"tricks", {"ability"}});
  // The whistle goes from level 1 to 2, so its cost reads "10 > 15". Both cooldowns round to 6, so
  // only "6s" is shown.
  auto& abilities = config->combat.abilities;
  abilities[0].cost = {10, 15, 20};
  abilities[0].cooldown = {6.04f, 6.01f};  // which reads the same
  abilities[3].cooldown = {12, 10};        // and isn't told for the last level
  // Two levels are there already, so the card offers the third and last. Its cooldowns end with
  // the second entry, so 10 stays.
  Get<UpgradeService>()->AddEntityLevel("fullSteam", 2, EUpgradeType::RoguelikeIngame);
  // Leaves just three abilities to offer, which makes the cards predictable. Their order doesn't
  // matter, as they are compared as a set.
  std::erase(config->combat.upgradesConfig[2].upgradesList, "teaBreak");
  Ask({"tricks"});
  std::set<std::string> cards;
  for (const auto& card : SceneWorld::Current().FindAll<UpgradeButton>()) cards.insert(Read(*card));
  EXPECT_EQ(cards, (std::set<std::string>{"Firework Box new *-- 4, 8s", "Full Steam better *** 4, 10s",
                                          "Full Whistle better **- 10 > 15, 6s"}));
  TakePicture("upgrade_tricks");
}

TEST_F(UpgradePopupTest, AnAdThatEndsAfterTheChoiceGivesNoSecondOne) {
  const auto levels = [] {
    int sum = 0;
    for (const auto& [id, item] : Get<GameProgressionService>()->GetProgression<LoadoutProgression>()->Items())
      sum += item.roguelikeIngameLevel;
    return sum;
  };
  Ask({"wagon"});
  Tap("Free");
  test.Seconds(1.5);
  Tap("Ad");
  // The choice is made while the ad is still running. Its success comes afterwards and must
  // neither bring new cards nor add to the one level gained.
  SceneWorld::Current().FindFirst<UpgradeButton>()->ButtonView()->Click();  // fingers can't reach it now
  ads->ad->SetResult(AD_STATUS::SUCCEEDED);
  AwaitRun();
  EXPECT_EQ(levels(), 1);
}

TEST_F(UpgradePopupTest, TheRunGoesOnWhenNoCardCanBeShown) {
  for (LoadoutsConfigDTO& loadout : config->combat.loadouts) {
    // No button has this id, so the box of perks can't show a card, and the popup has to move on
    // to the wagons.
    if (loadout.id == "perks") loadout.upgradeButtonId = "nowhere";
  }
  Get<UIService>()->EnqueuePopup(New<UpgradePopupConfig>(std::vector<std::string>{"perk", "wagon"}));
  AwaitElement("WagonUpgradeButton");
  test.Seconds(1.2);
  Tap("WagonUpgradeButton");
  AwaitRun();
  EXPECT_TRUE(test.Logged("nowhere", LogKind::Error));
  test.log.clear();
}

TEST_F(UpgradePopupTest, BoxesComeOneAfterAnotherAndEmptyOnesNever) {
  // Three more levels leave none of the abilities anything to gain, so their box is empty. With
  // "nowhere" being no box at all, only perks and wagons remain of the four asked for.
  for (const auto& id : {"fullWhistle", "fireworkBox", "teaBreak", "fullSteam"}) {
    Get<UpgradeService>()->AddEntityLevel(id, 3, EUpgradeType::RoguelikeIngame);
  }
  config->combat.upgradeBoxes.push_back({"tricks", {"ability"}});
  Ask({"perk", "nowhere", "tricks", "wagon"});
  TakePicture("upgrade_perks");
  Tap("PerkUpgradeButton");
  AwaitElement("WagonUpgradeButton");
  test.Seconds(1.2);
  Tap("WagonUpgradeButton");
  AwaitRun();

  // Nothing to choose from: the run goes on.
  Get<UIService>()->EnqueuePopup(New<UpgradePopupConfig>(std::vector<std::string>{"tricks"}));
  test.Seconds(1);
  EXPECT_FALSE(IsPaused());
  EXPECT_EQ(CardCount(), 0u);
}

}  // namespace
}  // namespace vantor
