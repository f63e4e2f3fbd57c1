#include <gtest/gtest.h>

#include <iostream>

#include "engine/system/Testing.h"
#include "framework/storage/KilledProcess.h"
#include "shop/offers/Testing.h"

namespace vantor {
namespace {

// Each thing is sold at one price, so that what was paid can be counted from what was bought. As rewards of the game
// they are 100 and 550 stamps, 150 parts, a tin key, and 25 parts.
constexpr const char* kDocument = R"({
  "iap_manager": {"products": [{"_id": "stamps_small"}, {"_id": "stamps_medium"}]},
  "market": {
    "offers": [{"id": "small", "ignoreSchedule": true}, {"id": "medium", "ignoreSchedule": true},
               {"id": "crate", "ignoreSchedule": true}, {"id": "key", "ignoreSchedule": true},
               {"id": "chest", "ignoreSchedule": true}],
    "offerContent": [{"offerId": "small", "item": {"resourceId": "stamps_small", "quantity": 1}},
                     {"offerId": "medium", "item": {"resourceId": "stamps_medium", "quantity": 1}},
                     {"offerId": "crate", "item": {"resourceId": "parts_crate", "quantity": 1}},
                     {"offerId": "key", "item": {"resourceId": "ad_key", "quantity": 1}},
                     {"offerId": "chest", "item": {"resourceId": "free_parts", "quantity": 1}}],
    "offerPrices": [
      {"offerId": "small", "paymentType": "IAP", "iapProductId": "stamps_small"},
      {"offerId": "medium", "paymentType": "IAP", "iapProductId": "stamps_medium"},
      {"offerId": "crate", "paymentType": "CURRENCY", "currency": {"resourceId": "currency.gems", "quantity": 50}},
      {"offerId": "key", "paymentType": "CURRENCY", "currency": {"resourceId": "currency.gems", "quantity": 60}},
      {"offerId": "chest", "paymentType": "CURRENCY",
       "currency": {"resourceId": "currency.key_chest_common", "quantity": 1}}]}})";

// Buys whatever it can without end. Tells when it may be killed, and how often it has bought.
void BuyOnAndOn(const std::filesystem::path& folder, const KilledProcess::Report& report, uint64_t seed) {
  engine::Random random(seed);
  const int64_t begin = random.Range(-1, 8);
  if (begin < 0) report(0);
  ShopGame game(folder, kDocument);
  for (int64_t count = 1;; ++count) {
    game.store->Misbehave(random);
    const char* offers[] = {"small", "medium", "crate", "key", "chest"};
    const auto purchase = game.market->TryMakePurchase(game.Show(offers[random.Range(0, 5)]));
    for (int frame = 0; frame < 12 && !purchase.IsCompleted(); ++frame) game.test.Frames();
    if (random.Range(0, 4) == 0) game.Arrive();
    if (count > begin) report(count);
  }
}

std::map<std::string, int> Bought(const ShopGame& game) {
  std::map<std::string, int> bought;
  for (const char* id : {"stamps_small", "stamps_medium"}) {
    if (const int count = game.Count(id)) bought[id] = count;
  }
  return bought;
}

// More of them with KILLS=500 in the environment.
TEST(MarketKillsTest, WhatIsPaidAndWhatIsBoughtAgreeAfterAKillAtAnyMoment) {
  const int kills = engine::Asked("KILLS", 8);
  engine::Random random(12);
  const engine::TestFolder folder;
  int payments = 0, purchases = 0;
  for (int done = 0; done < kills; ++done) {
    SCOPED_TRACE("kill " + std::to_string(done));
    const std::filesystem::path device = folder / std::to_string(done / 20);  // so that the books stay short
    KilledProcess process(
        [&](const KilledProcess::Report& report) { BuyOnAndOn(device, report, static_cast<uint64_t>(done)); });
    ASSERT_GE(process.Kill(random.Range(0, 40'000)), 0);
    for (int start = 0; start < 2; ++start) {
      ShopGame game(device, kDocument);
      game.Arrive();
      const int crates = game.Count("parts_crate"), keys = game.Count("ad_key"), chests = game.Count("free_parts");
      const int stamps = 100 * game.Count("stamps_small") + 550 * game.Count("stamps_medium");
      ASSERT_EQ(game.Count("currency.gems"), stamps - 50 * crates - 60 * keys);
      ASSERT_EQ(game.Count("currency.key_chest_common"), keys - chests);
      ASSERT_EQ(game.Count("currency.trainParts"), 150 * crates + 25 * chests);
      if (done % 20 == 19 || done + 1 == kills) {
        payments += start == 0 ? game.Count("iap.count") : 0;
        purchases += start == 0 ? crates + keys + chests : 0;
      }
      // A store that was out of reach delivers at the next start.
      if (Bought(game) == ScriptedStore::CountPaid()) break;
      ASSERT_EQ(start, 0);
    }
  }
  EXPECT_GT(payments, 0);
  EXPECT_GT(purchases, 0);
  std::cout << payments << " payments, " << purchases << " purchases with currency and keys\n";
}

}  // namespace
}  // namespace vantor
