#include "app/Testing.h"
#include "engine/interface/Label.h"
#include "entities/simulation/SimulationService.h"
#include "loadout/upgrades/UpgradePopupConfig.h"
#include "loadout/upgrades/UpgradeService.h"
#include "run/train/WagonSpawnerView.h"
#include "screens/upgrade/UpgradeButton.h"
#include "ui/components/ButtonView.h"
#include "ui/views/UIService.h"

namespace vantor {
namespace {

using namespace engine;

// Level-ups in a player's first run.
class UpgradePopupTest : public PlayedGame {
 protected:
  UpgradePopupTest() {
    IRewardedAds::Use(ads);
    Start();
    AwaitElement("AbilityButton");
    Train()->SetParameter(EntityParameters::INDESTRUCTIBLE, 1);
  }

  void Ask(std::vector<std::string> boxes) {
    Get<UIService>()->EnqueuePopup(New<UpgradePopupConfig>(std::move(boxes)));
    Await([&] { return CardCount() > 0 && IsPaused(); }, "cards");
    test.Seconds(1.5);
  }
  static size_t CardCount() { return SceneWorld::Current().FindAll<UpgradeButton>().size(); }
  static bool IsPaused() { return Get<SimulationService>()->IsPaused(); }
  void AwaitRun() {
    Await([] { return !IsPaused() && HasElement("Pause"); }, "the run");
  }
  std::string Offer() {
    std::string names;
    for (const auto& card : SceneWorld::Current().FindAll<UpgradeButton>()) names += card->NameLabel()->Text() + ";";
    return names;
  }
  const Ptr<TestAds> ads = New<TestAds>();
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
  EXPECT_EQ(levels, 3);
}

TEST_F(UpgradePopupTest, AnotherOfferIsFreeOnceAndThenForAnAd) {
  Ask({"perk"});
  const std::string first = Offer();
  Tap("Free");
  test.Seconds(1.5);
  EXPECT_NE(Offer(), first);
  EXPECT_FALSE(HasElement("Free"));
  const std::string second = Offer();
  Tap("Ad");
  ads->ad->SetResult(AD_STATUS::FAILED);
  test.Seconds(1.5);
  EXPECT_EQ(Offer(), second);
  Tap("Ad");
  ads->ad->SetResult(AD_STATUS::SUCCEEDED);
  test.Seconds(1.5);
  EXPECT_NE(Offer(), second);
  Tap("PerkUpgradeButton");
  AwaitRun();
}

TEST_F(UpgradePopupTest, BoxesComeOneAfterAnotherAndEmptyOnesNever) {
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
