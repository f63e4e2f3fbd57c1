/*
 * Checks that the goods a player owns match what he has paid, wherever the game was killed. A
 * process buys without pause from a scripted store that misbehaves and is killed after a random
 * time. The test then starts the game on the same folder, hands out what is pending and compares
 * the inventory with the store's count of payments.
 */
#include <gtest/gtest.h>

#include <iostream>

#include "core/services/GetService.h"
#include "engine/system/Testing.h"
#include "framework/storage/KilledProcess.h"
#include "framework/storage/SavedTogether.h"
#include "shop/purchases/Testing.h"

namespace vantor {
namespace {

using engine::Ptr;
using Counts = std::map<std::string, int>;

constexpr const char* kProducts[] = {"stamps_small", "stamps_medium", "stamps_large"};

// One start of the game, with a shop that hands out one of each thing that is paid.
struct Game {
  explicit Game(const std::filesystem::path& folder, const Ptr<ScriptedStore>& given = engine::New<ScriptedStore>())
      : store(given) {
    IStore::Use(store);
    iap = ServePurchases(test, folder);
    inventory = GetService<PlayerInventoryService>();
    iap->Events()->RestoredProduct.Add([this](const Ptr<IAPPurchaseData>& purchase) { HandOut(purchase); });
  }
  void HandOut(const Ptr<IAPPurchaseData>& purchase) {
    if (!purchase->IsCompleted()) return;
    const SavedTogether save;
    // The mark and the goods go into one save, since a kill between two saves would lose the goods
    // or give them twice. A purchase that can't be marked adds nothing.
    if (iap->MarkPurchaseAsCollected(purchase)) inventory->AddQuantity("goods." + purchase->productId, 1);
  }
  void HandOutPending() {
    for (const auto& purchase : iap->ProcessPendingPurchases()) HandOut(purchase);
  }
  Counts Owned() const {
    Counts owned;
    for (const char* id : kProducts) {
      // A map with an entry of 0 isn't equal to one without it, so products with no goods are left
      // out.
      if (const int count = inventory->GetQuantity(std::string("goods.") + id)) owned[id] = count;
    }
    return owned;
  }

  engine::TestApp test{0.1};
  Ptr<ScriptedStore> store;
  engine::Ref<IAPService> iap;
  engine::Ref<PlayerInventoryService> inventory;
};

// Buys without end, in a store where everything goes wrong that can. Tells when it may be killed.
void BuyOnAndOn(const std::filesystem::path& folder, const KilledProcess::Report& report, uint64_t seed) {
  engine::Random random(seed);
  const int64_t begin = random.Range(-1, 8);
  // With -1 the kill may already hit the start of the game. With 3, the first report comes after
  // the fourth purchase.
  if (begin < 0) report(0);
  Game game(folder);
  for (int64_t count = 1;; ++count) {
    game.test.Frames();
    game.store->Misbehave(random);
    const char* product = kProducts[random.Range(0, 3)];
    const auto purchase = game.iap->PurchaseProduct(game.iap->InitiatePurchase(product, TransactionContext("shop")));
    for (int frame = 0; frame < 12 && !purchase.IsCompleted(); ++frame) game.test.Frames();
    // One completed purchase in three is left lying, so that HandOutPending has something to find.
    if (purchase.IsCompleted() && random.Range(0, 3) > 0) game.HandOut(purchase.Result());
    if (random.Range(0, 3) == 0) game.HandOutPending();
    if (count > begin) report(count);
  }
}

// More of them with KILLS=2000 in the environment.
TEST(PurchasesTest, WhatIsPaidIsWhatThePlayerHasAfterAKillAtAnyMoment) {
  const int kills = engine::Asked("KILLS", 12);
  engine::Random random(11);
  const engine::TestFolder folder;
  int payments = 0, late = 0;
  for (int done = 0; done < kills; ++done) {
    // Kills 0 to 19 share folder 0, kills 20 to 39 folder 1, so each start also inherits the
    // traces of earlier kills there.
    const std::filesystem::path device = folder / std::to_string(done / 20);  // so that the books stay short
    KilledProcess process(
        [&](const KilledProcess::Report& report) { BuyOnAndOn(device, report, static_cast<uint64_t>(done)); });
    ASSERT_GE(process.Kill(random.Range(0, 40'000)), 0);
    for (int start = 0; start < 2; ++start) {
      Game game(device);
      game.test.Frames(3);
      game.HandOutPending();
      const Counts paid = ScriptedStore::CountPaid();
      int count = 0;
      for (const auto& [id, times] : paid) count += times;
      // The count covers all payments in the folder, so it is added once, at the folder's last
      // kill and on the first start only.
      if (done % 20 == 19 || done + 1 == kills) payments += start == 0 ? count : 0;
      if (game.Owned() == paid && game.inventory->GetQuantity("iap.count") == count) break;
      // The first start may fall short, as a delivery can still be outstanding. A mismatch on the
      // second fails the test.
      ASSERT_EQ(start, 0) << "after kill " << done;
      ++late;
    }
  }
  EXPECT_GT(payments, kills);
  std::cout << payments << " payments, " << late << " second starts\n";
}

}  // namespace
}  // namespace vantor
