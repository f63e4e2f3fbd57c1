/*
 * Buys offers of the shipped game through the market and compares what comes into the inventory
 * with a table. A scripted store stands in for the real one, and all purchases share one running
 * game, so each leaves its goods to the next. A second test pays for a product directly, without
 * the market, and expects the station to hand out the goods after the run.
 */
#include "app/StationTesting.h"
#include "inventory/resources/PlayerInventoryService.h"
#include "shop/offers/MarketService.h"
#include "shop/purchases/Testing.h"

namespace vantor {
namespace {

using namespace engine;

class OffersTest : public PlayedGame {};

// What the offers of the shipped game promise arrives, and once.
TEST_F(OffersTest, EachKindOfPriceBuysAnOfferOfTheGame) {
  // Put in place before Start(), so that the services find it when they come up.
  const auto store = New<ScriptedStore>();
  IStore::Use(store);
  Start();
  AwaitElement("AbilityButton");
  const auto market = Get<MarketService>();
  const auto inventory = Get<PlayerInventoryService>();
  std::string visible;
  // Each id is followed by a space, the last one too, and the order counts.
  for (const auto& offer : market->VisibleOffers()) visible += offer->Id() + " ";
  // It is a Sunday.
  EXPECT_EQ(
      visible,
      "freeParts adParts adKey starterPack weeklySilverKey weekendParcel commonChest uncommonChest rareChest epicChest "
      "partsCrate toolbox stampsSmall stampsMedium stampsLarge ");
  struct Case {
    const char* offer;
    size_t price;
    std::map<std::string, int> changes;
  };
  // The order matters, since all cases use one inventory: adKey brings a key before commonChest
  // spends one, and the 550 gems of stampsMedium cover the 260 that partsCrate, weeklySilverKey
  // and weekendParcel cost together.
  const Case cases[] = {
      {"freeParts", 0, {{"currency.trainParts", 25}, {"free_parts", 1}}},
      {"adKey", 0, {{"currency.key_chest_common", 1}, {"ad_key", 1}}},
      {"stampsMedium", 0, {{"currency.gems", 550}, {"stamps_medium", 1}, {"iap.count", 1}}},
      {"partsCrate", 0, {{"currency.gems", -50}, {"currency.trainParts", 150}, {"parts_crate", 1}}},
      {"commonChest", 0, {{"currency.key_chest_common", -1}, {"chest_common", 1}}},
      {"weeklySilverKey", 0, {{"currency.gems", -150}, {"currency.key_chest_rare", 1}}},
      {"weekendParcel", 0, {{"currency.gems", -60}, {"currency.trainParts", 250}, {"currency.key_chest_uncommon", 1}}},
      {"starterPack",
       0,
       {{"currency.gems", 150},
        {"currency.trainParts", 60},
        {"currency.key_chest_common", 3},
        {"starter_pack", 1},
        {"iap.count", 1}}},
  };
  for (const Case& c : cases) {
    SCOPED_TRACE(c.offer);
    const auto offer = std::ranges::find(market->VisibleOffers(), c.offer, &MarketOfferData::Id);
    ASSERT_NE(offer, market->VisibleOffers().end());
    std::map<std::string, int> changes;
    const Subscription listening = inventory->RegisterToAnyItemChange([&](const InventoryTransactionData& change) {
      // Several changes of one resource are added up. Those that a case doesn't list are passed
      // over, so they can't make it fail.
      if (c.changes.contains(change.ResourceId)) changes[change.ResourceId] += change.Quantity;
    });
    const auto purchase =
        market->TryMakePurchase(market->SendOfferImpression(*offer, (*offer)->Prices[c.price], {}, {}));
    // This purchase isn't done until an ad has been seen, so the ad comes before the wait for its
    // status.
    if (c.offer == std::string("adKey")) SeeAd();
    EXPECT_EQ(test.Await(purchase), PurchaseStatus::SUCCESS);
    EXPECT_EQ(changes, c.changes);
  }
}

class PaidEarlierTest : public StationTest {};

// As if the game had ended between the payment and its goods.
TEST_F(PaidEarlierTest, TheStationHandsOutWhatWasPaidAndShowsIt) {
  const auto iap = Get<IAPService>();
  const auto inventory = Get<PlayerInventoryService>();
  const auto payment =
      iap->PurchaseProduct(iap->InitiatePurchase("stamps_small", TransactionContext("stampsSmall", "stampsSmall")));
  Tap("TestStoreSheet/Sheet/Buy");
  EXPECT_TRUE(test.Await(payment)->IsCompleted());
  // Read after the payment, as the gems aren't there yet: they come only when the run is over.
  const int before = inventory->GetQuantity("currency.gems");
  GiveUp();
  AwaitElement("RewardsPopup");
  Await([] { return Shows("100"); });
  EXPECT_EQ(inventory->GetQuantity("currency.gems"), before + 100);
  // Nothing is left to be handed out, so the same payment can't bring its gems again.
  EXPECT_TRUE(iap->GetPendingPurchases().empty());
}

}  // namespace
}  // namespace vantor
