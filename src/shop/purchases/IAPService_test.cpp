/*
 * Plays whole runs of the game against a scripted store and checks what players, statistics and
 * disk get to see. A Game is one start of the service over a folder; a second Game over the same
 * folder stands for a restart, and deleting files in between stands for lost data or a new device.
 * The store keeps its own books in that folder, so payments outlast a Game. Within one Game,
 * ResetService and AsyncInit restart just the service. The last three tests check price reporting,
 * settings and currency rates without a Game.
 */
#include "shop/purchases/IAPService.h"

#include <gtest/gtest.h>

#include "core/services/GetService.h"
#include "core/services/ServicesManagerEvents.h"
#include "engine/system/Device.h"
#include "engine/system/Files.h"
#include "engine/system/Testing.h"
#include "framework/analytics/AnalyticsObject.h"
#include "shop/purchases/IAPDeviseConverter.h"
#include "shop/purchases/IAPPersistantData.h"
#include "shop/purchases/Testing.h"

namespace vantor {
namespace {

using engine::Ptr;
using Codes = IAPErrorCodes;
using Texts = std::vector<std::string>;

// One start of the game over the data in the folder.
struct Game {
  // Order matters: the store is set before the service starts and takes it, and the listeners are
  // added before the frames in which the store opens and delivers old payments. The listeners hold
  // this, so a Game has to stay where it was built.
  explicit Game(const std::filesystem::path& folder, const std::string& document = kSoldProducts) {
    IStore::Use(store);
    iap = ServePurchases(test, folder, document);
    inventory = GetService<PlayerInventoryService>();
    analytics = GetService<AnalyticsService>();
    analytics->OnEvent.Add([this](const Ptr<UserEvent>& event) { events.push_back(event->Key()); });
    // Goes into the same list as the other events, so that a test can check where the revenue
    // stands among them.
    analytics->OnIapRevenue.Add([this](const Ptr<IapRevenueEvent>& event) {
      events.push_back("revenue");
      revenue = event;
    });
    iap->Events()->RestoredProduct.Add([this](const Ptr<IAPPurchaseData>& one) { restored.push_back(one->productId); });
    ServicesManager::Instance().SetStatus(ServicesLocatorStatus::INITIALIZED);
    ServicesManagerEvents::InvokeOnServicesInitialized();
    test.Frames(3);
  }
  // Null when the store doesn't know the product.
  Ptr<IAPPurchaseData> Show(const std::string& product) {
    return iap->InitiatePurchase(product, TransactionContext("shop", "offer"));
  }
  // Passes on a null from Show as well, which PurchaseProduct answers with a failed record. The
  // result can therefore be read without a check.
  Ptr<IAPPurchaseData> Buy(const std::string& product) { return test.Await(iap->PurchaseProduct(Show(product))); }
  // Hands out everything that is paid, as the shop does.
  int Collect() {
    int count = 0;
    // Adds 1 for each true, so a payment whose goods were handed out before doesn't count.
    for (const auto& purchase : iap->ProcessPendingPurchases()) count += iap->MarkPurchaseAsCollected(purchase);
    return count;
  }
  int Count() const { return inventory->GetQuantity("iap.count"); }
  int Cents() const { return inventory->GetQuantity("iap.ltv"); }

  // Declared first and so destroyed last: the app is still there while the members below go.
  engine::TestApp test{0.1};
  const Ptr<ScriptedStore> store = engine::New<ScriptedStore>();
  engine::Ref<IAPService> iap;
  engine::Ref<PlayerInventoryService> inventory;
  engine::Ref<AnalyticsService> analytics;
  Texts events, restored;
  Ptr<IapRevenueEvent> revenue;
};

struct IAPServiceTest : testing::Test {
  // Belongs to the fixture and not to a Game, so the data outlives each Game that a test opens and
  // is gone with the test.
  const engine::TestFolder folder;
};

TEST_F(IAPServiceTest, APurchaseIsToldStepByStepUntilThePlayerHasTheGoods) {
  Game game(folder);
  const auto purchase = game.Buy("stamps_medium");
  EXPECT_EQ(purchase->status, IAPStatus::Completed);
  EXPECT_EQ(purchase->currencyCode, "USD");
  EXPECT_TRUE(purchase->response->orderId.starts_with("TEST-"));
  EXPECT_EQ(game.Count(), 1);
  EXPECT_EQ(game.Cents(), 499);
  EXPECT_FLOAT_EQ(game.iap->GetIapLtv(), 4.99f);
  // A screen that shows the offer once more before the goods are there changes nothing.
  EXPECT_TRUE(game.iap->InitiatePurchase("stamps_medium", purchase->context)->IsCompleted());
  // Showing the offer again has returned the waiting record and not stored a second one.
  ASSERT_EQ(game.iap->GetPendingPurchases().size(), 1u);
  EXPECT_TRUE(game.iap->MarkPurchaseAsCollected(purchase));
  // The second call has to say no, because callers hand out the goods on true.
  EXPECT_FALSE(game.iap->MarkPurchaseAsCollected(purchase));
  EXPECT_TRUE(game.iap->GetPendingPurchases().empty());
  EXPECT_TRUE(TestStore::ReadBooks().at(0).isConfirmed);
  game.test.Frames(2);
  // Other events may come in between; what stays are the steps of the purchase and the revenue.
  std::erase_if(game.events, [](const std::string& name) { return !name.ends_with("purchase") && name != "revenue"; });
  // There is a single impression although InitiatePurchase ran twice: the second call met the
  // completed purchase and told nothing.
  EXPECT_EQ(game.events, (Texts{"impression_purchase", "triggered_purchase", "start_purchase", "paid_purchase",
                                "revenue", "collected_purchase"}));
  ASSERT_TRUE(game.revenue);
  EXPECT_EQ(game.revenue->transactionId, purchase->response->transactionId);
  EXPECT_FLOAT_EQ(game.revenue->iapLtv, 4.99f);
}

// The cases share one Game, so each one also shows that the failure before it doesn't block the
// next purchase.
TEST_F(IAPServiceTest, AFailureIsAnAnswerAndLeavesNothingBehind) {
  Game game(folder);
  const struct {
    const char* product;
    void (*script)(ScriptedStore&);
    int code;
    const char* details;
  } cases[] = {
      {"stamps_small", [](auto& store) { store.answer = PaymentAnswer::Cancel; }, Codes::USER_CANCELLED,
       "[UserCancelled] The player has changed his mind."},
      {"stamps_small", [](auto& store) { store.answer = PaymentAnswer::Decline; }, Codes::NATIVE_PURCHASE_FAILED,
       "[PaymentDeclined] The bank refuses."},
      {"stamps_small", [](auto& store) { store.isReachable = false; }, Codes::PRODUCT_NOT_REGISTERED_PURCHASE,
       "Tried to purchase a not registered IAPProduct"},
      {"none", [](auto&) {}, Codes::IMPLEMENTATION_ERROR, "Called PurchaseProduct with a null purchaseData"},
  };
  for (const auto& [product, script, code, details] : cases) {
    script(*game.store);
    // For the unreachable store the products were already loaded at the start, so Show still works
    // and the purchase itself fails. For the unknown product Show gives null, hence the error
    // about a null purchaseData.
    const auto failed = game.Buy(product);
    EXPECT_EQ(failed->status, IAPStatus::Failure) << details;
    EXPECT_EQ(failed->response->errorCode, code);
    EXPECT_EQ(failed->response->details, details);
    EXPECT_TRUE(game.iap->GetPendingPurchases().empty());
    // Puts the store back in order, or the next case would fail for the reason of this one.
    game.store->isReachable = true;
    game.store->answer = PaymentAnswer::Buy;
  }
  EXPECT_EQ(game.Count(), 0);
  // The store has booked no payment either, so none of the failures has cost the player money.
  EXPECT_TRUE(TestStore::ReadBooks().empty());
}

TEST_F(IAPServiceTest, TheStoreIsAskedUntilItAnswers) {
  Game game(folder, R"({"iap_manager": {"retryFetchProductsInterval": 2, "products": [{"_id": "stamps_small"}]}})");
  // A second start of the service, while there's no network.
  game.store->isReachable = false;
  game.iap->ResetService();
  game.test.Await(game.iap->AsyncInit());
  Texts reasons;
  int loaded = 0;
  // Added after AsyncInit, since that has replaced the events object. The first failure is still
  // heard, as the store answers later.
  game.iap->Events()->ControllerInitializeFailure.Add([&](const std::string& reason) { reasons.push_back(reason); });
  game.iap->Events()->AddOnProductsLoaded([&] { ++loaded; });
  // With an interval of 2 seconds the store is asked at about 0, 2 and 4 seconds, which makes
  // three failures within 5. The next try at about 6 falls into the 2.5 seconds further down.
  game.test.Seconds(5);
  EXPECT_EQ(reasons, Texts(3, "PurchasingUnavailable"));
  EXPECT_FALSE(game.iap->IsProductAvailable("stamps_small"));
  EXPECT_FALSE(game.Show("stamps_small"));
  EXPECT_TRUE(std::isnan(game.iap->GetLocalizedPrice("stamps_small")));
  EXPECT_EQ(loaded, 0);
  game.store->isReachable = true;
  game.test.Seconds(2.5);
  // The first listener was called when the products came; this one comes late and is called at
  // once, which makes 2.
  game.iap->Events()->AddOnProductsLoaded([&] { ++loaded; });
  EXPECT_EQ(loaded, 2);
  EXPECT_EQ(game.Buy("stamps_small")->status, IAPStatus::Completed);
}

TEST_F(IAPServiceTest, DamagedBooksDontCloseTheTestStore) {
  // An opened brace alone isn't valid JSON. It is written before the Game, so the store meets it
  // when it starts.
  engine::WriteFile(folder / "test-store.json", "{");
  Game game(folder);
  EXPECT_TRUE(game.Buy("stamps_small")->IsCompleted());
}

// The delay keeps the first purchase open while others are tried. A refusal must neither end that
// purchase nor leave a record of its own.
TEST_F(IAPServiceTest, OnePurchaseAtATimeAndTheFirstGoesOn) {
  Game game(folder);
  game.store->delay = 1;
  const auto first = game.Show("stamps_small");
  const auto running = game.iap->PurchaseProduct(first);
  game.test.Frames(3);
  EXPECT_EQ(game.Buy("stamps_large")->response->errorCode, Codes::ALREADY_IN_PROGRESS);
  game.store->isReachable = false;
  // Even with the store out of reach the answer is ALREADY_IN_PROGRESS, so that check comes before
  // the one for the product. The record given is the one still waiting, and the refusal must not
  // mark it as failed.
  EXPECT_EQ(game.test.Await(game.iap->PurchaseProduct(first))->response->errorCode, Codes::ALREADY_IN_PROGRESS);
  game.store->isReachable = true;
  EXPECT_EQ(game.iap->GetPendingPurchases().size(), 1u);
  EXPECT_EQ(game.test.Await(running)->status, IAPStatus::Completed);
  // Neither refused purchase has got as far as the store.
  EXPECT_EQ(game.store->asked, 1);
  EXPECT_EQ(game.Collect(), 1);
}

// The store pays after the reset. The waiting caller hears a failure, but the money still has to
// arrive with the parts that the second AsyncInit creates.
TEST_F(IAPServiceTest, AResetEndsTheWaitAndNotThePayment) {
  Game game(folder);
  game.store->delay = 1;
  const auto purchase = game.iap->PurchaseProduct(game.Show("stamps_small"));
  game.test.Frames(3);
  game.iap->ResetService();
  EXPECT_EQ(game.test.Await(purchase)->status, IAPStatus::Failure);
  game.test.Await(game.iap->AsyncInit());
  // Longer than the delay of 1 second, so the payment has come by then.
  game.test.Seconds(2);
  ASSERT_EQ(game.iap->GetPendingPurchases().size(), 1u);
  // The source is that of the first request, so the payment was matched with the stored record; a
  // newly made one would have an empty context.
  EXPECT_EQ(game.iap->GetPendingPurchases()[0]->context.Source(), "shop");
  EXPECT_EQ(game.Collect(), 1);
}

TEST_F(IAPServiceTest, WhatIsPaidComesOnceHoweverTheStoreDeliversIt) {
  {
    Game game(folder);
    game.store->deliveries = 0;  // the network breaks down behind the payment
    // The task is kept to show that it doesn't end: the payment is made but nothing is delivered,
    // and the Game closes with the purchase open.
    const auto never = game.iap->PurchaseProduct(game.Show("stamps_small"));
    game.test.Seconds(1);
    EXPECT_FALSE(never.IsCompleted());
    EXPECT_EQ(game.Count(), 0);
  }
  for (int start = 0; start < 3; ++start) {  // nobody collects it
    Game game(folder);
    game.store->deliveries = 3;
    // Still 1 on the second and third start: the payment is counted when it is recorded, not each
    // time it is found waiting.
    EXPECT_EQ(game.Count(), 1);
    EXPECT_EQ(game.Cents(), 99);
    ASSERT_EQ(game.iap->GetPendingPurchases().size(), 1u);
    EXPECT_EQ(game.iap->GetPendingPurchases()[0]->context.Source(), "shop");
    EXPECT_EQ(game.restored.size(), start == 0 ? 1u : 0u);  // it is told when it comes
  }
  Game game(folder);
  EXPECT_EQ(game.Collect(), 1);
  // One payment arrives twice here. It must raise the count from 1 to 2 and no further, and its
  // goods can be collected once.
  game.store->deliveries = 2;
  EXPECT_EQ(game.Buy("stamps_small")->status, IAPStatus::Completed);
  EXPECT_EQ(game.Collect(), 1);
  EXPECT_EQ(game.Collect(), 0);
  EXPECT_EQ(game.Count(), 2);
  EXPECT_TRUE(game.restored.empty());
}

// A payment may be confirmed to the store only after it has been written down. If writing fails,
// the player still gets a completed purchase, and the store keeps the payment so that it isn't
// lost.
TEST_F(IAPServiceTest, TheStoreKeepsAPaymentThatTheDiskDidNotTake) {
  class Store : public ScriptedStore {
    void Deliver(const Payment& payment) override {
      // Lasts until the end of the function, so the disk is full for just as long as the payment
      // is being delivered.
      const engine::FullDisk full;
      ScriptedStore::Deliver(payment);
    }
  };
  Game game(folder);
  IStore::Use(engine::New<Store>());
  // The new store is taken up by the next AsyncInit, so the service has to be restarted.
  game.iap->ResetService();
  game.test.Await(game.iap->AsyncInit());
  game.test.Frames(3);
  EXPECT_EQ(game.Buy("stamps_small")->status, IAPStatus::Completed);
  EXPECT_FALSE(TestStore::ReadBooks().at(0).isConfirmed);
  game.Buy("stamps_small");  // by now there is room again, and the first payment has to be taken before the second
  EXPECT_TRUE(TestStore::ReadBooks().at(0).isConfirmed);
  EXPECT_EQ(game.Collect(), 2);
}

TEST_F(IAPServiceTest, ALatePaymentCountsAlsoWhenTheDiskWasFull) {
  {
    Game game(folder);
    game.store->deliveries = 0;
    const auto purchase = game.iap->PurchaseProduct(game.Show("stamps_medium"));
    game.test.Frames(3);
  }
  // Without this file the next start knows nothing of the purchase, just as if it had never been
  // written.
  std::filesystem::remove(folder / "DataCacheLocal" / IAPPersistantData::IAP_IN_PROGRESS_CACHE_KEY);
  Game game(folder);
  // With no record to match, the payment comes as a restored product. It still counts as spent
  // money, unlike the starter pack in the next test.
  EXPECT_EQ(game.restored, Texts{"stamps_medium"});
  EXPECT_EQ(game.Collect(), 1);
  EXPECT_EQ(game.Count(), 1);
  EXPECT_EQ(game.Cents(), 499);
}

// The first part buys the pack and is refused a second one. Then the local data goes while the
// books of the store stay, which is what a new device looks like.
TEST_F(IAPServiceTest, WhatIsBoughtForGoodComesBackToANewDeviceOnce) {
  {
    Game game(folder);
    game.Buy("starter_pack");
    EXPECT_EQ(game.Collect(), 1);
    const auto again = game.Buy("starter_pack");  // the goods are there
    EXPECT_EQ(again->status, IAPStatus::Failure);
    EXPECT_EQ(again->response->errorCode, Codes::ALREADY_BOUGHT_NATIVELY);
  }
  std::filesystem::remove_all(folder / "DataCacheLocal");
  std::filesystem::remove(folder / "preferences.json");
  std::filesystem::remove(folder / "journal");
  Game game(folder);
  // The same request that failed above now succeeds, because the goods haven't been handed out on
  // this device. The response keeps ALREADY_BOUGHT_NATIVELY, so callers must go by the status and
  // not by the error code.
  const auto purchase = game.Buy("starter_pack");
  EXPECT_EQ(purchase->status, IAPStatus::Completed);
  EXPECT_TRUE(purchase->response->isRestoredPurchase);
  EXPECT_EQ(purchase->response->errorCode, Codes::ALREADY_BOUGHT_NATIVELY);
  // It was paid for on the old device, so nothing is added here.
  EXPECT_EQ(game.Count(), 0);
  EXPECT_EQ(game.restored.size(), 1u) << "it came when the store opened";
  EXPECT_EQ(game.Collect(), 1);
}

TEST_F(IAPServiceTest, RestoresWhatWasBoughtForGoodWhereThePlatformCan) {
  {
    // The temporary Game ends with this statement, so the run is over before the files are
    // removed.
    Game(folder).Buy("starter_pack");
  }
  std::filesystem::remove_all(folder / "DataCacheLocal");
  std::filesystem::remove(folder / "journal");
  Game game(folder);
  EXPECT_EQ(game.test.Await(game.iap->RestorePurchases()).error, RestoreResponse::NotSupported.error);
  game.iap->ResetService();
  // Set between reset and start, so that the new parts begin on the other platform.
  engine::Device::Current().platform = "iOS";
  game.test.Await(game.iap->AsyncInit());
  // The listener from the constructor hangs on the old events object, so a new one is needed after
  // the restart.
  game.iap->Events()->RestoredProduct.Add([&](const auto& one) { game.restored.push_back(one->productId); });
  // No frame has passed since AsyncInit, so the store isn't open yet; three frames later the same
  // call succeeds.
  EXPECT_EQ(game.test.Await(game.iap->RestorePurchases()).error, RestoreResponse::NotInitialized.error);
  game.test.Frames(3);
  const RestoreResponse response = game.test.Await(game.iap->RestorePurchases());
  EXPECT_TRUE(response.Success());
  ASSERT_EQ(response.purchasesData.size(), 1u);
  // The pack is told once in all, over both starts and the restoring on request.
  EXPECT_EQ(game.restored, Texts{"starter_pack"});
}

TEST_F(IAPServiceTest, CountsWhatThePlayerHasSpentInCents) {
  Game game(folder);
  int cents = 0, count = 0;
  // The amounts fit rounding to whole cents with halves going to the even one: 12.5 gives 12, 1.5
  // gives 2 and, as a float, 100.5 gives 100.
  for (const auto& [usd, added] : {std::pair(4.99f, 499), {0.125f, 12}, {0.015f, 2}, {1.005f, 100}, {1.99f, 199}}) {
    EXPECT_EQ(game.iap->IncreaseIapLtv(usd), usd);
    EXPECT_EQ(game.Cents(), cents += added) << usd;
    EXPECT_EQ(game.Count(), ++count);
  }
  game.Buy("stamps_small");
  // The purchase just made hasn't been collected, so this also shows that waiting records are
  // deleted.
  game.iap->DeleteData();
  EXPECT_EQ(game.iap->GetIapLtv(), 0);
  EXPECT_EQ(game.Count(), 0);
  EXPECT_TRUE(game.iap->GetPendingPurchases().empty());
  // Earlier versions kept the sum elsewhere.
  const auto cache = GetService<DataCache>();
  cache->SetFloat(IAPPersistantData::IAP_TOTAL_AMOUNT_KEY, 12.34f, false);
  // The first start turns the old 12.34 into 1234 cents. Then the sum is set to 5, and the second
  // start must leave it alone: the old value is taken over once.
  for (const int expected : {1234, 5}) {
    game.iap->ResetService();
    game.test.Await(game.iap->AsyncInit());
    EXPECT_EQ(game.Cents(), expected);
    game.inventory->SetQuantity("iap.ltv", 5);
  }
}

TEST(IAPPurchaseDataTest, PricesAreReportedInWholeHundredths) {
  engine::TestApp test;
  const auto config = engine::New<IAPConfig>();
  const struct {
    double price;
    float multiplier;
    const char *unit, *net;
  } cases[] = {{0.29, 1, "29", "29"},
               {19.99, 1, "1999", "1999"},
               {4.99, 0.7f, "499", "349.29998"},
               {3e9, 1, "2147483647", "2147483648"}};
  // In the last case the price is held at the largest int, 2147483647. A float can't hold that
  // number and takes 2147483648, so the net is one higher than the unit.
  for (const auto& [price, multiplier, unit, net] : cases) {
    IAPPurchaseData purchase;
    purchase.currencyCode = "USD";
    purchase.localizedPrice = price;
    purchase.revenueMultiplierAdjustFirebase = multiplier;
    AnalyticsContext parameters;
    purchase.AppendTrackingData(parameters, *config);
    EXPECT_EQ(parameters["unit_price"], unit);
    EXPECT_EQ(parameters["iap_total_net"], net);
    EXPECT_EQ(parameters["product_type"], "");  // nobody sells it
    EXPECT_FALSE(parameters["iap_attempt_id"]);
    // The amount in dollars is 0 here, and it is sent only when above 0.
    EXPECT_FALSE(parameters["usd_total"]);
  }
}

TEST(IAPConfigTest, TheDocumentReplacesWhatItNames) {
  engine::TestApp test;
  ServeDocument(test, R"({"iap_manager": {"products": [{"_id": "b"}, {"_id": "c"}]}})");
  const auto document = GetService<TestRemoteSettings>();
  const auto config = engine::New<IAPConfig>();
  // Without remote settings the config keeps its own values, where the S2S flag is on. The
  // document below doesn't name the flag, and that turns it off.
  config->InitializeFromRemoteSettings(nullptr);
  EXPECT_TRUE(config->S2sAdjustRevenue());
  config->InitializeFromRemoteSettings(document.Get());
  EXPECT_FALSE(config->S2sAdjustRevenue());
  EXPECT_EQ(config->RetryFetchProductsInterval(), 10);
  EXPECT_TRUE(config->GetProductById("c"));
  EXPECT_FALSE(config->GetProductById("C"));
  // Three edge values: an empty product list doesn't replace the two products, an interval of 0 is
  // accepted, and a negative multiplier ends as 1.
  document->document =
      R"({"iap_manager": {"products": [], "retryFetchProductsInterval": 0, "revenueMultiplierAdjustFirebase": -1}})";
  config->InitializeFromRemoteSettings(document.Get());
  EXPECT_EQ(config->Products().size(), 2u);
  EXPECT_EQ(config->RetryFetchProductsInterval(), 0);
  EXPECT_EQ(config->RevenueMultiplierAdjustFirebase(), 1);
}

TEST(IAPDeviseConverterTest, KnowsWhatMoneyIsWorth) {
  engine::TestApp test;
  const auto rates = IAPDeviseConverter::Instance();  // there is no asset here
  // With no rates loaded there is nothing to convert to; the call logs an error and the test goes
  // on with the same object.
  rates->ChangeBaseCurrencyToUsd();
  EXPECT_TRUE(test.Logged("No USD currency found", engine::LogKind::Error));
  engine::FromJsonOver(R"({"rates": [{"currency": "EUR", "rate": 1}, {"currency": "USD", "rate": 1.25},
                                     {"currency": "JPY", "rate": 200}]})",
                       *rates);
  rates->ChangeBaseCurrencyToUsd();
  // The rates are per euro: 4 EUR times 1.25 are 5 dollars, and 320 JPY are 1.6 EUR, so 2 dollars.
  // Codes are case-sensitive, so "usd" finds no rate.
  EXPECT_EQ(rates->TryGetValueInUsd(4, "EUR"), 5);
  EXPECT_EQ(rates->TryGetValueInUsd(320, "JPY"), 2);
  EXPECT_FALSE(rates->TryGetValueInUsd(1, "usd"));
}

}  // namespace
}  // namespace vantor
