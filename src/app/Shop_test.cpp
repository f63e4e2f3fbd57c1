// The shop as players use it. The pictures are saved where tests keep theirs, as shop_*.png.
#include "app/StationTesting.h"
#include "engine/base/Format.h"
#include "engine/interface/Label.h"
#include "engine/interface/ScrollView.h"
#include "inventory/requirements/RequirementsService.h"
#include "inventory/resources/PlayerInventoryService.h"
#include "inventory/resources/ResourceKeys.h"
#include "loadout/equipment/EquipmentItem.h"
#include "loadout/equipment/EquipmentService.h"
#include "progress/rewards/CurrencyService.h"
#include "progress/rewards/RewardService.h"
#include "shop/offers/MarketService.h"
#include "shop/offers/MarketViews.h"
#include "shop/offers/TemplatedViewsService.h"
#include "shop/views/MarketPage.h"
#include "ui/views/UIService.h"

namespace vantor {
namespace {

using namespace engine;

class ShopTest : public StationTest {
 protected:
  ShopTest() {
    Get<PlayerInventoryService>()->SetQuantity(ResourceKeys::trainRoadProgress, 45);
    GiveUp();
    // Set after the run is given up, because what a run leaves would change them. The sums in the
    // tests count from 185 and 12.
    Get<CurrencyService>()->Set(CurrencyKeys::gems, 185);
    Get<CurrencyService>()->Set(CurrencyKeys::trainParts, 12);
    Tap("Shop");
    AwaitContext(EGameContext::SHOP);
    test.Seconds(1);
  }
  static int Has(const CurrencyKey& currency) { return Get<CurrencyService>()->Get(currency); }
  // 1 is the top of the list and 0 its end. The frames let the list follow.
  void ScrollTo(float position) {
    const auto list = Find<MarketPage>().Owner().GetInChildren<ScrollView>();
    list->SetVerticalNormalizedPosition(position);
    test.Frames(3);
  }
  // The rewards' popup shows what came, in one picture or several, and goes at a tap.
  void SeeRewards(std::vector<std::string_view> texts, const std::string& picture = "") {
    AwaitElement("RewardsPopup");
    for (int i = 0; HasElement("RewardsPopup"); ++i) {
      // Keeps a popup that ignores taps from holding the test forever. It leaves this method
      // alone; the test itself goes on.
      ASSERT_LT(i, 8);
      test.Seconds(2);
      // A text may be in any of the pictures, so each round strikes out what it shows and the rest
      // must come later.
      std::erase_if(texts, Shows);
      if (!picture.empty()) TakePicture(picture + std::to_string(i));
      Touch({540, 1700});
      test.Seconds(0.5);
    }
    // The first text is read just when the check fails, and then there is one.
    EXPECT_TRUE(texts.empty()) << texts.front();
    EXPECT_EQ(Get<UIService>()->GetPopupCount(), 0);
  }
};

TEST_F(ShopTest, LooksLikeAShopOnEveryScreen) {
  int i = 0;
  for (const float position : {1.0f, 0.72f, 0.4f, 0.0f}) {
    ScrollTo(position);
    TakePicture("shop_" + std::to_string(i++));
  }
  ScrollTo(0.4f);
  Tap("Card_epicChest/Info");
  test.Seconds(1);
  TakePicture("shop_chances");
  Tap("Panel/Close");
  test.Seconds(1);
  // The list is put back to its top after the new size has settled, so the pictures begin at the
  // same place.
  for (const auto& [width, height] : {std::pair(1080, 2400), std::pair(1536, 2048), std::pair(1920, 1080)}) {
    Device::Current().screen.SetSize(width, height);
    test.Seconds(0.5);
    ScrollTo(1);
    TakePicture("shop_" + std::to_string(width) + "x" + std::to_string(height));
  }
}

// Every purchase starts from what the one before has left: parts go 12, 37, 77, 137, gems 185,
// 335, 305, and keys 3, 2.
TEST_F(ShopTest, SellsForEachKindOfPrice) {
  Tap("CountedPrice_freePartsFree");
  SeeRewards({"25"});
  EXPECT_EQ(Has(CurrencyKeys::trainParts), 37);
  EXPECT_TRUE(Shows("Tomorrow"));
  TakePicture("shop_free");

  Tap("CountedPrice_adPartsAd");
  SeeAd();
  SeeRewards({"40"});
  EXPECT_EQ(Has(CurrencyKeys::trainParts), 77);
  EXPECT_TRUE(Shows("1"));

  Tap("SparklingPrice_starterPackStore");
  test.Seconds(1);
  TakePicture("shop_popup");
  // The card behind the popup has a price of the same name, so the path begins at the popup.
  Tap("OfferPopup/Panel/Prices/SparklingPrice_starterPackStore");
  AwaitElement("TestStoreSheet/Sheet/Buy");
  Tap("TestStoreSheet/Sheet/Buy");
  SeeRewards({"150", "60", "3"}, "shop_hamper");
  EXPECT_EQ(Has(CurrencyKeys::gems), 335);
  EXPECT_EQ(Has(CurrencyKeys::trainParts), 137);
  EXPECT_FALSE(HasElement("OfferCard_starterPack"));

  ScrollTo(0.4f);
  EXPECT_TRUE(Shows("3 / 1")) << "keys that he has, and what it costs";
  Tap("OwnedPrice_commonChestKey");
  SeeRewards({}, "shop_chest");
  // The key pays for this chest, so the gems stay at 335 until the next one costs 30 of them.
  EXPECT_EQ(Has(CurrencyKeys::keyChestCommon), 2);
  Tap("Price_commonChestStamps");
  SeeRewards({});
  EXPECT_EQ(Has(CurrencyKeys::gems), 305);
  ScrollTo(0.2f);
  Tap("Price_toolboxStamps");
  SeeRewards({});
  EXPECT_FALSE(HasElement("Price_toolboxStamps")) << "one a week";

  ScrollTo(0);
  Tap("Restore");
  Await([] { return Shows("All back on board"); });
}

TEST_F(ShopTest, TradesMaterialForWhatThePlayerDoesNotHave) {
  const auto equipment = Get<EquipmentService>();
  const CurrencyKey plates("upgradeMaterial_locomotive");
  Get<PlayerInventoryService>()->SetQuantity(ResourceKeys::currentChapter, 3);
  equipment->CreateItem("ironRose", "mythic")->MarkAsPersistent();
  // Just what the trade costs: none are left after it.
  Get<CurrencyService>()->Set(plates, 30);
  test.Frames();
  // Asked before and after the trade, as the offer holds only while there is something he lacks.
  const auto isOnMark = [] {
    return Get<RequirementsService>()->GetValidity(ResourceKeys::mythicOfferRequirement).IsValid;
  };
  EXPECT_TRUE(isOnMark());
  ScrollTo(0.2f);
  Tap("OwnedPrice_mythicLocomotiveMaterials");
  SeeRewards({"Bluebell"});
  EXPECT_FALSE(isOnMark());
  EXPECT_EQ(Has(plates), 0);
  // The trade closes the offer for locomotives; the one for drivers stays.
  EXPECT_FALSE(HasElement("Card_mythicLocomotive"));
  EXPECT_TRUE(HasElement("Card_mythicDriver"));
}

TEST_F(ShopTest, OffersTellWhatTheirRewardsBring) {
  const auto views = Get<TemplatedViewsService>();
  int offers = 0;
  for (const auto& offer : Get<MarketService>()->Offers()) {
    const auto view = views->TryGetView<MarketOfferPurchaseCardViewDto>(offer->Dto.viewPurchaseCardId);
    const auto reward = Get<RewardService>()->GetReward(offer->Content.front().item.resourceId);
    // Cards without lines have nothing to compare. The count at the end makes sure that not all
    // were passed over.
    if (view->subViews.empty()) continue;
    // Multisets, as two lines may tell the same number and their order doesn't matter. A thing
    // without a count is told as "Rare".
    std::multiset<std::string> told, brought;
    for (const auto& line : view->subViews) told.insert(line->title);
    for (const auto& thing : reward->Resources()) {
      brought.insert(thing->Count() ? std::to_string(*thing->Count()) : "Rare");
    }
    EXPECT_EQ(told, brought) << offer->Id();
    ++offers;
  }
  EXPECT_EQ(offers, 3);
}

// "common 80 %" and so on, rounded as the popup does.
TEST_F(ShopTest, ChestsTellTheirChances) {
  int chests = 0;
  for (const auto& offer : Get<MarketService>()->Offers()) {
    if (offer->Dto.viewInfoPopupId.empty()) continue;
    std::map<std::string, float> weights;
    float sum = 0;
    for (const RewardsConfigDTO& row : config->economy.rewards) {
      if (row.id != offer->Content.front().item.resourceId) continue;
      // Rows of one rarity add up: with 50 and 30 for common and 20 for another, common is 80 of
      // 100 and must read "80%".
      weights[row.parameter1] += row.weight;
      sum += row.weight;
    }
    const auto view = Get<TemplatedViewsService>()->TryGetView<MarketOfferInfoPopupViewDto>(offer->Dto.viewInfoPopupId);
    // The texts are read from the template itself, so no popup has to be opened.
    const auto popup = Content::Current().Load<Template>(view->prefabAddress);
    const Transform& panel = *popup->Root().Transform().Find("Panel");
    for (const auto& [rarity, weight] : weights) {
      std::string name = rarity;
      // The config writes "common", while the line in the panel and its text are "Common".
      name[0] = static_cast<char>(std::toupper(name[0]));
      const Transform* line = panel.Find(name);
      // Must end the test here, because the line is used right below.
      ASSERT_NE(line, nullptr) << offer->Id() << " " << name;
      EXPECT_EQ(line->Find("Rarity")->Get<Label>()->Text(), name);
      EXPECT_EQ(line->Find("Part")->Get<Label>()->Text(), Format("{0:N0}%", weight / sum * 100)) << offer->Id();
    }
    ++chests;
  }
  // Fails if a chest loses its popup and would be skipped without a word.
  EXPECT_EQ(chests, 4);
}

TEST_F(ShopTest, GoesToWhatItIsAskedFor) {
  // Shows that the card isn't there by itself, so finding it later is owed to the request.
  EXPECT_FALSE(HasElement("Card_stampsLarge"));
  test.Await(Get<UIService>()->SetPageAsync(New<MarketPageConfig>("stampsLarge")));
  test.Frames(3);
  EXPECT_TRUE(HasElement("Card_stampsLarge"));
  test.Await(Get<UIService>()->SetPageAsync(New<MarketPageConfig>("nothing")));
  EXPECT_TRUE(test.Logged("Couldn't find item with id nothing", LogKind::Error));
  // The error was expected, so it doesn't stay in the log.
  test.log.clear();
}

}  // namespace
}  // namespace vantor
