/*
 * Tests the market from its document to the goods in the inventory: which offers are listed and
 * shown, what each way of paying takes and gives, and how payments left open are collected later.
 * Each test builds a ShopGame on kDocument or on a small document of its own and buys by offer id
 * and position of the price, so Buy("crate", 1) pays with crateGems. Games built one after another
 * on the same folder act as restarts, because the later one finds what the earlier one saved.
 * Goods of an open payment wait for Arrive().
 */
#include "shop/offers/MarketService.h"

#include <gtest/gtest.h>

#include "engine/system/Testing.h"
#include "framework/analytics/AnalyticsObject.h"
#include "shop/offers/MarketOfferPopupConfig.h"
#include "shop/offers/Testing.h"

namespace vantor {
namespace {

using engine::Ptr;
using engine::Task;
using enum PurchaseStatus;

// The resources of "content" are rewards of the game: parts_crate is 150 parts, stamps_small 100 stamps.
constexpr const char* kDocument = R"({
  "iap_manager": {"products": [
    {"_id": "starter_pack", "_type": 1}, {"_id": "stamps_small", "_type": 0}, {"_id": "stamps_large", "_type": 0}]},
  "ads": {"formats": [{"adType": "rewarded", "isEnabled": true, "fallbackPlacementId": "shop"}],
          "placements": [{"placementId": "shop"}]},
  "resources_catalogue": {"resourceCategories": [{"id": "keepsake", "isConsumable": false}],
                          "resources": [{"resourceId": "starter_pack", "categoryId": "keepsake"}]},
  "requirements": {"requirements": [
    {"requirementId": "rich", "requirementType": "inventory", "key": "currency.gems", "comparator": ">=", "value": 90},
    {"requirementId": "first", "requirementType": "inventory", "key": "free_parts", "comparator": "<", "value": 1},
    {"requirementId": "never", "requirementType": "static", "value": 0}]},
  "scheduler": {
    "schedules": [{"id": "weekend", "startDate": "2025-01-04", "frequency": {"unit": "WEEKS", "quantity": 1},
                   "duration": {"unit": "DAYS", "quantity": 2}}],
    "content": [{"objectType": "OFFER", "objectId": "parcel", "enabled": true, "scheduleId": "weekend"}]},
  "view_templates": {"views": [
    {"id": "popup", "type": "MARKET_OFFER_PURCHASE_POPUP", "prefabAddress": "shop/OfferPopup"}]},
  "market": {
    "sections": [{"id": "goods"}, {"id": "money"}],
    "subSections": [{"id": "late", "sectionId": "goods"}, {"id": "shelf", "sectionId": "goods"},
                    {"id": "bank", "sectionId": "money"}],
    "offers": [
      {"id": "crate", "subSectionId": "shelf", "ignoreSchedule": true, "source": "workbench"},
      {"id": "gift", "subSectionId": "shelf", "ignoreSchedule": true},
      {"id": "film", "subSectionId": "shelf", "ignoreSchedule": true},
      {"id": "link", "ignoreSchedule": true},
      {"id": "luxury", "subSectionId": "late", "ignoreSchedule": true, "displayRequirementId": "rich"},
      {"id": "parcel", "subSectionId": "bank"},
      {"id": "forgotten", "subSectionId": "bank"},
      {"id": "nothing", "subSectionId": "bank", "ignoreSchedule": true},
      {"id": "priceless", "subSectionId": "bank", "ignoreSchedule": true},
      {"id": "stamps", "ignoreSchedule": true, "viewPurchasePopupId": "popup"},
      {"id": "hamper", "ignoreSchedule": true},
      {"id": "album", "ignoreSchedule": true}, {"id": "album2", "ignoreSchedule": true}],
    "offerContent": [
      {"offerId": "crate", "item": {"resourceId": "parts_crate", "quantity": 3}},
      {"offerId": "crate", "item": {"resourceId": "ribbon", "quantity": 2}, "priceIdsFilter": ["crateGems"]},
      {"offerId": "crate", "item": {"resourceId": "bow", "quantity": 2}, "requirementId": "never"},
      {"offerId": "gift", "item": {"resourceId": "free_parts", "quantity": 1}},
      {"offerId": "gift", "item": {"resourceId": "ribbon", "quantity": 1}, "requirementId": "first"},
      {"offerId": "film", "item": {"resourceId": "ad_key", "quantity": 1}},
      {"offerId": "link", "item": {"resourceId": "bow", "quantity": 1}},
      {"offerId": "luxury", "item": {"resourceId": "bow", "quantity": 1}},
      {"offerId": "parcel", "item": {"resourceId": "bow", "quantity": 1}},
      {"offerId": "forgotten", "item": {"resourceId": "bow", "quantity": 1}},
      {"offerId": "nothing", "item": {"resourceId": "bow", "quantity": 0}},
      {"offerId": "priceless", "item": {"resourceId": "bow", "quantity": 1}},
      {"offerId": "stamps", "item": {"resourceId": "stamps_small", "quantity": 1}, "priceIdsFilter": ["stampsStore"]},
      {"offerId": "hamper", "item": {"resourceId": "starter_pack", "quantity": 1}},
      {"offerId": "album", "item": {"resourceId": "stamps_large", "quantity": 1}},
      {"offerId": "album2", "item": {"resourceId": "stamps_large", "quantity": 1}}],
    "offerPrices": [
      {"priceId": "crateKey", "offerId": "crate", "paymentType": "currency",
       "currency": {"resourceId": "currency.key_chest_common", "quantity": 1}},
      {"priceId": "crateGems", "offerId": "crate", "paymentType": "3",
       "currency": {"resourceId": "currency.gems", "quantity": 60}},
      {"priceId": "giftFree", "offerId": "gift", "paymentType": "7", "currency": {"resourceId": "free_parts", "quantity": 1}},
      {"priceId": "filmAd", "offerId": "film", "paymentType": "REWARDED"},
      {"priceId": "linkFree", "offerId": "link", "webPurchaseLink": "https://example.com/a"},
      {"priceId": "linkGems", "offerId": "link", "paymentType": "CURRENCY", "webPurchaseLink": "https://example.com/b",
       "currency": {"resourceId": "currency.gems", "quantity": 1}},
      {"offerId": "luxury"}, {"offerId": "parcel"}, {"offerId": "forgotten"}, {"offerId": "nothing"},
      {"offerId": "priceless", "paymentType": "CURRENCY", "currency": {"resourceId": "currency.gems", "quantity": -5}},
      {"offerId": "priceless", "paymentType": "CURRENCY", "currency": {"resourceId": "currency.gems", "quantity": "6"}},
      {"priceId": "stampsGift", "offerId": "stamps"},
      {"priceId": "stampsStore", "offerId": "stamps", "paymentType": "IAP", "iapProductId": "stamps_small"},
      {"priceId": "hamperStore", "offerId": "hamper", "paymentType": "IAP", "iapProductId": "starter_pack"},
      {"priceId": "albumStore", "offerId": "album", "paymentType": "IAP", "iapProductId": "stamps_large"},
      {"priceId": "album2Store", "offerId": "album2", "paymentType": "IAP", "iapProductId": "stamps_large"}]
  }
})";

// Joins the ids with single spaces: the separator is empty while nothing has been written yet, so
// two entries give "crate gift" and an empty list gives "".
std::string Ids(const auto& list) {
  std::string ids;
  for (const auto& entry : list) ids += (ids.empty() ? "" : " ") + entry->Id();
  return ids;
}
// "goods: shelf(crate gift film)"
std::string SectionsText(const MarketService& market) {
  // Sections and sub-sections keep the order the market gives them. One without content would
  // still leave a trace here, such as "late()" or "money:;", so the expected texts also prove that
  // empty ones are left out.
  std::string text;
  for (const auto& section : market.Sections()) {
    text += section->Id() + ":";
    for (const auto& subSection : section->SubSections)
      text += " " + subSection->Id() + "(" + Ids(subSection->Offers) + ")";
    text += ";";
  }
  return text;
}

// GoogleTest makes a new fixture for each test, so no test sees another's saved files. The folder
// outlives the games built in the test body, which is what lets a second game carry on from the
// first.
struct MarketServiceTest : testing::Test {
  const engine::TestFolder folder;
};

// Being listed and being shown are two steps: Offers() holds what could be read from the document,
// Sections() what the player may see now.
TEST_F(MarketServiceTest, ShowsWhatThePlayerMaySeeInItsPlace) {
  ShopGame game(folder, kDocument);
  MarketService& market = *game.market;
  // Two offers are missing: "nothing" brings a quantity of 0, and "priceless" has no usable price,
  // since one is -5 and the other is the text "6".
  EXPECT_EQ(Ids(market.Offers()), "crate gift film link luxury parcel forgotten stamps hamper album album2");
  // "link" and "stamps" name no sub-section and so stand nowhere. "luxury" waits for 90 gems and
  // "parcel" for the weekend, which leaves "late" and "bank" empty.
  EXPECT_EQ(SectionsText(market), "goods: shelf(crate gift film);");
  int changes = 0;
  market.OnOffersChanged.Add([&] { ++changes; });
  game.inventory->AddQuantity("currency.gems", 100);
  // 100 gems meet the 90 that "rich" asks for. "late" comes before "shelf" because the document
  // lists it first, not because of when it appeared.
  EXPECT_EQ(SectionsText(market), "goods: late(luxury) shelf(crate gift film);");
  // One addition to the inventory that changes what is shown is told once.
  EXPECT_EQ(changes, 1);
  game.Pass(std::chrono::hours(72));  // to Saturday
  // "forgotten" stays hidden even now: it neither ignores the schedule nor has an entry in the
  // scheduler's content.
  EXPECT_EQ(SectionsText(market), "goods: late(luxury) shelf(crate gift film);money: bank(parcel);");
  // The schedule starts on Saturday 2025-01-04 and repeats weekly. 57 weeks later is 2026-02-07,
  // and two days of duration end it at midnight on 2026-02-09, in milliseconds since the epoch.
  EXPECT_EQ(
      game.Offer("parcel")->RequirementValidity.ValidityTimestamp,
      std::chrono::milliseconds(std::chrono::sys_days(std::chrono::year(2026) / 2 / 9).time_since_epoch()).count());
}

TEST_F(MarketServiceTest, TakesOffersFromCodeAndForgetsThemWithAReset) {
  ShopGame game(folder, kDocument);
  MarketService& market = *game.market;
  // Returns an injector that owns its id, so it can be called after this line is done, and it
  // builds new offer data with each call. The offer ignores the schedule, which is why "bank" can
  // open on a weekday.
  const auto inject = [](std::string id) {
    return [id = std::move(id)] {
      const auto price =
          engine::New<MarketOfferPriceDto>(id, MarketOfferPriceType::FREE, "", ResourceItem(), 0, "", "");
      return MarketOffers{engine::New<MarketOfferData>(
          MarketOfferDto{.id = id, .subSectionId = "bank", .ignoreSchedule = true}, "", RequirementValidity(),
          std::vector<MarketOfferContentDto>{{.offerId = id, .item = {"bow", 1}}}, std::vector{price})};
    };
  };
  market.RegisterOfferInjector("events", inject("lottery"));
  // The key "events" is already taken, so this second injector has no effect: the next line finds
  // the lottery and no auction.
  market.RegisterOfferInjector("events", inject("auction"));
  EXPECT_EQ(SectionsText(market), "goods: shelf(crate gift film);money: bank(lottery);");
  EXPECT_EQ(game.Buy("lottery"), SUCCESS);
  EXPECT_EQ(game.Count("bow"), 1);
  // The reset drops the injectors along with the offers. AsyncInit() has to run again before the
  // sections can be read, and it brings back just what the document holds.
  market.ResetService();
  game.test.Await(market.AsyncInit());
  EXPECT_EQ(SectionsText(market), "goods: shelf(crate gift film);");
}

TEST_F(MarketServiceTest, CurrencyBuysWhatBelongsToItsPriceAndTheRewardIsShownOnce) {
  ShopGame game(folder, kDocument);
  // The player has no gems yet, so the price of 60 is refused and nothing is taken.
  EXPECT_EQ(game.Buy("crate", 1), NOT_ENOUGH_CURRENCY);
  game.inventory->AddQuantity("currency.gems", 60);
  game.inventory->AddQuantity("currency.key_chest_common", 1);
  // Position 0 is crateKey: it takes the one key and leaves the 60 gems for the second purchase.
  EXPECT_EQ(game.Buy("crate", 0), SUCCESS);
  EXPECT_EQ(game.Count("currency.key_chest_common"), 0);
  EXPECT_EQ(game.Count("parts_crate"), 3);
  // Three crates bring 150 parts together: the reward is given once for the addition, not once for
  // each piece.
  EXPECT_EQ(game.Count("currency.trainParts"), 150);
  // The ribbon is filtered to crateGems, so paying with a key doesn't bring it.
  EXPECT_EQ(game.Count("ribbon"), 0);
  EXPECT_EQ(game.TakeShown(), "trainParts=150;");
  EXPECT_EQ(game.Buy("crate", 1), SUCCESS);
  EXPECT_EQ(game.Count("currency.gems"), 0);
  EXPECT_EQ(game.Count("ribbon"), 2);
  // The bow hangs on the requirement "never", so neither price brings it.
  EXPECT_EQ(game.Count("bow"), 0);
  // A resource without a reward is still counted in the inventory; the missing reward is just
  // logged.
  EXPECT_TRUE(game.test.Logged("No reward found for resource ID: ribbon"));
  // The unknown payment type "7" of giftFree doesn't make the offer unusable. It is bought for
  // nothing below, although the player owns none of the free_parts its price names.
  EXPECT_TRUE(game.test.Logged("Couldn't parse 7 to MarketOfferType enum."));
  EXPECT_EQ(game.Buy("gift"), SUCCESS);
  EXPECT_EQ(game.Count("free_parts"), 1);
  // 2 from the crate and 1 from the gift. The ribbon asks for fewer than 1 free_parts and comes
  // although free_parts stands before it in the content, so requirements are judged before the
  // goods are added.
  EXPECT_EQ(game.Count("ribbon"), 3);
  // Two crates with 150 each make 300, and the gift's free_parts add the last 25.
  EXPECT_EQ(game.Count("currency.trainParts"), 325);
}

// Here gems are a reward that gives gems, which would go on forever if the chain weren't cut at
// the first repetition.
TEST_F(MarketServiceTest, ARewardThatBringsItselfEnds) {
  ShopGame game(folder, R"({
    "economy": {"rewards": [{"id": "currency.gems", "group": "Currency", "parameter1": "gems", "parameter2": "5"}]},
    "market": {"offerContent": [{"offerId": "a", "item": {"resourceId": "currency.gems", "quantity": 1}}]}})");
  game.inventory->AddQuantity("currency.gems", 1);
  // 1 gem added and 5 from its reward; those 5 don't set off the reward again.
  EXPECT_EQ(game.Count("currency.gems"), 6);
  EXPECT_TRUE(game.test.Logged("The reward currency.gems brings itself"));
  // Taking a gem away is no gain, so it sets off no reward and the list of shown rewards still
  // holds a single entry.
  game.inventory->AddQuantity("currency.gems", -1);
  EXPECT_EQ(game.TakeShown(), "gems=5;");
}

TEST_F(MarketServiceTest, AnAdPaysOnceHoweverOftenItIsTapped) {
  ShopGame game(folder, kDocument);
  game.test.Seconds(3);  // the first ad comes
  const Ptr<MarketPurchaseData> purchase = game.Show("film");
  // The task is kept instead of awaited, because it can't end before the ad is closed further
  // down.
  const Task<PurchaseStatus> first = game.market->TryMakePurchase(purchase);
  game.test.Seconds(1);
  // While the ad runs, a second tap fails at once and leaves the first purchase as it is. Other
  // offers are refused too, even the free gift.
  EXPECT_EQ(game.test.Await(game.market->TryMakePurchase(purchase)), GENERIC_FAILURE);
  EXPECT_EQ(game.Buy("gift"), GENERIC_FAILURE);
  // The last argument tells whether the ad earned its reward. With false the purchase fails and no
  // goods come.
  game.ads->CloseFakeAd(AD_TYPE::REWARDED, true, false);
  EXPECT_EQ(game.test.Await(first), GENERIC_FAILURE);
  EXPECT_EQ(game.Count("ad_key"), 0);
  // The next ad needs time to load before the same purchase data can be used for another try.
  game.test.Seconds(3);
  const Task<PurchaseStatus> second = game.market->TryMakePurchase(purchase);
  game.test.Seconds(1);
  game.ads->CloseFakeAd(AD_TYPE::REWARDED, true, true);
  EXPECT_EQ(game.test.Await(second), SUCCESS);
  EXPECT_EQ(game.Count("currency.key_chest_common"), 1);
  EXPECT_EQ(game.TakeShown(), "key_chest_common=1;");
}

TEST_F(MarketServiceTest, MoneyBuysAsOftenAsItIsPaid) {
  ShopGame game(folder, kDocument);
  const Ptr<MarketPurchaseData> purchase = game.Show("stamps", 1);
  // A cancelled payment ends as a failure, and the same purchase data can be paid afterwards.
  game.store->answer = PaymentAnswer::Cancel;
  EXPECT_EQ(game.test.Await(game.market->TryMakePurchase(purchase)), GENERIC_FAILURE);
  game.store->answer = PaymentAnswer::Buy;
  // A consumable can be bought repeatedly: each round adds one to iap.count and 100 gems, so the
  // second ends at 2 and 200.
  for (int times = 1; times <= 2; ++times) {
    EXPECT_EQ(game.test.Await(game.market->TryMakePurchase(purchase)), SUCCESS);
    EXPECT_EQ(game.Count("iap.count"), times);
    EXPECT_EQ(game.Count("currency.gems"), 100 * times);
  }
  // Goods that were handed over must not stay pending, or the next arrival would bring them again.
  EXPECT_TRUE(game.iap->GetPendingPurchases().empty());
  // True although the player has bought nothing but stamps here, so it doesn't tell what the
  // player owns.
  EXPECT_TRUE(game.market->HasNonConsumableIap());
}

TEST_F(MarketServiceTest, TheShopGoesOnWhileTheStoreIsSilent) {
  ShopGame game(folder, kDocument);
  game.Arrive();
  // The store answers after 60 seconds. The purchase reports PENDING instead of holding up the
  // shop, unlike a running ad, and the gems come when the time has passed.
  game.store->delay = 60;
  EXPECT_EQ(game.Buy("stamps", 1), PENDING);
  EXPECT_EQ(game.Buy("gift"), SUCCESS);
  EXPECT_EQ(game.Count("currency.gems"), 0);
  game.test.Seconds(60);
  EXPECT_EQ(game.Count("currency.gems"), 100);
  EXPECT_TRUE(game.iap->GetPendingPurchases().empty());
}

TEST_F(MarketServiceTest, MoneyWhoseGoodsNeverCameBringsThemInTheNextStation) {
  // Paying through iap directly leaves out the market, so the money is taken and nobody hands over
  // the goods. Each round ends its game, and the open payments pile up in the folder.
  for (const char* product : {"stamps_small", "starter_pack", "stamps_large"}) {
    ShopGame game(folder, kDocument);
    // The std::string makes this compare the letters; two char pointers would be compared by
    // address.
    const std::string offer = product == std::string("stamps_small") ? "stamps" : "hamper";
    // The second id is the offer looked up later. For stamps_large it is "gone", which the
    // document doesn't have.
    const TransactionContext context(offer, product == std::string("stamps_large") ? "gone" : offer);
    game.test.Await(game.iap->PurchaseProduct(game.iap->InitiatePurchase(product, context)));
  }
  ShopGame game(folder, kDocument);
  EXPECT_TRUE(game.market->HasPendingPurchasesToCollect());
  EXPECT_EQ(game.Count("currency.gems"), 0) << "nothing could show it yet";
  game.Arrive();
  EXPECT_EQ(game.Count("stamps_small"), 1);
  EXPECT_EQ(game.Count("starter_pack"), 1);
  // 100 from stamps_small and 150 from starter_pack; stamps_large adds nothing.
  EXPECT_EQ(game.Count("currency.gems"), 250);
  EXPECT_EQ(game.TakeShown(), "gems=150, trainParts=60, key_chest_common=3;gems=100;");
  EXPECT_TRUE(game.test.Logged("[CollectPurchase] No offer found for offerId: gone"));
  // When the offer id leads nowhere, the product id is tried. Both album and album2 sell
  // stamps_large, so the choice isn't clear and the payment stays pending.
  EXPECT_TRUE(game.test.Logged("[CollectPurchase] Multiple offers found for productId: stamps_large"));
  EXPECT_EQ(game.iap->GetPendingPurchases().size(), 1u) << "a later shop may know what it was for";
  // A second arrival must not hand over the collected goods again.
  game.Arrive();
  EXPECT_EQ(game.Count("currency.gems"), 250);
}

TEST_F(MarketServiceTest, ALateStoreBringsTheGoodsToTheStationWhereThePlayerIs) {
  {
    ShopGame game(folder, kDocument);
    // The store takes the payment but delivers no answer, so the game ends with the purchase open.
    // Forget() lets the task go on without anyone awaiting it.
    game.store->deliveries = 0;
    game.market->TryMakePurchase(game.Show("stamps", 1)).Forget();
    game.test.Frames(5);
  }
  const auto store = engine::New<ScriptedStore>();
  // Set before the game is built, so that the game starts and the player arrives without a store.
  // The goods must then come without another Arrive().
  store->isReachable = false;
  ShopGame game(folder, kDocument, store);
  game.Arrive();
  store->isReachable = true;
  game.test.Seconds(60);
  EXPECT_EQ(game.Count("currency.gems"), 100);
  EXPECT_EQ(game.TakeShown(), "gems=100;");
}

TEST_F(MarketServiceTest, ALatePaymentThatNobodyRemembersBuysWhatCanBeSpent) {
  {
    ShopGame game(folder, kDocument);
    EXPECT_EQ(game.Buy("stamps", 1), SUCCESS);
    game.store->deliveries = 0;
    game.market->TryMakePurchase(game.Show("stamps", 1)).Forget();
    game.test.Frames(5);
    // Deletes what the game knew of its payments, so the next start learns of the second one from
    // the store alone, without the offer it was for.
    game.iap->DeleteData();
  }
  ShopGame game(folder, kDocument);
  // ASSERT stops the test here if the list is empty, since front() below needs an entry.
  ASSERT_EQ(game.iap->GetPendingPurchases().size(), 1u);
  EXPECT_TRUE(game.iap->GetPendingPurchases().front()->response->isRestoredPurchase);
  game.Arrive();
  // 100 from the first purchase and 100 from the restored one. The product id is enough to find
  // the offer, because stamps alone sells stamps_small.
  EXPECT_EQ(game.Count("currency.gems"), 200);
}

TEST_F(MarketServiceTest, RestoringFillsUpWhatPlayersKeep) {
  ShopGame game(folder, kDocument);
  game.Arrive();
  EXPECT_EQ(game.Buy("hamper"), SUCCESS);
  const TransactionContext context("hamper", "hamper");
  // The last argument marks a restore, which fills up to the offer's quantity instead of adding: 1
  // of 1 is there, so nothing comes. After the deletion below the same call brings it back.
  game.market->CollectPurchase(*game.Offer("hamper"), "", context, true);
  EXPECT_EQ(game.Count("starter_pack"), 1);
  game.inventory->DeleteResource("starter_pack");
  game.market->CollectPurchase(*game.Offer("hamper"), "", context, true);
  EXPECT_EQ(game.Count("starter_pack"), 1);
}

TEST_F(MarketServiceTest, WhatPlayersKeepFollowsThemToANewDevice) {
  {
    ShopGame game(folder, kDocument);
    game.Arrive();
    EXPECT_EQ(game.Buy("hamper"), SUCCESS);
  }
  for (const auto& file : std::filesystem::directory_iterator(folder)) {
    // The store's own file stays, as a store remembers its customers; the rest goes, as on a new
    // device. The block above has ended the first game by then.
    if (file.path().filename() != "test-store.json") std::filesystem::remove_all(file.path());
  }
  // The first start restores the pack with its 150 gems. The second must find it already there and
  // not give the gems again.
  for (int start = 0; start < 2; ++start) {
    ShopGame game(folder, kDocument);
    game.Arrive();
    EXPECT_EQ(game.Count("starter_pack"), 1);
    EXPECT_EQ(game.Count("currency.gems"), 150) << start;
  }
}

TEST_F(MarketServiceTest, WebPurchasesOpenTheirLink) {
  ShopGame game(folder, kDocument);
  engine::Application::Current().SetOpensLinks(false);
  game.inventory->AddQuantity("currency.gems", 1);
  EXPECT_EQ(game.Buy("link", 0), SUCCESS);
  // A price with a web link opens it and waits: the gem isn't taken and no second bow comes, even
  // though the price also names a currency. The free price above opens its link and hands over the
  // bow at once.
  EXPECT_EQ(game.Buy("link", 1), PENDING);
  EXPECT_EQ(game.Count("bow"), 1);
  EXPECT_EQ(game.Count("currency.gems"), 1);
  EXPECT_EQ(engine::Application::Current().OpenedLinks(),
            (std::vector<std::string>{"https://example.com/a", "https://example.com/b"}));
}

TEST_F(MarketServiceTest, AnalyticsHearsWhichPriceWasSeenAndTapped) {
  ShopGame game(folder, kDocument);
  std::string events;
  game.analytics->OnEvent.Add([&](const Ptr<UserEvent>& event) {
    if (!event->Key().starts_with("offer_")) return;
    events += event->Key();
    // The outer loop runs over the event's parameters, so the text follows their order and not
    // that of the names listed below.
    for (const auto& [key, value] : event->Parameters()) {
      for (const char* told : {"source", "reward_id", "location", "price_id", "price_type"}) {
        if (key == told) events += " " + value;
      }
    }
    events += ";";
  });
  // Without gems this purchase can't succeed, yet the tap is reported. The price type "3" of the
  // document is told as CURRENCY, and reward_id carries the offer's id.
  game.Buy("crate", 1);
  game.test.Frames(2);
  EXPECT_EQ(events,
            "offer_impression workbench crate test crateGems CURRENCY;"
            "offer_click workbench crate test crateGems CURRENCY;");
}

TEST_F(MarketServiceTest, SaysWhyAnOfferHasNoPopup) {
  ShopGame game(folder, kDocument);
  // An offer the player may not see counts as not found: luxury asks for 90 gems and there are
  // none.
  game.market->ShowOfferPopup("luxury", {}, {});
  EXPECT_TRUE(game.test.Logged("Couldn't find offer with id luxury"));
  // crate is visible but names no viewPurchasePopupId, so it gets a different message.
  game.market->ShowOfferPopup("crate", {}, {});
  EXPECT_TRUE(game.test.Logged("Offer popup view is not valid for offer crate"));
  game.market->ShowOfferPopup("stamps", {}, {});
  // The queue is asked by key, so a config built from the same address, offer and empty arguments
  // finds the popup that was queued.
  EXPECT_TRUE(GetService<UIService>()->IsPopupInQueue(
      MarketOfferPopupConfig("shop/OfferPopup", game.Offer("stamps"), {}, {}).Key()));
}

}  // namespace
}  // namespace vantor
